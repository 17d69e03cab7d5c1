import { sortedByName } from "@/base/language/sort-names";
import { makeSearchable } from "@/base/utils/make-searchable";
import type { GroupWrapper } from "./group-wrapper";

/** Those in which nothing has happened yet come last. */
export function listByNewest(groups: readonly GroupWrapper[]): GroupWrapper[] {
  return sortBy(groups, ({ newestBadgeDate = "" }) => newestBadgeDate, -1);
}

/** Chats of two come before larger ones. */
export function listByName(groups: readonly GroupWrapper[]): GroupWrapper[] {
  const byName = sortedByName(groups, ({ displayName }) => displayName);
  return sortBy(byName, ({ rapidGroupMemberCount = 0 }) => rapidGroupMemberCount, 1);
}

/** Finds chats also by the names of their members. */
export function search(groups: readonly GroupWrapper[], input: string): readonly GroupWrapper[] {
  const text = makeSearchable(input.trim());
  if (!text) return groups;
  return groups.filter(({ displayName, userDisplayNameListForSearch }) =>
    [displayName, userDisplayNameListForSearch].some((name) => makeSearchable(name).includes(text)),
  );
}

/** Works each key out once. */
function sortBy<Key extends string | number>(
  groups: readonly GroupWrapper[],
  keyOf: (wrapper: GroupWrapper) => Key,
  direction: 1 | -1,
): GroupWrapper[] {
  return groups
    .map((wrapper) => ({ wrapper, key: keyOf(wrapper) }))
    .sort((a, b) => (a.key === b.key ? 0 : a.key < b.key ? -direction : direction))
    .map(({ wrapper }) => wrapper);
}
