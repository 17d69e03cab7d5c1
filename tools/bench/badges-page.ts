/*
 * Measures how long the page is blocked while the badge services of the app take in one large
 * answer. It runs inside the browser, without the screens, and fills the caches with made-up
 * groups and channels first. The data service is then replaced by one that answers from memory, so
 * no network time is measured. A stream of messages runs beside the work, and its longest gap is
 * the result.
 */
import type { BadgesFromServer, BadgesResponse } from "../../app/common/badges/badge";
import { TenantConfigurationService } from "../../app/base/tenant/tenant-configuration.service";
import { BadgeCacheService } from "../../app/common/badges/badge-cache.service";
import { BadgeDataService } from "../../app/common/badges/badge-data.service";
import { BadgeTotalsService } from "../../app/common/badges/badge-totals.service";
import type { Channel } from "../../app/common/channels/channel";
import { ChannelCacheService } from "../../app/common/channels/channel-cache.service";
import type { Group } from "../../app/common/groups/group";
import { GroupCacheService } from "../../app/common/groups/group-cache.service";
import { inject, provide } from "../../app/registry";

const NOBODY = { userIds: [], userGroupIds: [] };
const TIME = "2026-12-01T08:00:00.000Z";

/**
 * ids("g", 3) gives g0, g1 and g2.
 */
const ids = (kind: string, count: number) => Array.from({ length: count }, (_, i) => `${kind}${i}`);

/**
 * Each owner gets three items under each key. The copies keep the owners from sharing one record.
 */
function badges(keys: string[], ofOwners: string[]): Record<string, BadgesFromServer> {
  const values = ids("item", 3).map((id) => ({ id, createdAt: TIME, originatorUserId: "u1" }));
  const entries = keys.map((key) => [key, { lastModified: TIME, values }]);
  const record = { lastModifiedDisplay: TIME, groupSeen: true, ...Object.fromEntries(entries) };
  return Object.fromEntries(ofOwners.map((id) => [id, structuredClone(record)]));
}

/** Answers for how long nothing else can be done while many groups, channels and task lists get badges. */
export async function takeOver(): Promise<number> {
  // With the 60 task lists below these make 400 places.
  const [groupIds, channelIds] = [ids("g", 300), ids("c", 40)];
  const restrictions = {
    readerRestriction: NOBODY,
    authorRestriction: NOBODY,
    ownerRestriction: NOBODY,
  };
  inject(TenantConfigurationService).getTenantProperties().groupEnabled = true;
  const groups = inject(GroupCacheService);
  for (const id of groupIds) groups.take({ id, name: id, ...restrictions } as unknown as Group);
  const channels = inject(ChannelCacheService);
  for (const id of channelIds) {
    channels.take({ id, names: { en: id }, ...restrictions } as unknown as Channel);
  }
  // Kept as text, so that parsing it falls into the measured time, as it would with a real answer.
  const answer = JSON.stringify({
    badges: badges(["messageNew", "galleryDocumentNew", "eventNew"], groupIds),
    channelBadges: badges(["articleNew", "articleCommentNew"], channelIds),
    taskContainerBadges: badges(["taskAssigned", "taskCommentAdded"], ids("t", 60)),
  } satisfies BadgesResponse);
  provide(BadgeDataService, { resetAllBadges: async () => JSON.parse(answer) });
  // Asked for before the badges come, and read afterwards to see that they were counted.
  const counted = inject(BadgeTotalsService);
  const longestTask = watchTasks();
  await inject(BadgeCacheService).resetAllBadges();
  const longest = await longestTask();
  // The groups alone bring 300 × 3 × 3 = 2700 items. A lower total means that the work was not
  // done and the time says nothing.
  if (counted.totals.all < 2700) throw new Error("The badges are not counted");
  return longest;
}

/** The answered function ends it, and answers the longest time between two beats. */
function watchTasks(): () => Promise<number> {
  // Each message is a task of its own and sends the next one. While other work holds the thread
  // the next beat is late: beats at 0, 4 and 50 ms give 46.
  const { port1, port2 } = new MessageChannel();
  let [longest, last] = [0, performance.now()];
  let end: (() => void) | undefined;
  port1.onmessage = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    // The gap has been noted before this, so the work just before the end still counts. No further
    // message is sent, and the beats stop.
    if (end) end();
    else port2.postMessage(undefined);
  };
  port2.postMessage(undefined);
  return async () => {
    await new Promise<void>((resolve) => (end = resolve));
    return longest;
  };
}
