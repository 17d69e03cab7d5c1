import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { LiveRecords } from "@/base/records/live-records";
import { SharedLoad } from "@/base/records/shared-load";
import { RequestFailure } from "@/base/requests/http-client";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { cachedEntry, cachedMap, plain } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlTaskPoolService } from "@/base/update/vl-task-pool.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inSlices } from "@/base/utils/in-slices";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { Batch } from "./batch";
import { celebrateOwnDays } from "./celebrate-own-days";
import { followOwnRecord } from "./own-record";
import { withOwnSettings } from "./own-settings";
import type { User } from "./user";
import { UserAbsenceService } from "./user-absence.service";
import { UserDataService } from "./user-data.service";
import {
  deletedUser,
  deriveSmallProfile,
  loadingUser,
  missingUser,
  specialUser,
  type UserWrapper,
} from "./user-wrapper";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** People whom the app had already shown have changed. */
    "user:updated": void;
  }
}

/** The ids of those whom the app has met, and not only seen in the directory. */
const metUsers = cachedMap<true>("metUsers");
/** Whom the signed-in person may find, as the back end has answered the last time. */
export const userDirectory = cachedEntry<{ userIds: string[]; fullCount: number }>("userDirectory");
const cacheVersion = cachedEntry<string>("currentUserCacheVersion");

const CACHE_VERSION = "1.3";
const REQUEST_SIZE = 30;
const REFRESH_PERIOD = 600_000;
const REFRESH_DELAY = 60_000;
const OLD = 60_000;

/** The one place from which the app has its people. */
export class UserCacheService {
  private readonly data = inject(UserDataService);
  private readonly user = inject(UserService);
  private readonly absences = inject(UserAbsenceService);
  private readonly pool = inject(VlTaskPoolService);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly people = new LiveRecords<User, UserWrapper>(
    "userWrapperMap",
    "user",
    (wrapper) => this.derive(wrapper),
  );
  private readonly ownLoad = new SharedLoad(async () => {
    this.ownRecordAskedAt = Date.now();
    const record = await this.serverErrors.logged(
      "UserCacheService: Error loading current user",
      this.loadOwnRecord(),
    );
    return () => this.takeOwnRecord(record);
  });
  /** Whom a screen has named since the start, and may still name. */
  private readonly shown = new Set<string>();
  /** Whom the back end no longer knows. */
  private readonly left = reactive(new Set<string>());
  /** Who could not be loaded the last time. */
  private readonly missing = reactive(new Set<string>());
  private questions = this.makeBatch();
  private isAnnouncingChange = false;
  private ownRecordAskedAt = -Infinity;

  constructor() {
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    update.onInterval(() => {
      void this.refreshMetUsers();
      void this.followOtherDevices();
    }, REFRESH_PERIOD);
    update.onResumeOrOnline(() => {
      this.checkOwnAbsence();
      if (this.currentUser) celebrateOwnDays(this.currentUser.user);
      void this.followOtherDevices();
    });
    // Whether that was for a single list or the account is deactivated, the person's own record tells.
    appEvents.on("error:forbidden", () => {
      if (this.user.signedIn()) void this.followOtherDevices();
    });
    afterSignOut(() => void this.clearCache());
    appEvents.on("language:changed", () => this.deriveAgain());
    inject(CacheService).register({ name: "users", turn: "users", clear: () => this.clearCache() });
  }

  /** The signed-in person, as soon as the record is there. */
  get currentUser(): UserWrapper | undefined {
    return this.people.all[this.user.getUserId() ?? ""];
  }

  async getCurrentUser(force = false): Promise<UserWrapper> {
    return (!force && this.currentUser) || this.ownLoad.run();
  }

  /** There, the person may have chosen another language, or a pause. Without an answer, what is known holds. */
  async followOtherDevices(): Promise<void> {
    const isOld = Date.now() - this.ownRecordAskedAt >= OLD;
    if (isOld) await this.getCurrentUser(true).catch(() => undefined);
  }

