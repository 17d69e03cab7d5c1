import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { NewestChannelEntriesService } from "@/common/channels/newest-channel-entries.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { findByName, namesOf, newestFirst } from "@/common/groups/order-groups";
import { NewestEntriesService } from "@/common/messages/newest-entries.service";
import { Config } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import { dashboardChoices } from "../dashboard-choices";

type RecentEntry =
  | { id: string; group: GroupWrapper; channel?: undefined }
  | { id: string; group?: undefined; channel: ChannelWrapper };

/** An order that changes under the finger would make it miss: it does so once in five seconds at most. */
const PERIOD = 5000;
const DELAY = 500;
const MORE = 30;
/** What could not be loaded may come by itself. */
const RETRY_PERIOD = 30_000;

/** Chats, groups and channels, those first in which something has happened last. */
export class RecentList extends Live {
  private readonly groups = inject(GroupCacheService);
  private readonly channels = inject(ChannelCacheService);
  private entries = this.inOrder();
  private limit = Math.floor(Math.max(10, Config.ScreenDimensions.height / 70));
  private timer?: ReturnType<typeof setTimeout>;
  private nextPeriod = 0;
  searchInput = "";

  /** Follows what is new until the answered function is called. */
  follow(): () => void {
    this.entries = this.inOrder();
    this.searchInput = "";
    const refreshChannels = () => void inject(NewestChannelEntriesService).refreshIfOutdated();
    refreshChannels();
    const tryAgain = () => {
      refreshChannels();
      if (this.haveGroupsFailed) this.groups.reload();
    };
    const endings = [
      inject(NewestEntriesService).follow(),
      inject(VlUpdateService).onInterval(tryAgain, RETRY_PERIOD),
      appEvents.on("badges:channels", refreshChannels),
      // Whoever comes back begins anew. A connection that comes and goes takes nobody's words away.
      inject(VlUpdateService).onResumeOrOnline((kind) => {
        if (kind === "Resume" || kind === "Active") this.searchInput = "";
      }),
      watch(
        () =>
          this.inOrder()
            .map(({ id }) => id)
            .join(),
        () => this.orderSoon(),
      ),
      () => {
        clearTimeout(this.timer);
        this.timer = undefined;
      },
    ];
    return () => endings.forEach((end) => end());
  }

  /** There are none to show. The channels may be there all the same. */
  get haveGroupsFailed(): boolean {
    return this.groups.groupsLoadingState === "groups_loading_error";
  }

  /** Whoever has no groups yet may not have heard of them yet. */
  get state(): "there" | "loading" | "failed" | "empty" {
    if (this.entries.length > 0) return "there";
    if (this.haveGroupsFailed) return "failed";
    return this.groups.groupsLoadingState === "groups_loading" ? "loading" : "empty";
  }

  get found(): readonly RecentEntry[] {
    return findByName(this.entries, this.searchInput, ({ group, channel }) =>
      group ? namesOf(group) : [channel.name],
    );
  }

  get shown(): RecentEntry[] {
    return this.found.slice(0, this.limit);
  }

  get hasMore(): boolean {
    return this.found.length > this.limit;
  }

  showMore(): void {
    this.limit += MORE;
  }

  private orderSoon(): void {
    const ordered = this.inOrder();
    // What was still loading, or is gone, is not waited for.
    if (ordered.length !== this.entries.length) {
      this.entries = ordered;
      return;
    }
    if (this.timer) return;
    const start = Math.max(Date.now(), this.nextPeriod);
    this.nextPeriod = start + PERIOD;
    this.timer = setTimeout(
      () => {
        this.timer = undefined;
        this.entries = this.inOrder();
      },
      start - Date.now() + DELAY,
    );
  }

  private inOrder(): RecentEntry[] {
    const channels = dashboardChoices().showsChannels ? this.channels.getChannelWrappers() : [];
    const entries: RecentEntry[] = [
      ...this.groups.getGroupWrappers().map((group) => ({ id: `group ${group.group.id}`, group })),
      ...channels.map((channel) => ({ id: `channel ${channel.channel.id}`, channel })),
    ];
    return newestFirst(entries, ({ group, channel }) => (group ?? channel).newestBadgeDate);
  }
}
