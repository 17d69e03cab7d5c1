import dayjs from "dayjs";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { cachedEntry, cachedMap, plain } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlTaskPoolService } from "@/base/update/vl-task-pool.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { isEqual } from "@/base/utils/is-equal";
import { wait } from "@/base/utils/wait";
import { CacheService } from "@/common/cache/cache.service";
import { delegate, inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { absenceAt } from "./absence";
import { AccountChanges } from "./account-changes";
import { Batch } from "./batch";
import { generateUserInfo } from "./change-sentences";
import { OwnPresence } from "./own-presence";
import { followOwnRecord } from "./own-record";
import { withOwnSettings } from "./own-settings";
import { ProfileEdits } from "./profile-edits";
import type { User } from "./user";
import { UserDataService } from "./user-data.service";
import { UserGroupCacheService, userGroups } from "./user-group-cache.service";
import { getUserBase64Image } from "./user-picture";
import { loadUserVisibility, showUsersOfUserGroup } from "./user-visibility";
import { deriveSmallProfile, specialUser, unknownUser, type UserWrapper } from "./user-wrapper";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** People whom the app had already shown have changed. */
    "user:updated": void;
  }
}

const storedUsers = cachedMap<UserWrapper>("userWrapperMap");
/** The ids of those whom the app has met, and not only seen in the directory. */
const metUsers = cachedMap<true>("metUsers");
/** Whom the signed-in person may find, as the back end has answered the last time. */
export const userDirectory = cachedEntry<{ userIds: string[]; fullCount: number }>("userDirectory");
const cacheVersion = cachedEntry<string>("currentUserCacheVersion");

const NAME = "users";
const CACHE_VERSION = "1.3";
const REQUEST_SIZE = 30;
const REFRESH_PERIOD = 600_000;
const REFRESH_DELAY = 60_000;
const ABSENCE_PERIOD = 10_000;
/** How long one turn may take people over, so that the screen stays quick meanwhile. */
const TAKE_SLICE = 8;

/**
 * The one place from which the app has its people. A person is one live object: the cache changes it
 * in place, and every screen that shows it follows.
 */
export class UserCacheService {
  private readonly data = inject(UserDataService);
  private readonly user = inject(UserService);
  private readonly pool = inject(VlTaskPoolService);
  private readonly serverErrors = inject(ServerErrorService);

  private loadingCurrentUser?: Promise<UserWrapper>;
  private isAnnouncingChange = false;
  /** How often the signed-in person's record has changed. */
  private ownChanges = 0;
  private asked = this.makeBatch();
  /** When to look again whether somebody is absent, by user id. */
  private readonly nextAbsenceCheck = new Map<string, number>();

  constructor() {
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    update.onInterval(() => void this.refreshMetUsers(), REFRESH_PERIOD);
    update.onResumeOrOnline(() => this.checkOwnAbsence());
    appEvents.on("user:signout", () => void this.clearCache());
    appEvents.on("language:changed", () => this.deriveAgain());
    inject(CacheService).register({ name: NAME, turn: "users", clear: () => this.clearCache() });
    setInterval(() => this.checkAbsences(), ABSENCE_PERIOD);
  }

  /** The signed-in person, as soon as the record is there. */
  get currentUser(): UserWrapper | undefined {
    return this.wrappers[this.user.getUserId() ?? ""];
  }

  getCurrentUser(force = false): Promise<UserWrapper> {
    if (this.currentUser && !force) return Promise.resolve(this.currentUser);
    if (this.loadingCurrentUser) return this.loadingCurrentUser;
    const loading = this.loadCurrentUser().finally(() => {
      // Since a sign-out, somebody else may be loading.
      if (this.loadingCurrentUser === loading) this.loadingCurrentUser = undefined;
    });
    this.loadingCurrentUser = loading;
    return loading;
  }

