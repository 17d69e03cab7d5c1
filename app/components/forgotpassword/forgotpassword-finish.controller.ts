/*
 * Sends the new password with the confirmation id that a checked code has given. On success the
 * dialog closes with "saved", says so and leads home; on failure it stays open for another try.
 */
import { t } from "@/base/language/texts";
import { NewPassword } from "@/common/registration/new-password";
import { UserDataService } from "@/common/users/user-data.service";
import { inject } from "@/registry";
import { Form } from "@/ui/forms/form";
import { DialogController } from "@/ui/modal/dialog";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Sets the new password of somebody whose code is checked, and lets the person in. */
export class ForgotpasswordFinishController extends DialogController<
  { confirmationId: string },
  "saved"
> {
  readonly password = new NewPassword();
  readonly form = new Form(this.password.field);

  save(): Promise<void> {
    return this.form.send(async () => {
      try {
        await inject(UserDataService).setNewPasswordWithConfirmationId(
          this.password.field.value,
          this.parameters.confirmationId,
        );
      } catch (error) {
        // A refusal that concerns the password itself is taken by the password object, and the
        // general report is left out.
        if (this.password.takeRefusal(error)) return;
        inject(ServerErrorService).report(
          error,
          "ForgotpasswordFinishController: Error occurred setting new password",
        );
        return;
      }
      // Reached only when the password is set, since both ways through the catch return before it.
      // The dialog is closed before the navigation starts.
      this.closeModal("saved");
      inject(NotificationFactory).success(t("common.notification.save_success"));
      inject(NavigationService).navigateToHome();
    });
  }
}
