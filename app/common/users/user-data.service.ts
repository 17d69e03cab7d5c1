/*
 * Turns calls about people, user groups, phones and passwords into HTTP requests below one root
 * address. It keeps no answers and catches no failures: the user cache and the user group cache
 * store the records, and a rejected request reaches whoever called. Requests about the signed-in
 * person mostly build their address from the current user id, so they need somebody to be signed
 * in. A forgotten password takes three calls in order: request a code, check it, then set the
 * password with the id from that check.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import type { LoginName } from "@/common/contact/login-name";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import { inject } from "@/registry";
import type { FrontendProperties, PresenceSchedule, User, UserCalendarFeed } from "./user";
import type { UserGroup } from "./user-group";
import type { UserExportData } from "./user-import";

/**
 * Ends in a separator, since names such as "lookup" are joined directly to it; `loadUsers` cuts
 * that last character off.
 */
const ROOT = BaseUrl.user;

/**
 * `users` can be shorter than `fullCount`, because the searches send a limit: with a limit of 20
 * and 57 matches, a list of 20 can come with a count of 57.
 */
export interface UserSearchAnswer {
  users: User[];
  /** How many match in all. */
  fullCount: number;
}

/** What an advanced search may ask for. Texts are found anywhere in the value. */
export interface UserCriteria {
  state?: User["state"];
  invitationSent?: boolean;
  enabled?: boolean;
  role?: "ADMIN" | "SUPERIOR";
  alias?: string;
  firstname?: string;
  lastname?: string;
  language?: string;
  /**
   * Admits keys such as "custom7" beside the fixed ones, so a search can name profile fields that
   * the type does not know.
   */
  [custom: `custom${string}`]: string | undefined;
}

/** The phone on which a person is notified. */
export interface DeviceTokenRecord {
  /**
   * Enough to take the phone off again: `removeUserDeviceToken` sends this id without the token.
   */
  deviceId: string;
  tokenId: string;
  type: "APN" | "GCM";
  /** The app is a preview, which has a push service of its own. */
  beta?: true;
}

/**
 * Shaped for the app and not for the back end; `updateUserProfile` renames, flattens and negates
 * parts of it.
 */
export interface ProfileChanges {
  email?: string;
  mobilePhoneNumber?: string;
  firstname?: string;
  lastname?: string;
  alias?: string;
  /**
   * Required, because the request carries its negation: a value left out would be sent as
   * `notSearchable: true`.
   */
  searchable: boolean;
  /** Values of profile fields, by "custom" and the field's id. */
  customFields?: Record<`custom${string}`, string | undefined>;
}

