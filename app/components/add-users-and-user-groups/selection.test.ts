/*
 * Checks the rules by which a selection takes people in or turns them away, and the order in which
 * recent choices are remembered. The user is always "me", names equal ids, and each notice lands
 * in `told`, so its length counts how often the person was told something.
 */
import { beforeEach, expect, test } from "vitest";
import { UserService } from "@/base/session/user.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { recentlyAddedFor, rememberAdded } from "./recently-added";
import { Selection } from "./selection";

let told: string[];

beforeEach(() => {
  told = [];
  provide(UserService, { getUserId: () => "me" });
  provide(UserCacheService, {
    getCachedUser: (id) => ({ smallProfile: { userDisplayName: id } }) as never,
  });
  provide(NotificationFactory, { info: (text) => void told.push(String(text)) });
});

test("who cannot be chosen is not, and the person is told why", () => {
  const selection = new Selection({
    alreadyIncludedUserIds: ["tom"],
    alreadyInUserListKey: "addmembers.notification.user_already_in_list",
    maxNewMembersCount: 1,
    maxNewMembersCountReachedMessage: "Full",
  });
  // The user and tom are turned away with a notice each, uwe takes the only place, and mai gets
  // the third notice, "Full". Toggling uwe again frees the place for mai.
  for (const id of ["me", "tom", "uwe", "mai"]) selection.toggleUser(id);
  expect(selection.userIds).toEqual(["uwe"]);
  expect(told).toHaveLength(3);
  expect(told.at(-1)).toBe("Full");
  selection.toggleUser("uwe");
  selection.toggleUser("mai");
  expect(selection.userIds).toEqual(["mai"]);
});

test("of all who were found, those come in who can, as far as there is room", () => {
  const selection = new Selection({ alreadyIncludedUserIds: ["tom"], maxNewMembersCount: 2 });
  selection.addUsers(["me", "tom", "uwe", "mai", "zoe", "lars"]);
  // The user and tom take up no room, so uwe and mai fill both places; zoe and lars no longer fit.
  // One notice covers the whole batch.
  expect(selection.userIds).toEqual(["uwe", "mai"]);
  expect(told).toHaveLength(1);
});

test("a list that is made anew begins with those who are in it, and only new ones can get lost", () => {
  const selection = new Selection({
    alreadyIncludedUserIds: ["tom", "uwe"],
    showAlreadyIncludedUserIdsAndUserGroupIdsInInvitedList: true,
  });
  selection.toggleUser("tom");
  // Taking out somebody who was in the list from the start does not count as something new that
  // could get lost.
  expect([selection.userIds, selection.hasNew]).toEqual([["uwe"], false]);
  selection.toggleUserGroup("ug1", "Production");
  expect(selection.hasNew).toBe(true);
});

test("whoever was chosen last stands first the next time, and the oldest make room", () => {
  rememberAdded("tasks", { userIds: ["a", "b", "c"], userGroupIds: [] });
  rememberAdded("tasks", { userIds: ["a", "d"], userGroupIds: ["ug1"] });
  expect(recentlyAddedFor("tasks")).toEqual({
    userIds: ["d", "a", "c", "b"],
    userGroupIds: ["ug1"],
  });
  // The 18 new ids go before the four remembered ones, which makes 22. The cut at 20 keeps d and a
  // and lets c and b go.
  rememberAdded("tasks", {
    userIds: Array.from({ length: 18 }, (_, i) => `${i}`),
    userGroupIds: [],
  });
  expect(recentlyAddedFor("tasks").userIds.slice(-2)).toEqual(["d", "a"]);
  // Contexts do not mix: nothing was remembered for this one.
  expect(recentlyAddedFor("forms").userIds).toEqual([]);
});
