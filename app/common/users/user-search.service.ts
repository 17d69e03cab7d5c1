import { plain } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inOrder } from "@/base/utils/in-order";
import { makeSearchable } from "@/base/utils/make-searchable";
import { inject } from "@/registry";
import { wordBeginnings } from "./name-search";
import type { User } from "./user";
import { UserCacheService, userDirectory } from "./user-cache.service";
import { type UserCriteria, UserDataService, type UserSearchAnswer } from "./user-data.service";
import type { UserExportData } from "./user-import";
import type { UserWrapper } from "./user-wrapper";

/** Lists hold ids; `getCachedUser` of the user cache has the people. */
export interface UserSearchResult {
  userIds: string[];
  /** How many there are in all. 0 while nobody has counted them. */
  fullCount: number;
  moreHitsAvailable: boolean;
}

interface AllUsersOptions {
  /** Leaves out those whose account is deactivated, or all others. */
  enabled?: boolean;
  /** Gets the answer of the last time, at once. */
  onProgress?: (known: UserSearchResult) => void;
}

interface NamedUser {
  id: string;
  sortName: string;
  /** What a search for names compares. */
  names: string;
}

const MOST_HITS = 20;
const MOST_USERS = 3500;

/** Finds people, among those whom the app knows and by the back end. */
export class UserSearchService {
  private readonly data = inject(UserDataService);
  private readonly users = inject(UserCacheService);
  private readonly tenant = inject(TenantConfigurationService);
  /** The people of merged lists by first letters, for the search that follows every key. */
  private readonly mergedLists = new WeakMap<readonly string[], Map<string, NamedUser[]>>();

  basicSearchInOwnGroups(text: string, onlyEnabled = false): string[] {
    return this.findAmong(this.users.getAllCachedUsersInOwnGroups(), text, onlyEnabled);
  }

  /** Searches the directory as it is known. */
  findUsersInCache(text: string, onlyEnabled = false): string[] {
    return this.findAmong(plain(userDirectory.value)?.userIds ?? [], text, onlyEnabled);
  }

  advancedSearchInOwnGroups(criteria: UserCriteria): string[] {
    return this.select(this.users.getAllCachedUsersInOwnGroups(), ({ user }) =>
      Object.entries(criteria).every(([name, wanted]) => this.meets(user, name, wanted)),
    );
  }

  /** Those whose names the text means. */
  findAmong(userIds: readonly string[], text: string, onlyEnabled = false): string[] {
    const ids = plain(userIds);
    const beginnings = wordBeginnings(text);
    let found = this.mergedLists.get(ids)?.get(firstLetter(beginnings[0])) ?? this.named(ids);
    for (const beginning of beginnings) {
      found = found.filter(({ names }) => names.includes(beginning));
    }
    const foundIds = found.map(({ id }) => id);
    return onlyEnabled ? this.select(foundIds, ({ user }) => user.enabled) : foundIds;
  }

  async serverBasicSearch(text: string, onlyEnabled = false): Promise<UserSearchResult> {
    const result = await this.take(await this.data.searchForUsers(text, MOST_HITS + 1), MOST_HITS);
    return { ...result, userIds: this.findAmong(result.userIds, "", onlyEnabled) };
  }

  async serverAdvancedSearch(criteria: UserCriteria): Promise<UserSearchResult> {
    return this.take(await this.data.searchAdvancedForUsers(criteria, MOST_USERS + 1), MOST_USERS);
  }

  getAllAppAdmins(): Promise<UserSearchResult> {
    return this.serverAdvancedSearch({ role: "ADMIN" });
  }

