/*
 * Checks that completeRestriction fills in missing lists on the given record itself.
 */
import { expect, test } from "vitest";
import { addOnce, completeRestriction } from "./restriction";

test("an editor gets the lists that are missing, and changes those that are there", () => {
  expect(completeRestriction(undefined)).toEqual({ userIds: [], userGroupIds: [] });
  const stored = { userIds: ["u1"] };
  const { userIds } = completeRestriction(stored);
  addOnce(userIds, "u1");
  addOnce(userIds, "u2");
  // Holds only while the returned list is the stored array and no copy.
  expect(stored).toEqual({ userIds: ["u1", "u2"], userGroupIds: [] });
});
