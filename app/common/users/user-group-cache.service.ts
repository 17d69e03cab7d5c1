import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { cachedEntry } from "@/base/storage/stored-entry";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { UserDataService } from "./user-data.service";
import type { UserGroup } from "./user-group";

export const userGroups = cachedEntry<UserGroup[]>("userGroups");

/** A user group with its texts in the language of the app. */
export interface NamedUserGroup extends UserGroup {
  userGroupDisplayName?: string;
  userGroupDisplayDescription?: string;
}

/** The user groups that the signed-in person may use. */
export class UserGroupCacheService {
  private readonly data = inject(UserDataService);
  private readonly language = inject(VlLanguageService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** Those that are known already come at once, through `onProgress`. */
  async loadUserGroups(onProgress?: (known: UserGroup[]) => void): Promise<UserGroup[]> {
    if (userGroups.value) onProgress?.(userGroups.value);
    userGroups.value = await this.load("user groups", this.data.loadUserGroups());
    return userGroups.value;
  }

  /** The list as it is known. The back end is asked only where one of these groups is missing in it. */
  async getUserGroups(ids: string[]): Promise<UserGroup[]> {
    const known = userGroups.value ?? [];
    const isComplete = ids.every((id) => known.some((group) => group.id === id));
    return isComplete ? known : this.loadUserGroups();
  }

  async loadUserGroupsForAdminRealm(): Promise<NamedUserGroup[]> {
    const groups = await this.load(
      "user groups for admin realm",
      this.data.loadUserGroupsForAdminRealm(),
    );
    return groups.map((group) => ({
      ...group,
      userGroupDisplayName: this.language.getLanguageContentViaContainer(group.title),
      userGroupDisplayDescription: this.language.getLanguageContentViaContainer(group.description),
    }));
  }

  async createUserGroup(group: Omit<UserGroup, "id">): Promise<UserGroup> {
    return this.keep(await this.save("creating", this.data.createUserGroup(group)));
  }

  async updateUserGroup(group: UserGroup): Promise<UserGroup> {
    return this.keep(await this.save("updating", this.data.updateUserGroup(group)));
  }

  async deleteUserGroup(userGroupId: string): Promise<void> {
    await this.save("deleting", this.data.deleteUserGroup(userGroupId));
    userGroups.value = userGroups.value?.filter(({ id }) => id !== userGroupId);
  }

  /** Whether somebody is one of these people or belongs to one of these groups. */
  async isUserPartOfUserGroups(
    userId: string,
    userIds: string[],
    userGroupIds: string[] = [],
  ): Promise<boolean> {
    if (userIds.includes(userId)) return true;
    if (userGroupIds.length === 0) return false;
    const members = this.data.loadUserVisibility([], userGroupIds);
    return (await this.load("user visibility", members)).some(({ id }) => id === userId);
  }

  private keep(group: UserGroup): UserGroup {
    const others = userGroups.value?.filter(({ id }) => id !== group.id);
    if (others) userGroups.value = [...others, group];
    return group;
  }

  /** Whoever asked shows a failure. */
  private async load<T>(what: string, answer: Promise<T>): Promise<T> {
    try {
      return await answer;
    } catch (error) {
      if (!this.serverErrors.handleError(error, true)) {
        vlRemoteLogger.error(`UserGroupCacheService: Error loading ${what}`, error);
      }
      throw error;
    }
  }

  /** Tells of a failure, and rejects with it. */
  private async save<T>(doing: string, answer: Promise<T>): Promise<T> {
    try {
      return await answer;
    } catch (error) {
      if (!this.serverErrors.handleError(error)) {
        vlRemoteLogger.error(`UserGroupCacheService: Error ${doing} user group`, error);
        void this.notifications.unexpectedError();
      }
      throw error;
    }
  }
}
