import { computed, reactive, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { cachedEntry, cachedIds, plain } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inSlices } from "@/base/utils/in-slices";
import { badgeOwners } from "@/common/badges/badge-owners";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Group } from "./group";
import { GroupDataService } from "./group-data.service";
import { followGroupNews } from "./group-news";
import { GroupPeople } from "./group-people";
import { deriveGroupWrapper, type GroupWrapper } from "./group-wrapper";
import { forgetKeptFilesOf } from "./kept-files";

declare module "@/base/events/app-events" {
  interface AppEvents {
    "groups:change-group": { newActiveGroupWrapper: GroupWrapper };
    /** The person can't open it any more. Chats come back when somebody writes there. */
    "group:gone": { groupId: string; name: string };
    /** What is unread may have changed. */
    "refresh-badges": void;
  }
}

/** The ids of the groups that were open, the last one at the end. Only their messages and files are kept. */
const lastOpenedGroups = cachedIds("lastOpenedGroups");
export const groupCacheVersion = cachedEntry<string>("currentGroupCacheVersion");

/** Changes with what `deriveGroupWrapper` says: stored wrappers are derived again then. */
const CACHE_VERSION = "1.7";
/** What is stored serves the first screens. */
const REFRESH_DELAY = 8000;
/** Leaves the screen of a group that has just been opened its time. */
const ACTIVE_REFRESH_DELAY = 5000;
const NAMES_RETRY_DELAY = 15_000;
const MOST_LAST_OPENED = 15;

/** The groups and chats of the signed-in person, and which of them is open. */
export class GroupCacheService {
  private readonly data = inject(GroupDataService);
  private readonly user = inject(UserService);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly activeItems = inject(ActiveItems);
  private readonly delayed = inject(DelayedCallsService);
  private readonly serverErrors = inject(ServerErrorService);

  private people = new GroupPeople();
  private readonly groups = new LiveRecords<Group, GroupWrapper>(
    "cachedGroupWrappers",
    "group",
    (wrapper) => deriveGroupWrapper(wrapper, this.people),
  );
  /** When the question was asked whose answer holds the present record. */
  private readonly askedAt = new Map<string, number>();
  /** Chats that the back end is still asked to hide. */
  private readonly leftOut = reactive(new Set<string>());
  /** Badges change all the time, and each change asks for the groups. */
  private readonly offered = computed(() => {
    const kinds = this.offeredKinds();
    return Object.values(this.groups.all).filter((wrapper) => this.isOffered(wrapper, kinds));
  });
  private readonly list = new SharedLoad(async () => {
    const [asked, time] = [this.groups.ask(), Date.now()];
    await this.tenant.untilKnown();
    // The person may have signed out meanwhile.
    const groups =
      this.isIncluded && this.user.signedIn()
        ? await this.serverErrors.logged(
            "GroupCacheService: Error loading groups",
            this.data.loadGroups(),
          )
        : [];
    return () => {
      this.merge(withIds(groups), asked, time);
      appEvents.emit("refresh-badges");
    };
  });
  private readonly names = new SharedLoad(async () => {
    const groups = Object.values(plain(this.groups.all)).map(({ group }) => group);
    const hasNew = await this.people.load(groups);
    return () => hasNew && this.deriveAgain();
  });

  constructor() {
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    update.onSignInAndSignOut(
      () => this.reload(),
      () => this.clear(),
    );
    // Of new names and members, only those hear who have the group open just then.
    update.onResumeOrOnline((kind) => {
      if (kind !== "Resume_Browser" && kind !== "Click") this.loadSoon();
    });
    watch(
      () => this.activeItems.groupId,
      () => this.openActiveGroup(),
      { immediate: true },
    );
    watch(
      () => this.isIncluded,
      // A load that is running has waited for the same record.
      () => this.user.signedIn() && void this.loadGroups().catch(() => undefined),
    );
    followGroupNews(this);
    const clear = () => this.refreshGroupWrappers();
    const clearForGroup = async (groupId: string) => {
      await this.refreshGroup(groupId);
      appEvents.emit("refresh-badges");
    };
    inject(CacheService).register({ name: "groups", turn: "groups", clear, clearForGroup });
  }

  get groupsLoadingState(): `groups_${LoadingState}` {
    return `groups_${this.list.state(this.getGroupWrappers().length === 0)}`;
  }

  /** Whether the company has groups or chats at all. */
  get isIncluded(): boolean {
    const { areGroups, areChats } = this.offeredKinds();
    return areGroups || areChats;
  }

  get isLoading(): boolean {
    return this.list.isRunning;
  }

  /** All of them, in no order; without those kinds that the company has switched off. */
  getGroupWrappers(): readonly GroupWrapper[] {
    return this.offered.value;
  }

  getGroupWrapper(groupId: string): GroupWrapper | undefined {
    const wrapper = this.groups.all[groupId];
    return wrapper && this.isOffered(wrapper) ? wrapper : undefined;
  }

  existsCachedGroup(groupId: string): boolean {
    return this.getGroupWrapper(groupId) !== undefined;
  }

