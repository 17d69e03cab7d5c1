/*
 * Turns the ids and codes that links carry into navigation or dialogs. Places that need a session
 * go through openSignedIn, which opens them at once or hands the opening on to the notice for
 * those not signed in. Codes for a registration or a new password go the opposite way:
 * signOutForLink has to succeed before the dialogs that use them open. Failed requests are sorted
 * by their status into a specific message or a general report.
 */
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { FormDataService } from "@/common/forms/form-data.service";
import {
  reportUncheckedCode,
  sayCodeIsWrong,
  sayRegistrationIsCompleted,
} from "@/common/registration/code-refusals";
import type { RegistrationRecord } from "@/common/registration/registration-data.service";
import { RegistrationService } from "@/common/registration/registration.service";
import { UserDataService } from "@/common/users/user-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { sayNotSignedIn } from "@/ui/navigation/not-signed-in";
import { signOutForLink } from "@/ui/navigation/sign-out-for-link";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

const NAME = "ExternalLinkService";

/** Opens what links in e-mails and text messages, and printed codes, lead to. */
export class ExternalLinkService {
  private readonly user = inject(UserService);
  private readonly navigation = inject(NavigationService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly registrations = inject(RegistrationService);
  private readonly modals = inject(VlModalService);

  /**
   * The id comes out of a link and may be missing; then nothing happens. The calendar entry and
   * the form below treat it the same way.
   */
  gotoGroupEvent(eventId?: string): void {
    if (!eventId) return;
    this.openSignedIn(() => this.navigation.navigateToGroupEventTabWithoutGroupId(eventId));
  }

  gotoOrganisationCalendarEntry(entryId?: string): void {
    if (!entryId) return;
    this.openSignedIn(() => this.navigation.navigateToCalendar(undefined, entryId));
  }

  gotoDocumentMyDocuments(): void {
    this.openSignedIn(() => this.navigation.navigateToMyDocuments());
  }

  gotoForm(formId?: string): void {
    if (formId) this.openSignedIn(() => this.openForm(formId));
  }

  /** Goes on with the registration to which the code belongs. */
  async confirmRegistration(code?: string): Promise<void> {
    // Unlike the other links, one without a code is logged and answered with an error message.
    if (!code) {
      vlRemoteLogger.error(
        "ExternalLinkService, confirmRegistration: Missing code in deep link url",
      );
      void this.notifications.unexpectedError();
      return;
    }
    if (!(await this.registrations.showExplicitConfirmationPopup())) return;
    // With two-factor authentication the code is not confirmed here. It goes unconfirmed into the
    // registration dialog, and the sign-out comes first.
    if (this.registrations.getTwoFactorAuthDetails().twoFactorAuthRequired) {
      if (!(await signOutForLink())) return;
      await this.modals.showRegister({ optionalCode: code });
      inject(VlKeyboardService).closeKeyboard();
      return;
    }
    try {
      // The code is confirmed before continueRegistration signs anybody out, so a refused code
      // leaves the session as it is.
      await this.continueRegistration(await this.registrations.confirmCode(code));
    } catch (error) {
      // What a conflict means depends on the request: here the registration is already completed,
      // in gotoStateForgotpassword the code is wrong.
      if (this.serverErrors.conflict(error)) sayRegistrationIsCompleted();
      else if (this.serverErrors.notFound(error)) sayCodeIsWrong();
      else reportUncheckedCode(error, `${NAME}: Unexpected error confirming code`);
    }
  }

  /** Lets somebody choose a new password. */
  async gotoStateForgotpassword(code?: string): Promise<void> {
    if (!code) return;
    await inject(TenantConfigurationService).untilKnown();
    try {
      const confirmationId = await inject(UserDataService).checkNewPasswordCode(code);
      // Comes after the check, so that a wrong code costs nobody the session. Whoever declines to
      // sign out stays where they are.
      if (!(await signOutForLink())) return;
      await this.modals.showForgotpasswordFinish({ confirmationId });
    } catch (error) {
      if (this.serverErrors.conflict(error)) sayCodeIsWrong();
      else this.serverErrors.report(error, `${NAME}: Error checking a code for a new password`);
    }
  }

  private async openForm(formId: string): Promise<void> {
    this.notifications.showWithSpinner();
    try {
      // The link names only the form, but the navigation needs its template too, so the form is
      // loaded first.
      const { templateId } = await inject(FormDataService).loadForm(formId);
      this.notifications.hide();
      void this.navigation.navigateToFormTemplate(templateId, formId);
    } catch (error) {
      // The spinner has to go before either message is shown, as nothing after this hides it.
      this.notifications.hide();
      // A bad request is taken to mean that this person may not see the entry, and gets a popup of
      // its own. Other failures are reported.
      if (!this.serverErrors.badRequest(error)) {
        this.serverErrors.report(error, `${NAME}: Error loading a form`);
        return;
      }
      void inject(VlPopupService).alert(
        t("navigation.notification.error.title.no_access_to_this_entry"),
        t("navigation.notification.error.body.no_access_to_this_entry"),
        t("common.button.close"),
      );
    }
  }

  /**
   * Takes a function instead of navigating itself, so that the same step can be handed to
   * sayNotSignedIn when there is no session.
   */
  private openSignedIn(open: () => unknown): void {
    if (this.user.signedIn()) void open();
    else void sayNotSignedIn(open);
  }

  private async continueRegistration(details: RegistrationRecord): Promise<void> {
    // The dialogs that follow end with a sign-in, which must not become part of the one that is there.
    if (!(await signOutForLink())) return;
    // One known contact, address or number, is enough for the shorter way of finishing a profile.
    // Otherwise the registration dialog opens with the details.
    if (details.emailExists || details.mobilePhoneNumberExists) {
      await this.modals.showRegisterFinishProfile({ registrationDetails: details });
    } else {
      await this.modals.showRegister({ optionalRegistrationInfo: details });
    }
  }
}
