/*
 * Opens the separate settings dialogs and starts a few actions on the account itself. Entering
 * loads the current user first, as the password entries depend on that record. The dialogs are
 * opened without waiting for their result. Choosing a new password also closes these settings, and
 * so does emptying the cache if it succeeds.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { CacheService } from "@/common/cache/cache.service";
import { AccountChangesService } from "@/common/users/account-changes.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Gathers what people set for themselves. Each setting has a dialog of its own. */
export class MySettingsController extends DialogController {
  private readonly modals = inject(VlModalService);
  private readonly users = inject(UserCacheService);

  override async beforeEnter(): Promise<void> {
    try {
      await this.users.getCurrentUser();
    } catch (error) {
      // An error that handleError has dealt with ends here: no log entry, no second message, and
      // the dialog stays open.
      if (inject(ServerErrorService).handleError(error)) return;
      vlRemoteLogger.error("MySettingsController: Error updating current user", error);
      // Closed before the message is shown, which then stands without the settings behind it and
      // offers to sign out.
      this.closeModal();
      void inject(NotificationFactory).error(
        t("mysettings.notification.body.settings_not_available_error"),
        t("mysettings.notification.title.settings_not_available_error"),
        { offersSignOut: true },
      );
    }
  }

  /** Others sign in with the account of their company, whose password is not ours to change. */
  get hasPassword(): boolean {
    // While no user is loaded this is true, because the negation turns undefined into true.
    return !this.users.currentUser?.user.outboundAuthenticationEnabled;
  }

  showAppearanceSettingsModal(): void {
    void this.modals.showAppearanceSettings();
  }

  showNotificationSettings(): void {
    void this.modals.showMySettingsNotificationSettings();
  }

  showNotificationSchedule(): void {
    void this.modals.showConfigureNotificationSchedule();
  }

  showChooseLanguageModal(): void {
    void this.modals.showChooseLanguage();
  }

  showAccessibilitySettingsModal(): void {
    void this.modals.showAccessibilitySettings();
  }

  showSubscribeToEventsModal(): void {
    void this.modals.showSubscribeToEvents({});
  }

  showScreenLockModal(): void {
    void this.modals.showScreenLock();
  }

  showSetNewPasswordModal(): void {
    // The other dialogs open while this one stays. Here it closes first, and the user is read from
    // the cache, which does not depend on the dialog.
    this.closeModal();
    // The empty object lets all three fields be undefined when no user is loaded, instead of
    // throwing.
    const { email, emailExists, mobilePhoneNumber } = this.users.currentUser?.user ?? {};
    // Follows the flag and not the address itself: with emailExists false the phone number is
    // taken even if email is filled.
    const name = emailExists ? email : mobilePhoneNumber;
    // Without a name the dialog opens with an empty field and sends nothing until one is entered.
    void this.modals.showForgotpassword({
      currentEnteredUseremail: name,
      sendImmediately: Boolean(name),
    });
  }

  deleteYourAccount(): void {
    // The assertion relies on somebody being signed in. No user id is checked for here.
    void inject(AccountChangesService).deactivateUser(inject(UserService).getUserId()!);
  }

  /** Who could not get everything anew finds the way to try again where it was. */
  async clearCache(): Promise<void> {
    if (await inject(CacheService).clearCache()) this.closeModal();
  }
}
