/*
 * Opens the dialogs for profile, settings, help and tenant from one menu, and signs the person
 * out. The ways to other dialogs go through one helper, which opens the next dialog and closes
 * this one except on phones. Signing out first asks about anything unsent or unsaved, then closes
 * the menu, and ends the session only once the dialog has had time to go.
 */
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { hasDrafts, wordsOfDrafts } from "@/common/composer/draft";
import { hasUnsavedMessages } from "@/common/messages/unsaved-messages";
import { helpAddress } from "@/common/support/help-address";
import { CompletionQueueService } from "@/common/tasks/completion-queue.service";
import { OwnPresenceService } from "@/common/users/own-presence.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { BASE_CONFIG, Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { hasKeptChanges } from "@/ui/forms/kept-changes";
import { wordsOfLeftChanges } from "@/ui/forms/left-changes";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { wordsToCopy } from "@/ui/popup/words-to-copy";

/** How long a closing dialog takes to be gone. */
const LEAVE_TIME = 300;

/** A person's own corner: the profile, the settings, help, and the way out. */
export class MySpaceController extends DialogController {
  private readonly modals = inject(VlModalService);
  private readonly users = inject(UserCacheService);
  private readonly user = inject(UserService);
  private readonly notifications = inject(NotificationFactory);
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();

  readonly helpCenterURL = helpAddress();
  readonly hasSupport = !this.tenant.supportEmailDisabled;
  /**
   * Needs both: an app that works with tenant keys, and a tenant that allows switching.
   */
  readonly maySwitchTenant =
    BASE_CONFIG.features.tenantKeyRequired && this.tenant.tenantSwitchEnabled;

  override beforeEnter(): void {
    // Who cannot be loaded now still finds the way to everything here.
    this.users.getCurrentUser().catch(() => undefined);
  }

  get profile() {
    // Undefined until the current user has been loaded, and also if that fails.
    return this.users.currentUser?.smallProfile;
  }

  openUserProfileModal(): void {
    // The menu expects somebody to be signed in, so the id is taken as given.
    const userId = this.user.getUserId()!;
    this.goOnTo(() => this.modals.showUserProfile({ userId }));
  }

  openMySettingsModal(): void {
    this.goOnTo(() => this.modals.showMySettings());
  }

  contactInternalAppSupport(): void {
    this.goOnTo(() => this.modals.showContactInternalAppSupport());
  }

  openAppInstallationModal(): void {
    this.goOnTo(() => this.modals.showAppInstallation());
  }

  openInfoAndHelpModal(): void {
    this.goOnTo(() => this.modals.showInfoAndHelp());
  }

  switchTenant(): void {
    this.goOnTo(() => this.modals.showSwitchTenantDialog());
  }

  /** Whoever chooses something there closes all dialogs with it. */
  showNotificationSettingsActionSheet(event: Event): void {
    void inject(OwnPresenceService).showNotificationSettingsActionSheet(event);
  }

  async signOut(): Promise<void> {
    if (hasUnsavedMessages() || hasDrafts() || hasKeptChanges()) {
      // Gathered before the question opens, as finding the left changes takes time. Empty parts
      // drop out, so a blank line stands only between two real texts.
      const words = [wordsOfDrafts(), await wordsOfLeftChanges()].filter(Boolean).join("\n\n");
      // Not awaited yet: the content of the popup is still to be filled in below, and awaiting
      // here would hold that back until the person had answered.
      const question = inject(VlPopupService).confirmDelete(
        t("mysettings.popup.title.unsent_messages"),
        t("mysettings.popup.body.unsent_messages"),
        t("common.button.sign_out"),
      );
      // Unsaved things may have no words to show; the question is then asked without them.
      if (words) question.content.input = wordsToCopy(words);
      // A refusal leaves the menu open and the session as it is.
      if (!(await question)) return;
    }
    this.closeModal();
    // The order matters: the queue is completed while the person is still signed in, then the
    // session ends, and only after that does the message report success. If one step fails, the
    // later ones do not run.
    setTimeout(async () => {
      await inject(CompletionQueueService).completeNow();
      await this.user.signOut({ dropsWritten: true });
      this.notifications.success(t("mysettings.notification.sign_out_success"));
    }, LEAVE_TIME);
  }

  /** On phones the next dialog lies over this one; elsewhere it takes its place. */
  private goOnTo(open: () => Promise<unknown>): void {
    // The next dialog is opened without waiting for it, since its promise may last as long as the
    // dialog does.
    void open();
    if (!Config.ScreenDimensions.isPhone) this.closeModal();
  }
}