  /** Waits until they are known, and rejects when their load fails. */
  async doGroupsExist(): Promise<boolean> {
    const isAnswered = !this.groupsLoadingState.startsWith("groups_loading");
    const groups = isAnswered ? this.getGroupWrappers() : await this.loadGroups();
    return groups.length > 0;
  }

  /** Answers nothing where the person has no such group. With `force` it is asked for anew. */
  async getOrLoadGroupWrapper(groupId: string, force = false): Promise<GroupWrapper | undefined> {
    if (!this.existsCachedGroup(groupId)) await this.loadGroups();
    else if (force) await this.refreshGroup(groupId);
    return this.getGroupWrapper(groupId);
  }

  async loadGroups(): Promise<readonly GroupWrapper[]> {
    await this.list.run();
    return this.getGroupWrappers();
  }

  /** Forgets everything, and loads it again. */
  refreshGroupWrappers(): Promise<readonly GroupWrapper[]> {
    this.clear();
    return this.loadGroups();
  }

  /** In the background: whoever looks at the groups sees whether it has failed. */
  reload(): void {
    this.list.runAgain().catch(() => undefined);
  }

  /** The group whose page is open. */
  get activeGroupWrapper(): GroupWrapper | undefined {
    const { groupId } = this.activeItems;
    return groupId ? this.getGroupWrapper(groupId) : undefined;
  }

  /** The one that was open last, also before the app was closed. */
  get lastOpenedGroupId(): string | undefined {
    return lastOpenedGroups.value?.at(-1);
  }

  /** The navigation does so, too, when it opens a group. Without an id, none is active. */
  setActiveGroup(groupId?: string): void {
    if (groupId) this.activeItems.open({ groupId });
    else this.activeItems.groupId = undefined;
  }

  /** For the group that has just become the active one, and again where it could not be loaded. */
  openActiveGroup(): void {
    const { groupId } = this.activeItems;
    if (groupId && this.user.signedIn()) void this.opened(groupId);
  }

  /** Takes over what the person has just created or changed. */
  take(group: Group): GroupWrapper {
    const wrapper = this.groups.take(group);
    this.noteArrival([group], Date.now());
    return wrapper;
  }

  /** Takes a chat out of all lists until what it answers is called. */
  leaveOut(groupId: string): () => void {
    if (groupId === this.activeItems.groupId) appEvents.emit("navigate-request:home");
    this.leftOut.add(groupId);
    return () => this.leftOut.delete(groupId);
  }

  /** For a group that is gone, or that the person has left. */
  remove(groupId: string): void {
    const wrapper = this.groups.all[groupId];
    if (!wrapper) return;
    this.groups.remove(groupId);
    this.forget(wrapper);
  }

  /** For a group that is not one of the person's own, such as one that an administrator looks after. */
  async wrap(group: Group): Promise<GroupWrapper> {
    await this.people.load([group]).catch(() => undefined);
    const wrapper = reactive({ group }) as GroupWrapper;
    deriveGroupWrapper(wrapper, this.people);
    return wrapper;
  }

  /** A chat that the person has hidden. */
  async loadHiddenRapidGroup(groupId: string): Promise<GroupWrapper> {
    const chat = this.serverErrors.logged(
      "GroupCacheService: Can not load hidden rapid group",
      this.data.loadHiddenRapidGroup(groupId),
    );
    return this.wrap(await chat);
  }

  /** Whether the present record was asked for after a moment, and so holds what had changed by then. */
  isKnownSince(groupId: string, time: number): boolean {
    return (this.askedAt.get(groupId) ?? 0) > time;
  }

  /** For what follows from more than the records: rights, names of people, colours. */
  async deriveAgain(groupIds = Object.keys(plain(this.groups.all))): Promise<void> {
    const { signInNumber } = this.user;
    for await (const id of inSlices(groupIds)) {
      if (signInNumber !== this.user.signInNumber) return;
      const wrapper = this.groups.all[id];
      if (!wrapper) continue;
      const isOpen = id === this.activeItems.groupId && this.isOffered(wrapper);
      deriveGroupWrapper(wrapper, this.people);
      // The other person of an open chat may just have been deleted.
      if (isOpen && !this.isOffered(wrapper)) this.openActiveGroup();
    }
  }

  private start(): void {
    if (!this.user.signedIn()) return;
    if (groupCacheVersion.value !== CACHE_VERSION) {
      groupCacheVersion.value = CACHE_VERSION;
      this.deriveAgain();
    }
    if (Object.keys(this.groups.all).length === 0) this.list.run().catch(() => undefined);
    else this.loadSoon();
  }

  private loadSoon(): void {
    const load = () => this.loadGroups();
    void this.delayed.callWithDelayAndLowPrio("groups_load_groups", REFRESH_DELAY, load);
  }

  private clear(): void {
    this.groups.clear();
    this.list.drop();
    this.names.drop();
    this.people = new GroupPeople();
    lastOpenedGroups.value = undefined;
  }

