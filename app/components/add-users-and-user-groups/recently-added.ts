/*
 * Keeps a short list of people and user groups for each context in one stored entry, and replaces
 * only the context that is written.
 */
import { storedEntry } from "@/base/storage/stored-entry";

interface RecentlyAdded {
  userIds: string[];
  userGroupIds: string[];
}

/** Whom somebody has chosen lately, by what for. The last one stands first. */
const recentlyAdded = storedEntry<Record<string, RecentlyAdded>>("recentlyAddedUsersAndUserGroups");

const MOST_USERS = 20;
const MOST_USER_GROUPS = 10;

export function recentlyAddedFor(context = ""): RecentlyAdded {
  return recentlyAdded.value?.[context] ?? { userIds: [], userGroupIds: [] };
}

export function rememberAdded(context: string, { userIds, userGroupIds }: RecentlyAdded): void {
  const before = recentlyAddedFor(context);
  recentlyAdded.value = {
    ...recentlyAdded.value,
    [context]: {
      userIds: lastFirst(before.userIds, userIds).slice(0, MOST_USERS),
      userGroupIds: lastFirst(before.userGroupIds, userGroupIds).slice(0, MOST_USER_GROUPS),
    },
  };
}

/**
 * A set keeps the first place of a duplicate: [c, b, a] before and [a, d] added give d, a, c, b.
 */
const lastFirst = (before: string[], added: string[]) => [
  ...new Set([...added.toReversed(), ...before]),
];
