/*
 * Stores the password of a new member, then closes the dialog and goes home. A failure is read in
 * a fixed order: first as a refusal of the password, then as a conflict, and otherwise as an error
 * to report. Only the conflict closes the dialog, because another try could not help there; in the
 * other cases the member can type and save again.
 */
import { sayRegistrationIsCompleted } from "@/common/registration/code-refusals";
import { NewPassword } from "@/common/registration/new-password";
import { RegistrationDataService } from "@/common/registration/registration-data.service";
import { inject } from "@/registry";
import { Form } from "@/ui/forms/form";
import { DialogController } from "@/ui/modal/dialog";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** The last step of a registration. Its answer signs the new member in. */
export class RegisterFinishPasswordController extends DialogController<{ registrationId: string }> {
  private readonly serverErrors = inject(ServerErrorService);

  readonly password = new NewPassword();
  readonly form = new Form(this.password.field);

  save(): Promise<void> {
    return this.form.send(async () => {
      const { registrationId } = this.parameters;
      try {
        await inject(RegistrationDataService).updateRegistrationPassword(
          registrationId,
          this.password.field.value,
        );
      } catch (error) {
        // After this, save returns early, so a failure never reaches the way home below.
        this.refused(error);
        return;
      }
      this.closeModal();
      inject(NavigationService).navigateToHome();
    });
  }

  private refused(error: unknown): void {
    // Comes first, so that a refused password is shown at its field and not reported as a general
    // error.
    if (this.password.takeRefusal(error)) return;
    if (!this.serverErrors.conflict(error)) {
      this.serverErrors.report(
        error,
        "RegisterFinishPasswordController: Error setting the password",
      );
      return;
    }
    sayRegistrationIsCompleted();
    this.closeModal();
  }
}
