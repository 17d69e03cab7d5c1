/*
 * Orders groups and searches them by name, leaving the given arrays as they are. Both orders end
 * in sortBy, which keeps things with equal keys in the order they came in.
 */
import { sortedByName } from "@/base/language/sort-names";
import { makeSearchable } from "@/base/utils/make-searchable";
import type { GroupWrapper } from "./group-wrapper";

/** Those in which nothing has happened yet come last. */
export function newestFirst<T>(
  things: readonly T[],
  dateOf: (thing: T) => string | undefined,
): T[] {
  // Dates are compared as text, which suits ISO strings of one format. The empty text is smaller
  // than any date, so it ends up last when sorting downwards.
  return sortBy(things, (thing) => dateOf(thing) ?? "", -1);
}

export const listByNewest = (groups: readonly GroupWrapper[]): GroupWrapper[] =>
  newestFirst(groups, ({ newestBadgeDate }) => newestBadgeDate);

/** Chats of two come before larger ones. */
export function listByName(groups: readonly GroupWrapper[]): GroupWrapper[] {
  // The names have to be sorted first: the sort by size then keeps their order within each size. A
  // group without a count has 0 and so stands before the chats.
  const byName = sortedByName(groups, ({ displayName }) => displayName);
  return sortBy(byName, ({ rapidGroupMemberCount = 0 }) => rapidGroupMemberCount, 1);
}

/** Chats are found also by the names of their members. */
export const namesOf = (group: GroupWrapper): (string | undefined)[] => [
  group.displayName,
  group.userDisplayNameListForSearch,
];

export const search = (groups: readonly GroupWrapper[], input: string): readonly GroupWrapper[] =>
  findByName(groups, input, namesOf);

export function findByName<T>(
  things: readonly T[],
  input: string,
  namesOfThing: (thing: T) => readonly (string | undefined)[],
): readonly T[] {
  const text = makeSearchable(input.trim());
  // Blank input finds everything and answers the given array itself, not a copy.
  if (!text) return things;
  return things.filter((thing) =>
    namesOfThing(thing).some((name) => makeSearchable(name).includes(text)),
  );
}

/** Works each key out once. */
function sortBy<T, Key extends string | number>(
  things: readonly T[],
  keyOf: (thing: T) => Key,
  direction: 1 | -1,
): T[] {
  // The first map makes a new array, so sorting in place does not touch the caller's.
  return things
    .map((thing) => ({ thing, key: keyOf(thing) }))
    .sort((a, b) => (a.key === b.key ? 0 : a.key < b.key ? -direction : direction))
    .map(({ thing }) => thing);
}
