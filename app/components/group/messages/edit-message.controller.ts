import { DialogController } from "@/ui/modal/dialog";

/** Changes the text of a message that everybody has already. */
export class EditMessageController extends DialogController<
  { text: string },
  { newMessageText: string }
> {
  text = this.parameters.text;

  override hasUnsavedChanges(): boolean {
    return this.text !== this.parameters.text;
  }

  done(text: string): void {
    this.closeModal({ newMessageText: text });
  }
}
