/*
 * Follows an edit from one `EditedGroup` to the next: its changes are taken, given back over a
 * newer group, laid over a still newer record, and dropped at last.
 */
import { expect, test } from "vitest";
import { EditedGroup } from "./edited-group";

const restriction = (...userIds: string[]) => ({ userIds, userGroupIds: [] });
const members = (owners: string[], readers: string[]) => ({
  ownerRestriction: restriction(...owners),
  readerRestriction: restriction(...readers),
  authorRestriction: restriction(),
});
const group = { name: "Drivers", description: "All tours", options: { color: "2" } };

test("what somebody has changed comes back over what others have made of the group since", () => {
  const edited = new EditedGroup(group, members(["ada"], ["tom"]));
  edited.draft.name = "Drivers of the north";
  edited.draft.members = members(["ada"], ["tom", "kim"]);
  // `structuredClone` throws on functions and proxies, so the changes have to be plain data.
  const changes = structuredClone(edited.takeChanges());

  const present = { ...group, description: "Short tours" };
  const again = new EditedGroup(present, members(["ada", "eva"], ["tom"]));
  again.giveBack(changes);
  expect(again.draft).toEqual({
    ...present,
    name: "Drivers of the north",
    members: members(["ada", "eva"], ["tom", "kim"]),
  });
  // Ada has gone from owner to reader meanwhile. That stays, as the edit has only added kim and
  // changed the name.
  const stored = { ...present, ...members(["eva"], ["ada", "tom"]) };
  expect(again.layOver(stored)).toEqual({
    ...stored,
    name: "Drivers of the north",
    ...members(["eva"], ["ada", "tom", "kim"]),
  });
  again.reset();
  expect(again.hasChanges).toBe(false);
});
