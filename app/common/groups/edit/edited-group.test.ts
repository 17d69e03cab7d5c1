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
  edited.name.type("Drivers of the north");
  edited.members = members(["ada"], ["tom", "kim"]);
  const changes = structuredClone(edited.takeChanges());

  const present = { ...group, description: "Short tours" };
  const again = new EditedGroup(present, members(["ada", "eva"], ["tom"]));
  again.giveBack(changes);
  expect(again.looks).toEqual({ ...present, name: "Drivers of the north" });
  expect(again.members).toEqual(members(["ada", "eva"], ["tom", "kim"]));
  expect(again.hasChanges).toBe(true);
  again.reset();
  expect([again.looks, again.hasChanges]).toEqual([present, false]);
});
