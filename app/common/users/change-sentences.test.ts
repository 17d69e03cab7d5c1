/*
 * Checks the sentences about added and removed members, and that the list of groups stays current
 * without needless requests. The back end is a stub whose groups a test can swap, while the cache
 * and the sentences run for real. Links are rewritten to a short readable form before they are
 * compared.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";
import type { UserGroup } from "./user-group";
import { userGroups } from "./user-group-cache.service";

/**
 * Each text is entered in the table with itself as the key, so the expected sentences can be read
 * off here.
 */
const texts = {
  usersAdded: "+ {{userNames}}",
  usersRemoved: "- {{userNames}}",
  userGroupsAdded: "+ {{userGroupNames}}",
  userGroupsRemoved: "- {{userGroupNames}}",
};

let backEnd: UserGroup[];
const loadUserGroups = vi.fn(async () => [...backEnd]);

beforeEach(() => {
  vi.useFakeTimers();
  setTable("en", {
    ...Object.fromEntries(Object.values(texts).map((text) => [text, text])),
    "common.label.deleted": "Deleted",
  });
  void useTables(["en"]);
  backEnd = [{ id: "g1", title: { en: "Drivers" } }];
  loadUserGroups.mockClear();
  provide(UserService, { getUserId: () => "me", signedIn: () => true });
  provide(UserDataService, {
    loadUserGroups,
    createUserGroup: async (group) => ({ ...group, id: "g2" }),
    deleteUserGroup: async () => ({}),
  });
});

/** The sentences with each link as "name (action id)". */
async function say(changes: Parameters<UserCacheService["generateUserInfo"]>[0]) {
  const sentences = await inject(UserCacheService).generateUserInfo(changes, texts as never);
  // Catches action, id and name. The name is matched lazily, so two links in one sentence stay two
  // matches.
  const link = /<a href="#" data-action="(\w+)" data-ids="(\w+)"><strong>(.*?)<\/strong><\/a>/g;
  return sentences.map(({ html }) => html.replace(link, "$3 ($1 $2)"));
}

test("sentences name who was added and removed, with links that nobody's name can break", async () => {
  const users = inject(UserCacheService);
  users.take({ id: "u1", state: "CONFIRMED", firstname: "Anna", lastname: "Müller" } as User);
  // Markup in a name has to come out escaped, as text.
  users.take({ id: "u2", state: "CONFIRMED", lastname: "<b>Bo</b>" } as User);
  expect(
    await say({
      addedUserIds: ["u1", "u2"],
      removedUserIds: ["u1"],
      removedUserGroupIds: ["g1", "gone"],
    }),
  ).toEqual([
    "+ A Müller (openUserProfileModal u1), &lt;b&gt;Bo&lt;/b&gt; (openUserProfileModal u2)",
    "- A Müller (openUserProfileModal u1)",
    "- Drivers (showUsersOfUserGroup g1), Deleted (showUsersOfUserGroup gone)",
  ]);
});

test("the known groups follow every change, and the back end is asked only for an unknown one", async () => {
  const users = inject(UserCacheService);
  await users.loadUserGroups();
  await users.createUserGroup({ title: { en: "Cooks" } });
  // The stub has given the new group the id g2, and it is named without a further load.
  expect(await say({ addedUserGroupIds: ["g2"] })).toEqual(["+ Cooks (showUsersOfUserGroup g2)"]);
  await users.deleteUserGroup("g1");
  expect(userGroups.value?.map(({ id }) => id)).toEqual(["g2"]);
  expect(loadUserGroups).toHaveBeenCalledTimes(1);

  // g3 is not among the known groups, so this question has to load the list again.
  backEnd = [{ id: "g3", title: { en: "Painters" } }];
  expect(await say({ addedUserGroupIds: ["g3"] })).toEqual([
    "+ Painters (showUsersOfUserGroup g3)",
  ]);
});