  /** Never leaves its caller without an answer: somebody who cannot be loaded is named as such. */
  async getUser(userId: string): Promise<UserWrapper> {
    if (!userId) throw new Error("UserId not set!");
    if (userId === this.user.getUserId()) return this.getCurrentUser();
    const special = specialUser(userId);
    if (special) return special;
    metUsers.items[userId] = true;
    const known = this.people.all[userId];
    if (!known) return this.questions.ask(userId);
    // Since the record came, the person may have come or gone.
    this.absences.checkIfDue(userId);
    return known;
  }

  /** Asks the back end anew, for whoever is about to save the record: without an answer it rejects. */
  async reloadUser(userId: string): Promise<UserWrapper> {
    const asked = this.people.ask();
    try {
      this.merge([await this.data.loadUser(userId)], asked, [userId]);
      if (userId !== this.user.getUserId()) metUsers.items[userId] = true;
      return this.getCachedUser(userId);
    } catch (error) {
      if (this.serverErrors.notFound(error)) this.merge([], asked, [userId]);
      throw error;
    }
  }

  /** Asks the back end anew. Where that fails, it answers what is known; it rejects when that is nothing. */
  async refreshUser(userId: string): Promise<UserWrapper> {
    const special = specialUser(userId);
    if (special) return special;
    try {
      return await this.reloadUser(userId);
    } catch (error) {
      const known = this.people.all[userId];
      if (!known) throw error;
      if (!(error instanceof RequestFailure) || error.status > 0) {
        vlRemoteLogger.error(`UserCacheService: Refresh User: An error occurred`, error);
      }
      return known;
    }
  }

  isUserInCache(userId: string): boolean {
    return userId in this.people.all;
  }

  /** Somebody of a list, at once. */
  getCachedUser(userId: string): UserWrapper {
    this.shown.add(userId);
    const known = this.people.all[userId] ?? specialUser(userId);
    if (known) return known;
    if (this.left.has(userId)) return deletedUser(userId);
    return this.missing.has(userId) ? missingUser(userId) : loadingUser(userId);
  }

  /** For somebody whom a record names, and whom the answer to a question does not hold. */
  noteLeft(userId: string): void {
    this.left.add(userId);
  }

  /** The ids of those whom the app has met, mostly members of one's own groups. */
  getAllCachedUsersInOwnGroups(): string[] {
    return Object.keys(plain(metUsers.items));
  }

  /** Everybody as plain data, for work that goes through thousands. Only to be read, and not to be shown. */
  get plainUsers(): Readonly<Record<string, UserWrapper>> {
    return plain(this.people.all);
  }

  /**
   * Takes over a record that the back end has answered, and hands out the one object for that person.
   * Every load goes through here, so that no two screens show different states.
   */
  take(answer: User): UserWrapper {
    const wrapper = this.people.take(this.complete(answer));
    this.absences.checkUserAbsenceFlag(wrapper);
    return wrapper;
  }

  /** As `take`, for an answer with any number of people. Answers their ids. */
  async takeAll(records: readonly User[]): Promise<string[]> {
    const { signInNumber } = this.user;
    const asked = this.people.ask();
    for await (const record of inSlices(records)) {
      if (this.user.signInNumber !== signInNumber) throw new Error("Signed out meanwhile");
      this.merge([record], asked, []);
    }
    return records.map(({ id }) => id);
  }

  /** Notes what the back end has accepted, until it sends the record again. */
  noteChange(userId: string, changes: Partial<User>): void {
    const wrapper = this.people.all[userId];
    if (wrapper) this.take({ ...plain(wrapper.user), ...changes });
  }

  /** Forgets everybody, and loads the signed-in person again. */
  async clearCache(): Promise<UserWrapper | null> {
    this.people.clear();
    this.ownLoad.drop();
    metUsers.clear();
    this.left.clear();
    this.missing.clear();
    userDirectory.value = undefined;
    cacheVersion.value = CACHE_VERSION;
    // Those who wait are still answered; nobody else is to wait for an answer of an earlier sign-in.
    this.questions = this.makeBatch();
    return this.user.signedIn() ? this.getCurrentUser(true) : null;
  }

