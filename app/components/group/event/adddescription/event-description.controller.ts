import { EditedRecord } from "@/base/records/edited-record";
import { keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  /** Tells the description from others, for whoever has to leave it half written. */
  name: string;
  oldDescription: string;
}

/** Edits a description, which is plain text. */
export class EventDescriptionController extends DialogController<Parameters, string> {
  readonly edited = new EditedRecord({ text: this.parameters.oldDescription });
  readonly kept = keepChanges(`description of ${this.parameters.name}`, this.edited);

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }
}
