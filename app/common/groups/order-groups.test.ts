/*
 * Checks the orders and the search with three chats that differ in date, size and spelling, so
 * that each rule shows in the result.
 */
import { expect, test } from "vitest";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { listByName, listByNewest, search } from "./order-groups";

const wrapper = (displayName: string, fields: Partial<GroupWrapper> = {}) =>
  ({ displayName, ...fields }) as GroupWrapper;
const names = (groups: readonly GroupWrapper[]) => groups.map(({ displayName }) => displayName);

const groups = [
  wrapper("Zoe", { rapidGroupMemberCount: 2, newestBadgeDate: "2026-12-01T08:00:00.000Z" }),
  wrapper("Ann & Bo", { rapidGroupMemberCount: 3, userDisplayNameListForSearch: "Ann Lee, Bo Ek" }),
  wrapper("Émile", { rapidGroupMemberCount: 2, newestBadgeDate: "2026-12-02T08:00:00.000Z" }),
];

test("the newest comes first, and what has no date last", () => {
  expect(names(listByNewest(groups))).toEqual(["Émile", "Zoe", "Ann & Bo"]);
});

test("by name, chats of two come before larger ones, and accents don't count", () => {
  // By name alone "Ann & Bo" would be first, but its three members put it behind the chats of two.
  // Among those, "Émile" sorts like "Emile", before "Zoe".
  expect(names(listByName(groups))).toEqual(["Émile", "Zoe", "Ann & Bo"]);
});

// The space before "zo" is cut off, "lee" stands only in the names of the members, and "emi" has
// no accent.
test.each([
  { input: " zo", found: ["Zoe"] },
  { input: "lee", found: ["Ann & Bo"] },
  { input: "emi", found: ["Émile"] },
  { input: "nobody", found: [] },
])("finds $found by '$input'", ({ input, found }) => {
  expect(names(search(groups, input))).toEqual(found);
});