  private makeBatch(): Batch<UserWrapper> {
    return new Batch({
      load: (ids) => this.refreshUsers(ids),
      answer: (id) => {
        if (!this.isUserInCache(id)) this.missing.add(id);
        return this.getCachedUser(id);
      },
      quietMs: 1000,
      most: 90,
    });
  }

  private start(): void {
    if (!this.user.signedIn()) return;
    // Not at once: another window may just be taking people over, and list them in a moment.
    inject(DelayedCallsService).callWithDelay(REFRESH_DELAY, () => this.forgetStrangers());
    this.checkOwnAbsence();
    if (cacheVersion.value === CACHE_VERSION) {
      inject(DelayedCallsService).callWithDelay(REFRESH_DELAY, () => void this.refreshMetUsers());
    } else {
      cacheVersion.value = CACHE_VERSION;
      void this.refreshMetUsers();
    }
    this.getCurrentUser(true).catch(() => undefined);
  }

  /** Lets go of those who are in no list any more and on no screen, and whom the app has not met. */
  private forgetStrangers(): void {
    const listed = plain(userDirectory.value)?.userIds ?? [];
    const known = new Set([
      ...listed,
      ...Object.keys(plain(metUsers.items)),
      ...this.shown,
      this.user.getUserId(),
    ]);
    for (const id of Object.keys(this.plainUsers)) if (!known.has(id)) this.people.remove(id);
  }

  private refreshMetUsers(): Promise<void> {
    return this.refreshUsers(Object.keys(metUsers.items)).catch(() => undefined);
  }

  private async refreshUsers(ids: string[]): Promise<void> {
    const requests: Promise<void>[] = [];
    for (let start = 0; start < ids.length; start += REQUEST_SIZE) {
      requests.push(this.refreshTogether(ids.slice(start, start + REQUEST_SIZE)));
    }
    await this.serverErrors.logged(
      "UserCacheService: An error occurred refreshing users",
      Promise.all(requests),
    );
  }

  private async refreshTogether(ids: string[]): Promise<void> {
    await this.pool.runWithLowPrio("refresh_users", async () => {
      const asked = this.people.ask();
      this.merge(await this.data.loadUsers(ids), asked, ids);
    });
  }

  /** Takes over an answer. Those it was asked about and does not hold are gone. */
  private merge(records: readonly User[], asked: number, about: readonly string[]): void {
    const complete = records.map((record) => this.complete(record));
    for (const gone of this.people.merge(complete, asked, about)) {
      // Whoever still shows the person learns that there is no account any more.
      gone.user = { ...plain(gone.user), state: "DELETED" };
      this.derive(gone);
    }
    for (const id of about) if (!this.isUserInCache(id)) delete metUsers.items[id];
  }

  private complete(record: User): User {
    if (record?.id !== this.user.getUserId()) return record;
    return withOwnSettings(record, plain(this.currentUser)?.user);
  }

  private async loadOwnRecord(): Promise<User> {
    const asked = this.people.ask();
    const record = await this.data.loadCurrentUser();
    // What the person has changed meanwhile, the answer may not know yet.
    return this.people.hasChangedSince(asked) ? this.loadOwnRecord() : record;
  }

  private takeOwnRecord(record: User): UserWrapper {
    const wrapper = this.take(record);
    const { user, smallProfile } = wrapper;
    if (!user.enabled || smallProfile.deleted) {
      this.serverErrors.sayWhySignedOut("account_off");
      void this.user.signOut({ dropsWritten: smallProfile.deleted });
      throw new Error("The account is no longer in use");
    }
    followOwnRecord(user);
    return wrapper;
  }

  private derive(wrapper: UserWrapper): void {
    if (wrapper.smallProfile) this.announceChange();
    wrapper.smallProfile = deriveSmallProfile(plain(wrapper.user));
    this.absences.checkUserAbsenceFlag(wrapper);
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
    for (const wrapper of Object.values(this.people.all)) this.derive(wrapper);
  }

  private checkOwnAbsence(): void {
    if (this.currentUser) this.absences.checkUserAbsenceFlag(this.currentUser);
  }
}
