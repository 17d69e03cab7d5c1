import { DialogController } from "@/ui/modal/dialog";

/** Edits a description, which is plain text. */
export class EventDescriptionController extends DialogController<
  { oldDescription: string },
  string
> {
  description = this.parameters.oldDescription;

  override hasUnsavedChanges(): boolean {
    return this.description !== this.parameters.oldDescription;
  }
}
