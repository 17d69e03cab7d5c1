/*
 * Sends each setting to the back end and then refreshes the cached user, so that readers of the
 * cache see the new value once the returned promise resolves.
 */
import type { FrontendProperties } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { inject } from "@/registry";

/** Saves settings with the signed-in person, and has the record loaded anew. */
export class OwnSettings {
  private readonly data = inject(UserDataService);
  private readonly users = inject(UserCacheService);

  updateUserLanguage(language: string): Promise<void> {
    return this.save(this.data.updateUserLanguage(language));
  }

  /** Without one, the language of the device counts. */
  updateUserTranslationLanguage(language?: string): Promise<void> {
    // A missing language and an empty one both remove the stored choice.
    return this.save(
      language
        ? this.data.updateUserTranslationLanguage(language)
        : this.data.removeUserTranslationLanguage(),
    );
  }

  updateFrontendProperties(properties: FrontendProperties): Promise<void> {
    return this.save(this.data.updateFrontendProperties(properties));
  }

  /**
   * The request has already begun when it is passed in. If it fails, nothing is reloaded and the
   * caller gets the error; a failed reload reaches the caller too.
   */
  private async save(saving: Promise<unknown>): Promise<void> {
    await saving;
    await this.users.getCurrentUser(true);
  }
}
