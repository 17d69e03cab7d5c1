/*
 * A change of members, made from one known state, is laid over what others have stored meanwhile.
 * `withRole` makes the change out of `before`, and `mergeMembers` gets it together with the
 * present members.
 */
import { expect, test } from "vitest";
import { mergeMembers, withRole } from "./edit-members";
import type { Members } from "./member-roles";

const members = (owners: string, authors: string, readers: string): Members => {
  const people = (names: string) => ({
    userIds: names.split(" ").filter(Boolean),
    userGroupIds: [],
  });
  return {
    ownerRestriction: people(owners),
    authorRestriction: people(authors),
    readerRestriction: people(readers),
  };
};

const before = members("ada", "", "tom mai");
/**
 * Whoever gets a role here leaves the others: with ada and tom as owners, mai is the one reader
 * left.
 */
const making = (userIds: string[], role: keyof Members) =>
  withRole(before, role, { userIds, userGroupIds: [] });

test.each([
  {
    what: "what two have added is there",
    after: making(["tom", "mai", "uwe"], "readerRestriction"),
    present: members("ada", "", "tom mai zoe"),
    merged: members("ada", "", "tom mai zoe uwe"),
  },
  {
    what: "whoever was removed stays away",
    after: making(["mai"], "readerRestriction"),
    present: members("ada", "", "zoe tom mai"),
    merged: members("ada", "", "zoe mai"),
  },
  {
    what: "of two new roles the later counts",
    after: making(["ada", "tom"], "ownerRestriction"),
    present: members("ada", "tom", "mai"),
    merged: members("ada tom", "", "mai"),
  },
  {
    what: "the same a second time changes nothing",
    after: making(["tom", "mai", "uwe"], "readerRestriction"),
    present: members("ada", "", "uwe tom mai"),
    merged: members("ada", "", "uwe tom mai"),
  },
])("$what", ({ after, present, merged }) => {
  // The order counts, too: those who are present keep theirs, and uwe, who was added, comes after
  // zoe.
  expect(mergeMembers(before, after, present)).toEqual(merged);
});
