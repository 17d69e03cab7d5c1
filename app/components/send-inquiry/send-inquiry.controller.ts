import { t } from "@/base/language/texts";
import { VisitorMessage } from "@/common/support/visitor-message";
import { Config } from "@/config";
import { DialogController } from "@/ui/modal/dialog";

/** A question of somebody who is not signed in. */
export class SendInquiryController extends DialogController {
  readonly message = new VisitorMessage(t("send-inquiry.email.body"));
  /** The mail programs of computers get no more than an address, which holds no picture. */
  readonly takesPicture = !Config.IsBuildTargetBrowser;
  readonly possibleReasons = [
    { value: "1", text: t("send-inquiry.reason.general_inquiry") },
    { value: "2", text: t("send-inquiry.reason.job_posting") },
    { value: "3", text: t("send-inquiry.reason.question_about_app") },
  ];
  reason = "1";

  constructor(parameters: object, closeModal: () => void) {
    super(parameters, closeModal);
    this.untilEnd(() => this.message.end());
  }

  override hasUnsavedChanges(): boolean {
    return this.message.hasChanged;
  }

  send(): Promise<void> {
    const { text } = this.possibleReasons.find(({ value }) => value === this.reason)!;
    return this.message.send(text, () => this.closeModal());
  }
}
