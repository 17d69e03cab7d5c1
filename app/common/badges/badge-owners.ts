import { shallowReactive } from "vue";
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

const NOBODY = { find: () => undefined, all: () => [] };

/**
 * Where badges find their records. A feature whose records have badges gets its line here, and fills it
 * beside the cache of its records.
 */
export const badgeOwners: { [K in BadgeKind]: BadgeOwners<K> } = shallowReactive({
  group: NOBODY,
  channel: NOBODY,
  taskContainer: NOBODY,
  form: NOBODY,
});
