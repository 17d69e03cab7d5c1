import { DialogController } from "@/ui/modal/dialog";

/** Changes a comment that everybody has already. */
export class EditCommentController extends DialogController<
  { text: string },
  { newComment: string }
> {
  text = this.parameters.text;

  override hasUnsavedChanges(): boolean {
    return this.text !== this.parameters.text;
  }

  done(text: string): void {
    this.closeModal({ newComment: text });
  }
}
