import { appEvents } from "@/base/events/app-events";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { cachedEntry } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Group, NewGroup } from "./group";
import { GroupDataService } from "./group-data.service";
import { deriveGroupWrapper, type GroupWrapper } from "./group-wrapper";

export const groupCacheVersion = cachedEntry<string>("currentGroupCacheVersion");

/** Changes with what `deriveGroupWrapper` says: stored wrappers are derived again then. */
const CACHE_VERSION = "1.6";
/** What is stored serves the first screens. */
const REFRESH_DELAY = 8000;

/** The groups and chats of the signed-in person. */
export class GroupCacheService {
  private readonly data = inject(GroupDataService);
  private readonly user = inject(UserService);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly activeItems = inject(ActiveItems);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly groups = new LiveRecords<Group, GroupWrapper>(
    "cachedGroupWrappers",
    "group",
    deriveGroupWrapper,
  );
  private readonly list = new SharedLoad(async () => {
    const asked = this.groups.ask();
    const groups = await this.serverErrors.logged(
      "GroupCacheService: Error loading groups",
      this.data.loadGroups(),
    );
    return () => this.merge(groups, asked);
  });

  constructor() {
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    update.onSignInAndSignOut(
      () => this.reload(),
      () => this.clear(),
    );
    // The chats with that person change too.
    appEvents.on("user:deleted", () => this.reload());
    appEvents.on("user:blocked", () => this.reload());
    const clear = () => this.refreshGroupWrappers();
    inject(CacheService).register({ name: "groups", turn: "groups", clear });
  }

  get groupsLoadingState(): LoadingState {
    return this.list.state(this.getGroupWrappers().length === 0);
  }

  /** All of them, in no order; without those kinds that the company has switched off. */
  getGroupWrappers(): GroupWrapper[] {
    return Object.values(this.groups.all).filter((wrapper) => this.isOffered(wrapper));
  }

  getGroupWrapper(groupId: string): GroupWrapper | undefined {
    const wrapper = this.groups.all[groupId];
    return wrapper && this.isOffered(wrapper) ? wrapper : undefined;
  }

  existsCachedGroup(groupId: string): boolean {
    return this.getGroupWrapper(groupId) !== undefined;
  }

  /** Waits for a load that is running, and rejects when that fails. */
  async doGroupsExist(): Promise<boolean> {
    if (this.getGroupWrappers().length > 0) return true;
    return this.list.isRunning && (await this.loadGroups()).length > 0;
  }

  /** Answers nothing where the person has no such group. With `force` it is asked for anew. */
  async getOrLoadGroupWrapper(groupId: string, force = false): Promise<GroupWrapper | undefined> {
    if (!this.existsCachedGroup(groupId)) await this.loadGroups();
    else if (force) await this.refreshGroup(groupId);
    return this.getGroupWrapper(groupId);
  }

  async loadGroups(): Promise<GroupWrapper[]> {
    await this.list.run();
    return this.getGroupWrappers();
  }

  /** Forgets everything, and loads it again. */
  refreshGroupWrappers(): Promise<GroupWrapper[]> {
    this.clear();
    return this.loadGroups();
  }

  /** For a chat of people who have one already, that one is answered. */
  async create(group: NewGroup): Promise<GroupWrapper> {
    return this.groups.take(await this.data.create(group));
  }

  private start(): void {
    if (!this.user.signedIn()) return;
    if (groupCacheVersion.value !== CACHE_VERSION) {
      groupCacheVersion.value = CACHE_VERSION;
      this.deriveAgain();
    }
    if (Object.keys(this.groups.all).length === 0) return this.reload();
    const load = () => this.loadGroups();
    const delayed = inject(DelayedCallsService);
    void delayed.callWithDelayAndLowPrio("groups_load_groups", REFRESH_DELAY, load);
  }

  /** In the background: whoever looks at the groups sees whether it has failed. */
  private reload(): void {
    this.list.runAgain().catch(() => undefined);
  }

  private clear(): void {
    this.groups.clear();
    this.list.drop();
  }

  private async refreshGroup(groupId: string): Promise<void> {
    const asked = this.groups.ask();
    const groups = await this.serverErrors.logged(
      "GroupCacheService: Error refreshing group",
      this.loadIfPresent(groupId),
    );
    this.merge(groups, asked, [groupId]);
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

  /** Takes over an answer. Whoever looks at a group that is gone goes home, before its data go. */
  private merge(groups: readonly Group[], asked: number, about?: readonly string[]): void {
    for (const { group } of this.groups.merge(groups, asked, about)) {
      if (group.id === this.activeItems.groupId) appEvents.emit("navigate-request:home");
      appEvents.emit("group:clearcache", { groupId: group.id });
    }
    // The same record may come with a token that says something else.
    this.deriveAgain();
  }

  private deriveAgain(): void {
    Object.values(this.groups.all).forEach(deriveGroupWrapper);
  }

  private isOffered({ group }: GroupWrapper): boolean {
    const { groupEnabled, rapidGroupEnabled } = this.tenant.getTenantProperties();
    return Boolean(group.rapid ? rapidGroupEnabled : groupEnabled);
  }
}