  /** Everybody whom the person may find. */
  async getAllUsers({ enabled, onProgress }: AllUsersOptions = {}): Promise<UserSearchResult> {
    const isAskedFor = ({ user }: UserWrapper) => enabled === undefined || user.enabled === enabled;
    const known = plain(userDirectory.value);
    if (known) {
      const moreHitsAvailable = known.fullCount > known.userIds.length;
      onProgress?.({
        ...known,
        userIds: this.select(known.userIds, isAskedFor),
        moreHitsAvailable,
      });
    }
    const result = await this.serverAdvancedSearch({ enabled });
    // An answer for some of the people says nothing of the others.
    const others = this.select(known?.userIds ?? [], (wrapper) => !isAskedFor(wrapper));
    const userIds = [...result.userIds, ...others];
    userDirectory.value = { userIds, fullCount: result.fullCount + others.length };
    return result;
  }

  /** Rejects with 404 when nobody signs in with the address. */
  async findUserByEmailAddress(email: string): Promise<UserWrapper> {
    return this.users.take(await this.data.findUserByEmailAddress(email));
  }

  async findUserByMobilePhoneNumber(phone: string): Promise<UserWrapper> {
    return this.users.take(await this.data.findUserByMobilePhoneNumber(phone));
  }

  serverExportSearch(criteria: UserCriteria = {}): Promise<UserExportData> {
    return this.data.loadUserExportData(criteria);
  }

  /** Everybody of both lists once, in order of name. */
  mergeSearchResult(localIds: readonly string[], serverIds: readonly string[]): string[] {
    const merged = this.named([...new Set([...localIds, ...serverIds])]);
    merged.sort((a, b) => inOrder(a.sortName, b.sortName));
    const ids = merged.map(({ id }) => id);
    this.mergedLists.set(ids, byFirstLetters(merged));
    return ids;
  }

  /** The people of a list who have not left, with their names. */
  private named(userIds: readonly string[]): NamedUser[] {
    const { plainUsers } = this.users;
    return this.select(userIds, () => true).map((id) => {
      const { userSortName, userSearchNames } = plainUsers[id]!.smallProfile;
      return { id, sortName: userSortName, names: userSearchNames };
    });
  }

  private async take(answer: UserSearchAnswer, most: number): Promise<UserSearchResult> {
    return {
      userIds: await this.users.takeAll(answer.users.slice(0, most)),
      fullCount: answer.fullCount,
      moreHitsAvailable: answer.users.length > most,
    };
  }

  /** Those who are known, have not left, and pass the test. */
  private select(userIds: readonly string[], test: (wrapper: UserWrapper) => boolean): string[] {
    const { plainUsers } = this.users;
    return plain(userIds).filter((id) => {
      const wrapper = plainUsers[id];
      return wrapper && !wrapper.smallProfile.deleted && test(wrapper);
    });
  }

  private meets(user: User, criterion: string, wanted: unknown): boolean {
    if (wanted === undefined || wanted === "") return true;
    if (criterion === "role") return wanted === "ADMIN" ? user.admin : user.superior;
    const value = user[criterion as keyof User] ?? "";
    if (typeof wanted === "boolean") return value === wanted;
    if (this.isChoice(criterion)) return String(value).split(",").includes(String(wanted));
    return makeSearchable(String(value)).includes(makeSearchable(String(wanted)));
  }

  /** Whether a profile field holds the ids of chosen values. */
  private isChoice(field: string): boolean {
    const fields = this.tenant.getTenantProperties().tenantConfigProfileFieldResponseList ?? [];
    return fields.some(
      ({ customFieldId, type }) => field === `custom${customFieldId}` && type === "multi-select",
    );
  }
}

/** With the blank before it. */
const firstLetter = (beginning = "") => beginning.slice(0, 2);

/** People by the letters with which words of their names begin; everybody stands under no letter. */
function byFirstLetters(users: NamedUser[]): Map<string, NamedUser[]> {
  const lists = new Map([["", users]]);
  for (const user of users) {
    for (const letter of new Set(user.names.match(/ ./g))) {
      const list = lists.get(letter);
      if (list) list.push(user);
      else lists.set(letter, [user]);
    }
  }
  return lists;
}
