import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { NewestChannelEntriesService } from "@/common/channels/newest-channel-entries.service";
import { CalmOrder } from "@/common/groups/calm-order";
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

const MORE = 30;
/** What could not be loaded may come by itself. */
const RETRY_PERIOD = 30_000;

/** Chats, groups and channels, those first in which something has happened last. */
export class RecentList extends Live {
  private readonly groups = inject(GroupCacheService);
  private readonly channels = inject(ChannelCacheService);
  private readonly order = new CalmOrder(
    () => this.inOrder(),
    ({ id }) => id,
  );
  private limit = Math.floor(Math.max(10, Config.ScreenDimensions.height / 70));
  searchInput = "";

  /** Follows what is new until the answered function is called. */
  follow(): () => void {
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
      this.order.follow(),
    ];
    return () => endings.forEach((end) => end());
  }

  /** There are none to show. The channels may be there all the same. */
  get haveGroupsFailed(): boolean {
    return this.groups.groupsLoadingState === "groups_loading_error";
  }

  /** Whoever has no groups yet may not have heard of them yet. */
  get state(): "there" | "loading" | "failed" | "empty" {
    if (this.order.entries.length > 0) return "there";
    if (this.haveGroupsFailed) return "failed";
    return this.groups.groupsLoadingState === "groups_loading" ? "loading" : "empty";
  }

  get found(): readonly RecentEntry[] {
    return findByName(this.order.entries, this.searchInput, ({ group, channel }) =>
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

  private inOrder(): RecentEntry[] {
    const channels = dashboardChoices().showsChannels ? this.channels.getChannelWrappers() : [];
    const entries: RecentEntry[] = [
      ...this.groups.getGroupWrappers().map((group) => ({ id: `group ${group.group.id}`, group })),
      ...channels.map((channel) => ({ id: `channel ${channel.channel.id}`, channel })),
    ];
    return newestFirst(entries, ({ group, channel }) => (group ?? channel).newestBadgeDate);
  }
}
