/*
 * Drives the dialog's controller without a view, on fakes that are registered anew before each
 * test. `open` starts it with tom and one user group already in the list, and begins loading. A
 * test then decides when the user groups arrive, by filling the shared array and calling
 * `answerUserGroups`. What the dialog gives back is read from the calls of `closeModal`.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { reactive } from "vue";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import {
  type NamedUserGroup,
  UserGroupCacheService,
} from "@/common/users/user-group-cache.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { AddUsersAndUserGroupsController } from "./add-users-and-user-groups.controller";

const named = (id: string, userGroupDisplayName: string) =>
  ({ id, userGroupDisplayName }) as NamedUserGroup;
const NOBODY = { userIds: [], fullCount: 0, moreHitsAvailable: false };
const closeModal = vi.fn();
const error = vi.fn();
/**
 * The fake cache hands out this very array, so the controller's getters see what a test pushes
 * later at their next read.
 */
let userGroups: NamedUserGroup[];
/**
 * Set only when the controller asks for the user groups, so it can be called only after `open`.
 * The empty list it resolves with still counts as an answer; which groups are known depends on
 * `userGroups` alone.
 */
let answerUserGroups: () => void;

beforeEach(() => {
  vi.resetAllMocks();
  userGroups = reactive([]);
  provide(UserService, { getUserId: () => "me" });
  provide(AppSystemService, {
    isProtectedButAllowedForCurrentUser: () => true,
    getUserProfileCustomFields: () => [],
  });
  provide(GroupCacheService, {});
  provide(UserCacheService, {
    isUserInCache: () => true,
    getCachedUser: (id) => ({ smallProfile: { userDisplayName: id } }) as never,
    getUser: async (id) => ({ user: { id }, smallProfile: { userDisplayName: id } }) as never,
  });
  provide(UserSearchService, {
    basicSearchInOwnGroups: () => [],
    mergeSearchResult: () => [],
    getAllUsers: async () => NOBODY,
  });
  provide(UserGroupCacheService, {
    userGroups,
    loadUserGroups: () => new Promise((resolve) => (answerUserGroups = () => resolve([]))),
  });
  provide(NotificationFactory, { error });
});

function open(userGroupId: string) {
  const vm = new AddUsersAndUserGroupsController(
    {
      selectUserGroupsEnabled: true,
      alreadyIncludedUserIds: ["tom"],
      alreadyIncludedUserGroupIds: [userGroupId],
      showAlreadyIncludedUserIdsAndUserGroupIdsInInvitedList: true,
    },
    closeModal,
  );
  vm.beforeEnter();
  return vm;
}

test("a new list is given back only when all who were in it are known, so that nobody gets lost", async () => {
  const vm = open("ug1");
  // One user group is chosen and none is known yet: 0 found for 1 id blocks the dialog. Once ug1
  // is in the array, 1 stands against 1 and the block ends.
  expect(vm.isBlocked).toBe(true);
  userGroups.push(named("ug1", "Production"), named("ug2", "First aiders"));
  answerUserGroups();
  expect(vm.isBlocked).toBe(false);
  vm.selection.toggleUser("uwe");
  await vm.done();
  expect(closeModal.mock.lastCall).toEqual([{ userIds: ["tom", "uwe"], userGroupIds: ["ug1"] }]);
});

test("who was chosen stays chosen until it is done, and nothing is done twice", async () => {
  const use = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  const vm = new AddUsersAndUserGroupsController({ use }, closeModal);
  vm.selection.toggleUser("uwe");
  // The first call marks the choice as in use before it waits, so the second returns at once.
  // `use` answers false here, which leaves the dialog open and uwe chosen for the next attempt.
  await Promise.all([vm.done(), vm.done()]);
  expect(use).toHaveBeenCalledOnce();
  expect(closeModal).not.toHaveBeenCalled();
  await vm.done();
  expect(closeModal.mock.calls).toEqual([[{ userIds: ["uwe"], userGroupIds: [] }]]);
});

test("who may not see a chosen user group cannot change the list", async () => {
  open("ug6");
  answerUserGroups();
  // The controller looks for the missing group only after its awaited answer, hence the polling.
  // `[[]]` is one call without arguments: closed, with no list given back.
  await expect.poll(() => closeModal.mock.calls).toEqual([[]]);
  expect(error).toHaveBeenCalledOnce();
});

test("who is beyond the list of a large company is found by name, as soon as it is typed", async () => {
  const serverBasicSearch = vi.fn(async () => ({ ...NOBODY, userIds: ["uwe"] }));
  const serverAdvancedSearch = vi.fn(async () => NOBODY);
  provide(UserSearchService, {
    basicSearchInOwnGroups: () => [],
    advancedSearchInOwnGroups: () => [],
    findAmong: (ids) => [...ids],
    mergeSearchResult: (one, other) => [...one, ...other],
    getAllUsers: async () => ({ ...NOBODY, moreHitsAvailable: true }),
    serverBasicSearch,
    serverAdvancedSearch,
  });
  const { people } = open("ug1");
  // A typed text goes to the server only when the loaded list has said that more hits exist, so
  // the first loading must be over.
  await expect.poll(() => people.isSearching).toBe(false);
  await people.searchByName("Uwe Zorn", 0);
  expect(people.result.userIds).toEqual(["uwe"]);

  people.toggleMode();
  people.advanced.surname.type("Zorn");
  await people.advancedSearch();
  expect(serverAdvancedSearch).toHaveBeenCalledWith(expect.objectContaining({ lastname: "Zorn" }));
});

test("the typed text is looked for anywhere in the names of user groups", () => {
  const vm = open("ug1");
  userGroups.push(named("ug1", "Sales Team A"), named("ug2", "A-Team"), named("ug3", "Team Alpha"));
  vm.people.searchInput = "team a";
  // "team a" lies within "sales team a" and "team alpha", but not within "a-team".
  expect(vm.userGroups.map(({ id }) => id)).toEqual(["ug1", "ug3"]);
});