  /** Never leaves its caller without an answer: somebody who cannot be loaded is named as such. */
  async getUser(userId: string): Promise<UserWrapper> {
    if (!userId) throw new Error("UserId not set!");
    if (userId === this.user.getUserId()) return this.getCurrentUser();
    const special = specialUser(userId);
    if (special) return special;
    this.met[userId] = true;
    const known = this.wrappers[userId];
    if (!known) return this.asked.ask(userId);
    // Since the record came, the person may have come or gone.
    this.checkUserAbsenceFlag(known);
    return known;
  }

  /** Asks the back end anew. Where that fails, it answers what is known; it rejects when that is nothing. */
  async refreshUser(userId: string): Promise<UserWrapper> {
    const special = specialUser(userId);
    if (special) return special;
    try {
      const wrapper = this.take(await this.data.loadUser(userId));
      if (userId !== this.user.getUserId()) this.met[userId] = true;
      return wrapper;
    } catch (error) {
      if (this.serverErrors.notFound(error)) this.forget(userId);
      const known = this.wrappers[userId];
      if (!known) throw error;
      if (!(error instanceof RequestFailure) || error.status > 0) {
        vlRemoteLogger.error(`UserCacheService: Refresh User: An error occurred`, error);
      }
      return known;
    }
  }

  isUserInCache(userId: string): boolean {
    return userId in this.wrappers;
  }

  /** Somebody of a list, at once. */
  getCachedUser(userId: string): UserWrapper {
    return this.wrappers[userId] ?? unknownUser(userId);
  }

  /** The ids of those whom the app has met, mostly members of one's own groups. */
  getAllCachedUsersInOwnGroups(): string[] {
    return Object.keys(plain(this.met));
  }

  /** Everybody as plain data, for work that goes through thousands. Only to be read, and not to be shown. */
  get plainUsers(): Readonly<Record<string, UserWrapper>> {
    return plain(this.wrappers);
  }

  /**
   * Takes over a record that the back end has answered, and hands out the one object for that person.
   * Every load goes through here, so that no two screens show different states.
   */
  take(answer: User): UserWrapper {
    // Some networks answer with success, and with nothing.
    if (!answer?.id) throw new Error("The answer is no user record");
    const wrapper = this.wrappers[answer.id];
    const isOwn = answer.id === this.user.getUserId();
    const record = isOwn ? withOwnSettings(answer, plain(wrapper)?.user) : answer;
    if (!wrapper) {
      this.wrappers[record.id] = { user: record, smallProfile: deriveSmallProfile(record) };
    } else if (!isEqual(plain(wrapper.user), record)) {
      if (isOwn) this.ownChanges++;
      wrapper.user = record;
      Object.assign(wrapper.smallProfile, deriveSmallProfile(record));
      this.announceChange();
    }
    const taken = this.wrappers[record.id]!;
    this.checkUserAbsenceFlag(taken);
    return taken;
  }

  /** As `take`, for an answer with any number of people. Answers their ids. */
  async takeAll(records: readonly User[]): Promise<string[]> {
    const { signInNumber } = this.user;
    let end = performance.now() + TAKE_SLICE;
    for (const record of records) {
      if (performance.now() > end) {
        await wait(0);
        end = performance.now() + TAKE_SLICE;
      }
      if (this.user.signInNumber !== signInNumber) throw new Error("Signed out meanwhile");
      // Most are as they were. Plain data tells that much faster than live objects.
      if (!isEqual(this.plainUsers[record.id]?.user, record)) this.take(record);
    }
    return records.map(({ id }) => id);
  }

  /** Notes what the back end has accepted, until it sends the record again. */
  noteChange(userId: string, changes: Partial<User>): void {
    const wrapper = this.wrappers[userId];
    if (wrapper) this.take({ ...plain(wrapper.user), ...changes });
  }

  /** Rejects with 404 when nobody signs in with the address. */
  async findUserByEmailAddress(email: string): Promise<UserWrapper> {
    return this.take(await this.data.findUserByEmailAddress(email));
  }

  async findUserByMobilePhoneNumber(phone: string): Promise<UserWrapper> {
    return this.take(await this.data.findUserByMobilePhoneNumber(phone));
  }