/** The calls of the user service. */
export class UserDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);
  private readonly phone = inject(VlPhoneNumberService);

  async loadUser(userId: string): Promise<User> {
    // Without an id the address would name no person. As the method is async, the caller gets a
    // rejected promise and not a synchronous throw.
    if (!userId) throw new Error("UserDataService: userId is not set, can not load user");
    return this.http.get(path`${ROOT}${userId}`);
  }

  /** Those who are missing in the answer no longer exist, or are no longer to be seen. */
  loadUsers(userIds: readonly string[]): Promise<User[]> {
    // The ids go as a parameter to the root without its last character. UserCacheService asks for
    // at most 30 at a time and treats an id absent from the answer as gone, so a partial answer
    // must never pass for a full one.
    return this.http.get(ROOT.slice(0, -1), { params: { ids: userIds } });
  }

  async loadCurrentUser(): Promise<User> {
    const userId = this.user.getUserId();
    if (!userId) throw new Error("UserDataService: User isn't signed in, can not load profile!");
    // Same address as `loadUser`, but only here is `refusalEndsSignIn` set, so loading one's own
    // record through `loadUser` does not carry that option.
    return this.http.get(path`${ROOT}${userId}`, { refusalEndsSignIn: true });
  }

  findUserByEmailAddress(username: string): Promise<User> {
    return this.http.get(`${ROOT}lookup`, { params: { username } });
  }

  findUserByMobilePhoneNumber(phone: string): Promise<User> {
    // Where the formatter has no result, the text goes out as it was typed, so the lookup still
    // takes place.
    const mobilePhoneNumber = this.phone.getFormattedPhoneNumberE164(phone) ?? phone;
    return this.http.get(`${ROOT}lookup`, { params: { mobilePhoneNumber } });
  }

  searchForUsers(value: string, limit: number): Promise<UserSearchAnswer> {
    return this.http.get(`${ROOT}search`, { params: { value, limit }, isLarge: true });
  }

  searchAdvancedForUsers(criteria: UserCriteria, limit: number): Promise<UserSearchAnswer> {
    // `limit` stands after the spread, so no criterion can replace it.
    return this.http.get(`${ROOT}search/advanced`, {
      params: { ...criteria, limit },
      isLarge: true,
    });
  }

  loadUserExportData(criteria: UserCriteria): Promise<UserExportData> {
    return this.http.get(`${ROOT}search/import`, {
      params: criteria,
      isPrivate: true,
      isLarge: true,
    });
  }

  /** Everybody who is named or belongs to one of the groups, once. */
  async loadUserVisibility(userIds: string[], userGroupIds: string[]): Promise<User[]> {
    // The ids travel in the body, so long lists do not lengthen the address. Either list may be
    // empty: UserGroupCacheService passes no people when it checks who belongs to groups.
    const answer = this.http.put<{ users: User[] }>(
      `${ROOT}search`,
      { userIds, userGroupIds },
      { isUnasked: true },
    );
    return (await answer).users;
  }

  /** The ids of those whom the rule of a user group selects. */
  loadUserReach(visibility: UserGroup["userVisibility"]): Promise<string[]> {
    return this.http.put(`${ROOT}search/visibility`, { visibility }, { isUnasked: true });
  }

  updateUserProfile(userId: string, changes: ProfileChanges): Promise<unknown> {
    // What remains in `names` is firstname, lastname and alias, which keep their keys. Custom
    // fields are spread beside them: alias "Al" and custom7 "x" become two neighbouring keys,
    // while the email is sent as `username`.
    const { email, mobilePhoneNumber, searchable, customFields, ...names } = changes;
    return this.http.put(path`${ROOT}${userId}/profile`, {
      ...names,
      ...customFields,
      username: email,
      mobilePhoneNumber: this.phone.getFormattedPhoneNumberE164(mobilePhoneNumber ?? ""),
      notSearchable: !searchable,
    });
  }

  updateUserLanguage(language: string, options?: { isUnasked: true }): Promise<unknown> {
    return this.http.put(`${this.me}/language`, { language }, options);
  }

  updateUserTranslationLanguage(language: string): Promise<unknown> {
    return this.http.put(`${this.me}/language/translation`, { language });
  }

  removeUserTranslationLanguage(): Promise<unknown> {
    return this.http.delete(`${this.me}/language/translation`);
  }

  updateFrontendProperties(properties: FrontendProperties): Promise<unknown> {
    return this.http.put(`${this.me}/frontendproperties`, properties);
  }

  setTimezone(timezone: string): Promise<unknown> {
    return this.http.put(`${this.me}/timezone`, { timezone }, { isUnasked: true });
  }

  acceptTosVersion(version: unknown): Promise<unknown> {
    return this.http.put(`${this.me}/tos`, { version });
  }

  /**
   * For "lock", `enabled` speaks of the lock and not of the account: activating "u3" puts
   * `enabled: false` to its lock address. As arrow functions, these fields keep `this` when handed
   * on as callbacks.
   */
  activateUser = (userId: string) => this.switch(userId, "lock", false);
  deactivateUser = (userId: string) => this.switch(userId, "lock", true);
  /** Gives up one's own account. */
  lockMe = (userId: string) => this.switch(userId, "lockme", true);
  addRoleAppAdmin = (userId: string) => this.switch(userId, "admin", true);
  removeRoleAppAdmin = (userId: string) => this.switch(userId, "admin", false);
  addRoleAppSuperior = (userId: string) => this.switch(userId, "role/superior", true);
  removeRoleAppSuperior = (userId: string) => this.switch(userId, "role/superior", false);

  deleteUser(userId: string): Promise<unknown> {
    // Shares its address with `updateUserProfile`; only the HTTP method differs. Cached records
    // are left untouched here.
    return this.http.delete(path`${ROOT}${userId}/profile`);
  }

  blockUser(blockedUserId: string, blockedEnabled: boolean): Promise<unknown> {
    const blockingUserId = this.user.getUserId();
    return this.http.put(`${this.me}/blocked`, { blockingUserId, blockedUserId, blockedEnabled });
  }

  /**
   * Answers a user record, which a caller can hand to `UserCacheService.take`.
   * `removePresencePause` promises none, so its caller has to note the change in another way.
   */
  setPresencePause(until: string): Promise<User> {
    return this.http.put(`${this.me}/presence/pause`, { until });
  }

  removePresencePause(): Promise<unknown> {
    return this.http.delete(`${this.me}/presence/pause`);
  }

  savePresenceSchedule(schedule: PresenceSchedule): Promise<User> {
    return this.http.put(`${this.me}/presence/schedule`, schedule);
  }

  /** Fails with 409 where there is none yet. */
  getUserCalendarFeed(): Promise<UserCalendarFeed> {
    return this.http.get(`${this.me}/feed/calendar`);
  }

  /** With `resetEnabled` the old address stops working. */
  setUserCalendarFeed(
    feed: Omit<UserCalendarFeed, "url"> & { resetEnabled: boolean },
  ): Promise<UserCalendarFeed> {
    return this.http.put(`${this.me}/feed/calendar`, feed);
  }

  setUserDeviceToken(record: DeviceTokenRecord): Promise<unknown> {
    return this.http.put(`${this.me}/devicetoken`, record, { isUnasked: true });
  }

  removeUserDeviceToken(deviceId: string): Promise<unknown> {
    return this.http.put(`${this.me}/devicetoken/invalid`, { deviceId }, { isUnasked: true });
  }

  loadUserGroups(): Promise<UserGroup[]> {
    return this.http.get(`${ROOT}usergroup`);
  }

  loadUserGroupsForAdminRealm(): Promise<UserGroup[]> {
    return this.http.get(`${ROOT}usergroup/admin`);
  }

  /**
   * Posts anew on each call. After a lost answer, repeating it directly could create a second
   * group, which is why UserGroupCacheService wraps it in `createOnce`.
   */
  createUserGroup(group: Omit<UserGroup, "id">): Promise<UserGroup> {
    return this.http.post(`${ROOT}usergroup`, group);
  }

  updateUserGroup(group: UserGroup): Promise<UserGroup> {
    return this.http.put(path`${ROOT}usergroup/${group.id}`, group);
  }

  deleteUserGroup(userGroupId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}usergroup/${userGroupId}`);
  }

  /** Sends a code to the person. With `inAppPassword` the app has asked by itself. */
  requestNewPassword(name: LoginName, inAppPassword?: true): Promise<unknown> {
    return this.http.post(`${ROOT}newpassword`, { ...name, inAppPassword });
  }

  /** Answers the id with which the new password is set. Fails with 409 where the code is wrong or used. */
  async checkNewPasswordCode(code: string): Promise<string> {
    const url = `${ROOT}changepassword/check`;
    return (await this.http.put<{ confirmationId: string }>(url, { code })).confirmationId;
  }

  /** The answer signs the person in. */
  setNewPasswordWithConfirmationId(password: string, confirmationId: string): Promise<unknown> {
    return this.http.post(`${ROOT}changepassword/confirmation`, { password, confirmationId });
  }

  /**
   * Read anew for each request, so it follows a change of sign-in.
   */
  private get me(): string {
    return path`${ROOT}${this.user.getUserId()}`;
  }

  private switch(userId: string, what: string, enabled: boolean): Promise<unknown> {
    // `what` is joined outside the `path` tag, so the slash in "role/superior" stays a separator
    // whatever the tag does with its values.
    return this.http.put(`${path`${ROOT}${userId}`}/${what}`, { enabled });
  }
}