  private async refreshGroup(groupId: string): Promise<void> {
    const [asked, time] = [this.groups.ask(), Date.now()];
    const groups = await this.serverErrors.logged(
      "GroupCacheService: Error refreshing group",
      this.loadIfPresent(groupId),
    );
    // The answer to a change that the person has made meanwhile may not know what others have changed after it.
    const isBehind = this.groups.hasChangedSince(asked) && this.existsCachedGroup(groupId);
    if (isBehind) return this.refreshGroup(groupId);
    this.merge(groups, asked, time, [groupId]);
  }

  private async loadIfPresent(groupId: string): Promise<Group[]> {
    try {
      return [await this.data.load(groupId)];
    } catch (error) {
      if (!this.serverErrors.notFound(error)) throw error;
      // It may not be the only one that has gone.
      this.reload();
      return [];
    }
  }

  private merge(groups: readonly Group[], asked: number, time: number, about?: string[]): void {
    for (const wrapper of this.groups.merge(groups, asked, about)) {
      if (wrapper.group.id === this.activeItems.groupId) this.sayGone();
      this.forget(wrapper);
    }
    // The same record may come with a token that says something else.
    void this.deriveAgain(about);
    this.noteArrival(groups, time);
  }

  private noteArrival(groups: readonly Group[], time: number): void {
    for (const { id } of groups) this.askedAt.set(id, time);
    void this.loadNames();
  }

  private sayGone(): void {
    inject(NotificationFactory).info(t("group.notification.not_available"));
  }

  /** Whoever looks at a group that is gone goes home, before its data go. */
  private forget({ group, displayName }: GroupWrapper): void {
    if (group.id === this.activeItems.groupId) appEvents.emit("navigate-request:home");
    appEvents.emit("group:clearcache", { groupId: group.id });
    forgetKeptFilesOf(group.id);
    if (!group.rapid) appEvents.emit("group:gone", { groupId: group.id, name: displayName });
  }

  private async loadNames(isSecondTry = false): Promise<void> {
    try {
      await this.names.runAgain();
    } catch {
      this.deriveAgain();
      if (isSecondTry) return;
      this.delayed.callWithDelay(NAMES_RETRY_DELAY, () => void this.loadNames(true));
    }
  }

  private async opened(groupId: string): Promise<void> {
    const wrapper = await this.getOrLoadGroupWrapper(groupId)
      .then((found) => found ?? this.showAgain(groupId))
      .catch(() => null);
    // Without an answer nobody knows whether the group is there.
    if (wrapper === null || groupId !== this.activeItems.groupId) return;
    if (!wrapper) {
      appEvents.emit("navigate-request:home");
      return this.sayGone();
    }
    appEvents.emit("groups:change-group", { newActiveGroupWrapper: wrapper });
    this.noteOpened(groupId);
    if (this.list.isRunning) return;
    void this.delayed.callWithDelayAndLowPrioGroupSpecific(
      "groups_refresh_group",
      groupId,
      ACTIVE_REFRESH_DELAY,
      () => this.refreshGroup(groupId),
    );
  }

  /** Whoever opens a chat that he has hidden begins it anew. Answers nothing where there is none. */
  private async showAgain(groupId: string): Promise<GroupWrapper | undefined> {
    // One that is in the list is missing for another reason.
    if (this.groups.all[groupId] || !this.offeredKinds().areChats) return undefined;
    try {
      const { rapid, ownerRestriction } = await this.data.loadHiddenRapidGroup(groupId);
      if (!rapid || groupId !== this.activeItems.groupId) return undefined;
      return this.take(await this.data.create({ name: "", rapid, ownerRestriction }));
    } catch {
      return undefined;
    }
  }

  private noteOpened(groupId: string): void {
    const others = (lastOpenedGroups.value ?? []).filter((id) => id !== groupId);
    const opened = [...others, groupId];
    lastOpenedGroups.value = opened.slice(-MOST_LAST_OPENED);
    for (const id of opened.slice(0, -MOST_LAST_OPENED)) {
      appEvents.emit("group:clearcache", { groupId: id });
    }
  }

  private isOffered(
    { group, isOtherPersonDeleted }: GroupWrapper,
    { areGroups, areChats } = this.offeredKinds(),
  ): boolean {
    if (isOtherPersonDeleted || this.leftOut.has(group.id)) return false;
    return group.rapid ? areChats : areGroups;
  }

  private offeredKinds() {
    const { groupEnabled, rapidGroupEnabled } = this.tenant.getTenantProperties();
    return { areGroups: Boolean(groupEnabled), areChats: Boolean(rapidGroupEnabled) };
  }
}

function withIds(groups: Group[]): Group[] {
  return groups.filter(({ id }) => {
    if (!id) vlRemoteLogger.error("GroupCacheService: Group without id loaded from server");
    return id;
  });
}

badgeOwners.group = {
  find: (id) => inject(GroupCacheService).getGroupWrapper(id),
  all: () =>
    inject(GroupCacheService)
      .getGroupWrappers()
      .map((wrapper) => [wrapper.group.id, wrapper]),
};
