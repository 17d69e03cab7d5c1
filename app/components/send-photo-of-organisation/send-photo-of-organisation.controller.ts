/*
 * Connects a dialog to a VisitorMessage, which holds the form and the picture and does the
 * sending; the dialog adds the texts, the closing and the demand for a picture.
 */
import { t } from "@/base/language/texts";
import { VisitorMessage } from "@/common/support/visitor-message";
import { DialogController } from "@/ui/modal/dialog";

/** A photo that a visitor has taken of the company. */
export class SendPhotoOfOrganisationController extends DialogController {
  readonly message = new VisitorMessage(t("send-photo-motif.email.body"));

  constructor(parameters: object, closeModal: () => void) {
    super(parameters, closeModal);
    this.untilEnd(() => this.message.end());
  }

  override hasUnsavedChanges(): boolean {
    return this.message.hasChanged;
  }

  /**
   * The form alone does not cover the picture, so its absence blocks as well.
   */
  get isBlocked(): boolean {
    return this.message.form.isBlocked || !this.message.picture.url;
  }

  send(): Promise<void> {
    return this.message.send(t("send-photo-motif.email.subject"), () => this.closeModal());
  }
}
