import { sortedByName } from "@/base/language/sort-names";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { LiveRecords } from "@/base/records/live-records";
import { SharedLoad } from "@/base/records/shared-load";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { UserDataService } from "./user-data.service";
import type { UserGroup } from "./user-group";

/** A user group with its texts in the language of the app. */
export interface NamedUserGroup extends UserGroup {
  userGroupDisplayName: string;
  userGroupDisplayDescription?: string;
}

/** The user groups that the signed-in person may use. */
export class UserGroupCacheService {
  private readonly data = inject(UserDataService);
  private readonly language = inject(VlLanguageService);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly groups = new LiveRecords<UserGroup>("userGroupMap");
  private readonly list = new SharedLoad(async () => {
    const asked = this.groups.ask();
    const groups = await this.serverErrors.logged(
      "UserGroupCacheService: Error loading user groups",
      this.data.loadUserGroups(),
    );
    return () => {
      this.groups.merge(groups, asked);
      return this.known;
    };
  });

  constructor() {
    const clear = () => {
      this.groups.clear();
      this.list.drop();
    };
    inject(CacheService).register({ name: "user-groups", turn: "users", clear });
  }

  /** Those that are known already come at once, through `onProgress`. */
  loadUserGroups(onProgress?: (known: UserGroup[]) => void): Promise<UserGroup[]> {
    if (this.known.length > 0) onProgress?.(this.known);
    return this.list.run();
  }

  /** The list as it is known. The back end is asked only where one of these groups is missing in it. */
  async getUserGroups(ids: string[]): Promise<UserGroup[]> {
    const isComplete = ids.every((id) => id in this.groups.all);
    return isComplete ? this.known : this.loadUserGroups();
  }

  getCachedUserGroup(id: string): UserGroup | undefined {
    return this.groups.all[id];
  }

  /** Those that are known, by name. Whoever shows them follows each load and the language. */
  get userGroups(): NamedUserGroup[] {
    const named = this.known.map((group) => this.named(group));
    return sortedByName(named, ({ userGroupDisplayName }) => userGroupDisplayName);
  }

  async loadUserGroupsForAdminRealm(): Promise<NamedUserGroup[]> {
    const groups = await this.serverErrors.logged(
      "UserGroupCacheService: Error loading user groups for admin realm",
      this.data.loadUserGroupsForAdminRealm(),
    );
    return groups.map((group) => this.named(group));
  }

  /** For whoever is about to change one: also those that administrators alone see. */
  async loadPresent(userGroupId: string): Promise<UserGroup | undefined> {
    const all = await this.save("loading", this.data.loadUserGroupsForAdminRealm());
    return all.find(({ id }) => id === userGroupId);
  }

  async createUserGroup(group: Omit<UserGroup, "id">): Promise<UserGroup> {
    const answer = createOnce<UserGroup>({
      place: "user-groups",
      wanted: group,
      id: "id",
      known: this.known,
      load: () => this.data.loadUserGroupsForAdminRealm(),
      create: () => savedRecord(this.data.createUserGroup(group), "id"),
    });
    return this.groups.take(await this.save("creating", answer));
  }

  async updateUserGroup(group: UserGroup): Promise<UserGroup> {
    return this.groups.take(await this.save("updating", this.data.updateUserGroup(group)));
  }

  async deleteUserGroup(userGroupId: string): Promise<void> {
    await this.save("deleting", this.data.deleteUserGroup(userGroupId));
    this.groups.remove(userGroupId);
  }

  /** Whether somebody is one of these people or belongs to one of these groups. */
  async isUserPartOfUserGroups(
    userId: string,
    userIds: string[],
    userGroupIds: string[] = [],
  ): Promise<boolean> {
    if (userIds.includes(userId)) return true;
    if (userGroupIds.length === 0) return false;
    const members = await this.serverErrors.logged(
      "UserGroupCacheService: Error loading user visibility",
      this.data.loadUserVisibility([], userGroupIds),
    );
    return members.some(({ id }) => id === userId);
  }

  private get known(): UserGroup[] {
    return Object.values(this.groups.all);
  }

  private named(group: UserGroup): NamedUserGroup {
    const { title, description } = group;
    return {
      ...group,
      userGroupDisplayName: this.language.getLanguageContentViaContainer(title) ?? "",
      userGroupDisplayDescription: this.language.getLanguageContentViaContainer(description),
    };
  }

  private save<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`UserGroupCacheService: Error ${doing} user group`, answer);
  }
}