  // Changes of accounts: each is asked about first, and answers whether it was made.
  activateUser = delegate(AccountChanges, "activateUser");
  deactivateUser = delegate(AccountChanges, "deactivateUser");
  deleteUser = delegate(AccountChanges, "deleteUser");
  addRoleAppAdmin = delegate(AccountChanges, "addRoleAppAdmin");
  removeRoleAppAdmin = delegate(AccountChanges, "removeRoleAppAdmin");
  addRoleAppSuperior = delegate(AccountChanges, "addRoleAppSuperior");
  removeRoleAppSuperior = delegate(AccountChanges, "removeRoleAppSuperior");
  blockUser = delegate(AccountChanges, "blockUser");
  unblockUser = delegate(AccountChanges, "unblockUser");

  // Profiles, and the signed-in person's own settings
  updateUserProfile = delegate(ProfileEdits, "updateUserProfile");
  updateUserLanguage = delegate(ProfileEdits, "updateUserLanguage");
  updateUserTranslationLanguage = delegate(ProfileEdits, "updateUserTranslationLanguage");
  updateFrontendProperties = delegate(ProfileEdits, "updateFrontendProperties");
  getUserCalendarFeed = delegate(UserDataService, "getUserCalendarFeed");
  setUserCalendarFeed = delegate(UserDataService, "setUserCalendarFeed");
  showNotificationSettingsActionSheet = delegate(
    OwnPresence,
    "showNotificationSettingsActionSheet",
  );
  savePresenceSchedule = delegate(OwnPresence, "savePresenceSchedule");

  // User groups
  loadUserGroups = delegate(UserGroupCacheService, "loadUserGroups");
  loadUserGroupsForAdminRealm = delegate(UserGroupCacheService, "loadUserGroupsForAdminRealm");
  createUserGroup = delegate(UserGroupCacheService, "createUserGroup");
  updateUserGroup = delegate(UserGroupCacheService, "updateUserGroup");
  deleteUserGroup = delegate(UserGroupCacheService, "deleteUserGroup");
  isUserPartOfUserGroups = delegate(UserGroupCacheService, "isUserPartOfUserGroups");
  loadUserVisibility = loadUserVisibility;
  showUsersOfUserGroup = showUsersOfUserGroup;

  // People in documents and change logs
  getUserBase64Image = getUserBase64Image;
  getCurrentUserBase64Image = () => getUserBase64Image(this.user.getUserId()!);
  generateUserInfo = generateUserInfo;

  /** Forgets everybody, and loads the signed-in person again. */
  async clearCache(): Promise<UserWrapper | null> {
    storedUsers.clear();
    metUsers.clear();
    userGroups.value = undefined;
    userDirectory.value = undefined;
    cacheVersion.value = CACHE_VERSION;
    this.nextAbsenceCheck.clear();
    this.loadingCurrentUser = undefined;
    // Those who wait are still answered; nobody else is to wait for an answer of an earlier sign-in.
    this.asked = this.makeBatch();
    return this.user.signedIn() ? this.getCurrentUser(true) : null;
  }

  /** Says on the wrapper whether the person is absent now, and remembers when that will change. */
  checkUserAbsenceFlag({ user, smallProfile }: UserWrapper): void {
    const { until, nextChange } = absenceAt(plain(user).presence, dayjs());
    smallProfile.isUserAbsent = Boolean(until);
    smallProfile.userAbsentAsISOString = until?.toISOString();
    if (nextChange) this.nextAbsenceCheck.set(user.id, nextChange.valueOf() + 2000);
    else this.nextAbsenceCheck.delete(user.id);
  }

  private get wrappers(): Record<string, UserWrapper> {
    return storedUsers.items;
  }

  private get met(): Record<string, true> {
    return metUsers.items;
  }

  private makeBatch(): Batch<UserWrapper> {
    return new Batch({
      load: (ids) => this.refreshUsers(ids),
      answer: (id) => this.wrappers[id] ?? unknownUser(id),
      quietMs: 1000,
      most: 90,
    });
  }

