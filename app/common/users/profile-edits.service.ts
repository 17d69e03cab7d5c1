import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { valuesToKeep } from "@/common/profile-fields/profile-values";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { FrontendProperties, User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { type ProfileChanges, UserDataService } from "./user-data.service";

/** Saves profiles, and the settings of the signed-in person. */
export class ProfileEditsService {
  private readonly data = inject(UserDataService);
  private readonly user = inject(UserService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);
  private get users() {
    return inject(UserCacheService);
  }

  /** Tells what came of it, and answers whether the profile was saved. */
  async updateUserProfile(userId: string, changes: ProfileChanges): Promise<boolean> {
    try {
      await this.told(this.data.updateUserProfile(userId, changes));
    } catch {
      return false;
    }
    await this.users.refreshUser(userId).catch(() => undefined);
    this.notifications.success(t("common.notification.save_success"));
    return true;
  }

  /**
   * Has everybody load the person again. What is saved is the record as the back end has it now: the one
   * that is known here may lack what somebody else has just changed.
   */
  async saveUnchanged(userId: string): Promise<boolean> {
    let user: User;
    try {
      user = await this.told(this.data.loadUser(userId));
    } catch {
      return false;
    }
    const { email, mobilePhoneNumber, firstname, lastname, alias, notSearchable } = user;
    return this.updateUserProfile(userId, {
      email,
      mobilePhoneNumber,
      firstname,
      lastname,
      alias,
      searchable: !notSearchable,
      customFields: valuesToKeep(user),
    });
  }

  // The dialog of a setting says when it could not be saved: these three reject.

  updateUserLanguage(language: string): Promise<void> {
    return this.saveSetting("language", { language }, this.data.updateUserLanguage(language));
  }

  /** Without one, the language of the device counts. */
  updateUserTranslationLanguage(language?: string): Promise<void> {
    return this.saveSetting(
      "translation language",
      { languageTranslation: language || undefined },
      language
        ? this.data.updateUserTranslationLanguage(language)
        : this.data.removeUserTranslationLanguage(),
    );
  }

  updateFrontendProperties(frontendProperties: FrontendProperties): Promise<void> {
    return this.saveSetting(
      "frontendProperties",
      { frontendProperties },
      this.data.updateFrontendProperties(frontendProperties),
    );
  }

  /** Tells when a profile could not be saved. */
  private told<T>(answer: Promise<T>): Promise<T> {
    return this.serverErrors.told("UserCacheService: Error updating user profile", answer, [
      "editprofile.notification.body.update_profile_error",
      "editprofile.notification.title.update_profile_error",
    ]);
  }

  private async saveSetting(
    name: string,
    changes: Partial<User>,
    saving: Promise<unknown>,
  ): Promise<void> {
    const userId = this.user.getUserId()!;
    try {
      await saving;
    } catch (error) {
      vlRemoteLogger.error(`UserCacheService: Error updating user ${name} on server`, error);
      throw error;
    }
    this.users.noteChange(userId, changes);
  }
}
