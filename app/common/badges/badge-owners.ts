import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { inject } from "@/registry";
import type { BadgesFromServer } from "./badge";
import type { BadgeCounts, BadgeKind } from "./badge-counts";

/** What the badges write on the record of a group, channel, task list or form. */
export interface BadgeOwner<K extends BadgeKind = BadgeKind> {
  badgesFromServer?: BadgesFromServer;
  /** The numbers to show. Missing until the back end has said anything. */
  badges?: BadgeCounts<K>;
  /** Since when there is something new. */
  newestBadgeDate?: string;
}

interface BadgeOwners<K extends BadgeKind> {
  find(id: string): BadgeOwner<K> | undefined;
  /** With the id of each. */
  all(): [id: string, owner: BadgeOwner<K>][];
}

const NOT_THERE_YET = { find: () => undefined, all: () => [] };

/** Where badges find their records. This is all that a feature has to say of its badges. */
export const badgeOwners: { [K in BadgeKind]: BadgeOwners<K> } = {
  group: {
    find: (id) => inject(GroupCacheService).getGroupWrapper(id),
    all: () =>
      inject(GroupCacheService)
        .getGroupWrappers()
        .map((wrapper) => [wrapper.group.id, wrapper]),
  },
  channel: {
    find: (id) => inject(ChannelCacheService).getChannelWrapper(id),
    all: () =>
      inject(ChannelCacheService)
        .getChannelWrappers()
        .map((wrapper) => [wrapper.channel.id, wrapper]),
  },
  taskContainer: {
    find: (id) => inject(TaskContainersService).find(id),
    all: () =>
      inject(TaskContainersService).all.map((wrapper) => [wrapper.taskContainer.id, wrapper]),
  },
  form: NOT_THERE_YET,
};
