import { EditedRecord } from "@/base/records/edited-record";
import type { ChangedText } from "@/base/records/texts-of";
import { keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  /** Tells the description from others, for whoever has to leave it half written. */
  name: string;
  oldDescription: string;
}

/** Edits a description, which is plain text. Its record may have changed meanwhile: it says what was changed here. */
export class EventDescriptionController extends DialogController<Parameters, ChangedText> {
  readonly edited = new EditedRecord({ text: this.parameters.oldDescription });
  readonly kept = keepChanges(`description of ${this.parameters.name}`, this.edited);

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }

  done(): void {
    const { before, after } = this.edited.takeChanges();
    const text = { was: before.text ?? "", is: after.text ?? "" };
    this.closeModal(this.edited.hasChanges ? text : undefined);
  }
}
