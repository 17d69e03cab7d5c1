/*
 * Tests the search service and the loading of visible users together with the real user cache; the
 * data service, the session and the tenant settings are stubbed. Most tests first put people into
 * the cache through `meet`, since lists carry ids and a search drops ids that the cache doesn't
 * know. The later ones let mocked back end answers fill the cache and then look at what has been
 * kept.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject, provide } from "@/registry";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";
import { type UserSearchResult, UserSearchService } from "./user-search.service";
import { USER_STATE_FILTERS } from "./user-state-filter";
import { loadUserVisibility } from "./user-visibility";

function person(id: string, name: string, changes: Partial<User> = {}): User {
  // The slash parts first name from last name, so that a first name may itself contain a blank, as
  // in "Anna Maria/Meyer-Lüders".
  const [firstname, lastname] = name.split("/");
  return { id, firstname, lastname, state: "CONFIRMED", enabled: true, ...changes } as User;
}

const everybody = [
  person("anna", "Anna/Müller", { admin: true, language: "de" }),
  person("hans", "Hans/Müller", { enabled: false, custom1: "12,3" }),
  person("maria", "Anna Maria/Meyer-Lüders", { state: "INVITED", invitationSent: true }),
  person("ewa", "Ewa/Żak", { superior: true, custom1: "1" }),
];

const data = {
  searchForUsers: vi.fn(),
  searchAdvancedForUsers: vi.fn(),
  loadUserVisibility: vi.fn(),
};

beforeEach(() => {
  vi.useFakeTimers();
  provide(UserDataService, data);
  provide(UserService, { signedIn: () => true, getUserId: () => "me", signInNumber: 1 });
  // Makes `custom1` a field of chosen values, which is compared id by id and not as text.
  const field = { customFieldId: "1", type: "multi-select" };
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ tenantConfigProfileFieldResponseList: [field] }) as never,
  });
});

async function meet(people: User[]): Promise<UserSearchService> {
  const cache = inject(UserCacheService);
  await cache.takeAll(people);
  for (const { id } of people) await cache.getUser(id);
  return inject(UserSearchService);
}

// Each typed word must begin some word of the name, in whatever order: "mü an" fits Anna Müller
// but not Hans Müller, and "ller" begins nothing. Case, accents and odd blanks don't count.
test.each([
  { text: "mü an", found: ["anna"] },
  { text: "  MULL", found: ["anna", "hans"] },
  { text: "ller", found: [] },
  { text: "anna maria", found: ["maria"] },
  { text: "Anna\tMüller\u00a0", found: ["anna"] },
  { text: "lüd", found: ["maria"] },
  { text: "meyer-l", found: ["maria"] },
  { text: "zak", found: ["ewa"] },
  { text: "", found: ["anna", "hans", "maria", "ewa"] },
])("'$text' means $found", async ({ text, found }) => {
  const search = await meet(everybody);
  expect(search.basicSearchInOwnGroups(text)).toEqual(found);
  // A merged list is indexed by first letters, while the list above is filtered in full. Both ways
  // must find the same people; merging orders them by name, hence the sorting before they are
  // compared.
  const merged = search.mergeSearchResult(search.basicSearchInOwnGroups(""), []);
  expect(search.findAmong(merged, text).sort()).toEqual(found.sort());
});

// All criteria must be met, and an empty one is passed over: "ull" fits both Müllers, "de" leaves
// Anna, and the empty first name changes nothing. For `custom1`, "12,3" is split into 12 and 3, so
// a search for 1 doesn't hit Hans, as a comparison of text would.
test.each([
  { criteria: { role: "ADMIN" }, found: ["anna"] },
  { criteria: { role: "SUPERIOR" }, found: ["ewa"] },
  { criteria: { enabled: false }, found: ["hans"] },
  { criteria: USER_STATE_FILTERS.user_state_invited.criteria, found: ["maria"] },
  { criteria: USER_STATE_FILTERS.user_state_confirmed.criteria, found: ["anna", "ewa"] },
  { criteria: { lastname: "ull", language: "de", firstname: "" }, found: ["anna"] },
  { criteria: { custom1: "1" }, found: ["ewa"] },
] as const)("$criteria is met by $found", async ({ criteria, found }) => {
  const search = await meet(everybody);
  expect(search.advancedSearchInOwnGroups(criteria)).toEqual(found);
});

test("one more than is shown tells that there are more; lists of both kinds merge by name", async () => {
  // 21 people are one more than the 20 that are shown. The extra one is cut off and merely proves
  // that there are more; the count of 57 is passed on as it came.
  const users = Array.from({ length: 21 }, (_, index) => person(`u${index}`, `Tom/M${index}`));
  data.searchForUsers.mockResolvedValue({ users, fullCount: 57 });
  const search = await meet([person("u19", "Tom/M19"), person("mette", "Mette/Lund")]);
  const answer = await search.serverBasicSearch("tom");
  expect(answer).toMatchObject({ fullCount: 57, moreHitsAvailable: true });
  expect(answer.userIds).toHaveLength(20);

  // u2 can be merged because the search above has put it into the cache. u19 is in both lists and
  // comes out once, and M19 stands before M2 because names are compared character by character.
  const merged = search.mergeSearchResult(["u19", "mette"], ["u2", "u19"]);
  expect(merged).toEqual(["mette", "u19", "u2"]);
});

test("the directory is known from the last time; asked for some people, it keeps the others", async () => {
  const search = inject(UserSearchService);
  const known: UserSearchResult[] = [];
  data.searchAdvancedForUsers.mockResolvedValueOnce({ users: everybody, fullCount: 4 });
  await search.getAllUsers({ onProgress: (result) => known.push(result) });
  // Nothing was stored before the first call, so there was no earlier answer to report.
  expect(known).toEqual([]);

  // The back end now leaves out Ewa, although she is enabled, and Hans, who was not asked for.
  const enabled = everybody.filter((user) => user.enabled && user.id !== "ewa");
  data.searchAdvancedForUsers.mockResolvedValueOnce({ users: enabled, fullCount: 2 });
  await search.getAllUsers({ enabled: true, onProgress: (result) => known.push(result) });
  // Progress comes from the stored directory, before the new answer, and therefore still has Ewa.
  expect(known.map(({ userIds }) => userIds)).toEqual([["anna", "maria", "ewa"]]);
  // Hans is kept because the question didn't cover him. Ewa was covered and is missing from the
  // answer, so she drops out.
  expect(search.findUsersInCache("")).toEqual(["anna", "maria", "hans"]);
});

test("people who are reached by a restriction; those who have left only when asked for", async () => {
  data.loadUserVisibility.mockResolvedValue([everybody[0]]);
  // A missing restriction is skipped; the ids of people and of groups are gathered from the others
  // into one request.
  const restrictions = [{ userIds: ["anna", "gone"] }, undefined, { userGroupIds: ["g1"] }];
  expect(await loadUserVisibility(restrictions)).toHaveLength(1);
  expect(data.loadUserVisibility).toHaveBeenCalledWith(["anna", "gone"], ["g1"]);

  const all = await loadUserVisibility(restrictions, { addMissingAsDeleted: true });
  // "gone" was asked for by id but not returned, so it is added as deleted after Anna.
  expect(all.map(({ smallProfile }) => smallProfile.deleted)).toEqual([false, true]);
});
