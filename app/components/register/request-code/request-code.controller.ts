/*
 * Collects an address or number and a reason, and turns them into a mail. Both fields belong to
 * one form, whose `send` runs the hand-over to SendEmailService and then closes the dialog. The
 * tenant properties, read at construction, decide whether a phone number is accepted.
 */
import { t } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { emailInWhitelist } from "@/common/contact/contact-rules";
import { loginNameField } from "@/common/contact/login-name";
import { SendEmailService } from "@/common/support/send-email.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import { DialogController } from "@/ui/modal/dialog";

/** Writes a mail to the company, in which somebody without an invitation asks for one. */
export class RequestCodeController extends DialogController<object, "cancel"> {
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();

  readonly mayUsePhone = Boolean(this.tenant.smsSelfRegistrationEnabled);
  /**
   * Follows the same rules as the field in the registration dialog: addresses only where numbers
   * are not taken, and the whitelist for addresses.
   */
  readonly useremailOrPhoneNumber = loginNameField("", {
    isEmailOnly: !this.mayUsePhone,
    rules: { whitelist: emailInWhitelist },
  });
  readonly reasonForRequestCode = new Field<string>("", { rules: { required } });
  readonly form = new Form(this.useremailOrPhoneNumber, this.reasonForRequestCode);

  override async cancel(): Promise<void> {
    this.closeModal("cancel");
  }

  send(): Promise<void> {
    // With a field left empty, the callback does not run: no mail is made and the dialog stays
    // open.
    return this.form.send(async () => {
      inject(SendEmailService).sendEmail(
        t("register.email.request_code_subject"),
        t("register.email.request_code_body", {
          reasonForRequestCode: this.reasonForRequestCode.value,
          useremailOrPhoneNumber: this.useremailOrPhoneNumber.value,
        }),
      );
      // Closes without a result, unlike `cancel`, and without waiting for an outcome of the mail.
      this.closeModal();
    });
  }

  /** The dialog that opens closes this one. */
  openRegister(): void {
    void inject(VlModalService).showRegister();
  }
}
