/*
 * Lets a person switch two text-to-speech settings and stores them in the frontend properties of
 * the profile. A change shows at once, because reads look at the unsaved changes before the stored
 * record. It then waits its turn in a chain of saves. When its save ends, well or not, the entry
 * is dropped and the loaded user record decides again.
 */
import { t } from "@/base/language/texts";
import { ProfileEditsService } from "@/common/users/profile-edits.service";
import type { FrontendProperties } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

type Accessibility = NonNullable<FrontendProperties["accessibility"]>;

const OFF: Accessibility = {
  showTextToSpeechForRichContent: false,
  showTextToSpeechForChatAndComments: false,
};

export class AccessibilitySettingsController extends DialogController {
  private readonly users = inject(UserCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** What was changed and is not saved yet. */
  private readonly changes: Partial<Accessibility> = {};
  /**
   * The end of the chain of saves. It starts resolved, so that the first change is saved without
   * waiting.
   */
  private lastSave = Promise.resolve();

  override async beforeEnter(): Promise<void> {
    try {
      await this.users.getCurrentUser();
    } catch (error) {
      this.closeModal();
      this.serverErrors.report(error, "AccessibilitySettingsController: Error loading user");
    }
  }

  get me(): UserWrapper | undefined {
    return this.users.currentUser;
  }

  isOn(name: keyof Accessibility): boolean {
    // A pending false has to win over a stored true, which is why this is ?? and not ||.
    return this.changes[name] ?? this.saved[name];
  }

  isSaving(name: keyof Accessibility): boolean {
    return name in this.changes;
  }

  change(name: keyof Accessibility, isOn: boolean): void {
    if (this.isSaving(name)) return;
    // save catches what its requests throw. A rejected lastSave would skip every later save.
    this.changes[name] = isOn;
    // All settings are saved together: one after the other, so that what failed does not come along.
    this.lastSave = this.lastSave.then(() => this.save(name, isOn));
  }

  private get saved(): Accessibility {
    return { ...OFF, ...this.me?.user.frontendProperties?.accessibility };
  }

  private async save(name: keyof Accessibility, isOn: boolean): Promise<void> {
    try {
      // Another device of the person may have changed the others.
      await this.users.getCurrentUser(true).catch(() => undefined);
      // The properties are sent as a whole, so the rest is spread in to survive. If one setting is
      // stored as true and the other is switched on, both go out as true.
      await inject(ProfileEditsService).updateFrontendProperties({
        ...this.me?.user.frontendProperties,
        accessibility: { ...this.saved, [name]: isOn },
      });
    } catch (error) {
      if (this.serverErrors.handleError(error)) return;
      void this.notifications.error(
        t("common.notification.body.save_settings_error"),
        t("common.notification.title.save_settings_error"),
      );
    } finally {
      // Runs after the early return too, so a failed switch falls back to its stored value and can
      // be used again.
      delete this.changes[name];
    }
  }
}