  private start(): void {
    if (!this.user.signedIn()) return;
    this.forgetStrangers();
    this.checkOwnAbsence();
    if (cacheVersion.value === CACHE_VERSION) {
      inject(DelayedCallsService).callWithDelay(REFRESH_DELAY, () => void this.refreshMetUsers());
    } else {
      cacheVersion.value = CACHE_VERSION;
      void this.refreshMetUsers();
    }
    this.getCurrentUser(true).catch(() => undefined);
  }

  /** Whoever still shows the person, learns that there is no account any more. */
  private forget(userId: string): void {
    this.noteChange(userId, { state: "DELETED" });
    delete this.wrappers[userId];
    delete this.met[userId];
    this.announceChange();
  }

  /** Lets go of those who are in no list any more, and whom the app has not met. */
  private forgetStrangers(): void {
    const listed = plain(userDirectory.value)?.userIds ?? [];
    const known = new Set([...listed, ...Object.keys(plain(this.met)), this.user.getUserId()]);
    for (const id of Object.keys(this.plainUsers)) if (!known.has(id)) delete this.wrappers[id];
  }

  private refreshMetUsers(): Promise<void> {
    return this.refreshUsers(Object.keys(this.met)).catch(() => undefined);
  }

  private async refreshUsers(ids: string[]): Promise<void> {
    const requests: Promise<void>[] = [];
    for (let start = 0; start < ids.length; start += REQUEST_SIZE) {
      requests.push(this.refreshTogether(ids.slice(start, start + REQUEST_SIZE)));
    }
    await Promise.all(requests);
  }

  private async refreshTogether(ids: string[]): Promise<void> {
    try {
      const records = await this.pool.runWithLowPrio("refresh_users", () =>
        this.data.loadUsers(ids),
      );
      if (!records) return;
      for (const record of records) this.take(record);
      const loaded = new Set(records.map(({ id }) => id));
      for (const id of ids) if (!loaded.has(id)) this.forget(id);
    } catch (error) {
      if (!this.serverErrors.handleError(error, true)) {
        vlRemoteLogger.error("UserCacheService: An error occurred refreshing users", error);
      }
      throw error;
    }
  }

  private async loadCurrentUser(): Promise<UserWrapper> {
    try {
      const wrapper = this.take(await this.loadOwnRecord());
      const { user, smallProfile } = wrapper;
      if (!user.enabled || smallProfile.deleted) {
        void this.user.signOut();
        throw new Error("The account is no longer in use");
      }
      followOwnRecord(user);
      return wrapper;
    } catch (error) {
      if (!this.serverErrors.handleError(error, true)) {
        vlRemoteLogger.error("UserCacheService: Error loading current user", error);
      }
      throw error;
    }
  }

  /** Asks again when the person has changed something meanwhile, which the answer may not know yet. */
  private async loadOwnRecord(): Promise<User> {
    const { ownChanges } = this;
    const record = await this.data.loadCurrentUser();
    return ownChanges === this.ownChanges ? record : this.loadOwnRecord();
  }

  /** Once for all that changes together. */
  private announceChange(): void {
    if (this.isAnnouncingChange) return;
    this.isAnnouncingChange = true;
    queueMicrotask(() => {
      this.isAnnouncingChange = false;
      appEvents.emit("user:updated");
    });
  }

  /** Some names are texts of the app, which follow its language. */
  private deriveAgain(): void {
    for (const wrapper of Object.values(this.wrappers)) {
      Object.assign(wrapper.smallProfile, deriveSmallProfile(wrapper.user));
    }
  }

  private checkOwnAbsence(): void {
    if (this.currentUser) this.checkUserAbsenceFlag(this.currentUser);
  }

  private checkAbsences(): void {
    for (const [id, time] of this.nextAbsenceCheck) {
      const wrapper = this.wrappers[id];
      if (time <= Date.now() && wrapper) this.checkUserAbsenceFlag(wrapper);
    }
  }
}
