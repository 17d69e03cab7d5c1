/*
 * Fills the caches with groups, channels and task lists, puts a prepared answer in place of the
 * badge request, and takes the longest task while the badges are taken over. The owners must be in
 * the caches before the badges arrive, and both sides use the same ids. At the end the total is
 * compared with the expected one, so that a run which counted nothing cannot pass as a fast one.
 */
import { cachedMap } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { BadgesFromServer, BadgesResponse } from "@/common/badges/badge";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeDataService } from "@/common/badges/badge-data.service";
import { BadgeTotalsService } from "@/common/badges/badge-totals.service";
import type { Channel } from "@/common/channels/channel";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { Group } from "@/common/groups/group";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { TaskContainer } from "@/common/tasks/task";
import {
  TaskContainersService,
  type TaskContainerWrapper,
} from "@/common/tasks/task-containers.service";
import { inject, provide } from "@/registry";
import { longestTaskWhile } from "../longest-task-while";

const NOBODY = { userIds: [], userGroupIds: [] };
const TIME = "2026-12-01T08:00:00.000Z";

/**
 * `ids("g", 3)` gives g0, g1 and g2.
 */
const ids = (kind: string, count: number) => Array.from({ length: count }, (_, i) => `${kind}${i}`);

/**
 * Each owner gets three items under each key. The record is cloned, so no two owners share an
 * object.
 */
function badges(keys: string[], ofOwners: string[]): Record<string, BadgesFromServer> {
  const values = ids("item", 3).map((id) => ({ id, createdAt: TIME, originatorUserId: "u1" }));
  const entries = keys.map((key) => [key, { lastModified: TIME, values }]);
  const record = { lastModifiedDisplay: TIME, groupSeen: true, ...Object.fromEntries(entries) };
  return Object.fromEntries(ofOwners.map((id) => [id, structuredClone(record)]));
}

/** Answers the longest task while many groups, channels and task lists get badges. */
export async function takeOver(): Promise<number> {
  const [groupIds, channelIds, listIds] = [ids("g", 300), ids("c", 40), ids("t", 60)];
  const restrictions = {
    readerRestriction: NOBODY,
    authorRestriction: NOBODY,
    ownerRestriction: NOBODY,
  };
  const company = inject(TenantConfigurationService).getTenantProperties();
  // Written into the object that the service hands out, before any badge is taken over.
  Object.assign(company, { groupEnabled: true, taskEnabled: true });
  const groups = inject(GroupCacheService);
  for (const id of groupIds) groups.take({ id, name: id, ...restrictions } as unknown as Group);
  const channels = inject(ChannelCacheService);
  for (const id of channelIds) {
    channels.take({ id, names: { en: id }, ...restrictions } as unknown as Channel);
  }
  inject(TaskContainersService);
  const lists = cachedMap<TaskContainerWrapper>("taskContainers").items;
  for (const id of listIds) lists[id] = { taskContainer: { id } as TaskContainer };
  // Kept as text, so that parsing it falls into the measured work and each call gets fresh
  // objects.
  const answer = JSON.stringify({
    badges: badges(["messageNew", "galleryDocumentNew", "eventNew"], groupIds),
    channelBadges: badges(["articleNew", "articleCommentNew"], channelIds),
    taskContainerBadges: badges(["taskAssigned", "taskCommentAdded"], listIds),
  } satisfies BadgesResponse);
  // Has to come before `BadgeCacheService` is asked for its badges below, which then come from
  // here without a request.
  provide(BadgeDataService, { resetAllBadges: async () => JSON.parse(answer) });
  const counted = inject(BadgeTotalsService);
  // Up to here it was the bench that kept the page busy, and what it has filled in is written first.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  // The browser reports only tasks above 50 ms as long ones, so 0 means that none was longer than
  // that.
  const longest = await longestTaskWhile(() => inject(BadgeCacheService).resetAllBadges());
  // Owners times keys times 3 items: groups 300 × 3 × 3 = 2700, channels 40 × 2 × 3 = 240, task
  // lists 60 × 2 × 3 = 360, together 3300. Whoever changes a count or a key above has to change
  // this too.
  if (counted.totals.all !== 3300) throw new Error("The badges are not counted");
  return longest;
}
