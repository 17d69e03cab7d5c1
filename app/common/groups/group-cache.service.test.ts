/*
 * Runs the cache of groups, and the hidden chats beside it, against a back end that is a mere
 * array. Before each test the services around them are provided anew and the clock is a fake one.
 * A test changes `backEnd` or `company`, calls the cache or emits an event of the app, and moves
 * the clock on for what happens later. What follows is read from the groups' names, from the calls
 * of the mocks and from `heard`, which notes in their order the requests to go home and the groups
 * whose data are to go.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ref } from "vue";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { connectionEvents } from "@/base/update/resume-triggers";
import { CacheService } from "@/common/cache/cache.service";
import type { User } from "@/common/users/user";
import { UserDataService } from "@/common/users/user-data.service";
import { loadUserVisibility as loadPeople } from "@/common/users/user-visibility";
import { inject, provide } from "@/registry";
import type { Group } from "./group";
import { GroupCacheService, groupCacheVersion } from "./group-cache.service";
import { GroupDataService } from "./group-data.service";
import { HiddenChatsService } from "./hidden-chats.service";

/**
 * The cast lets a test name just the fields it is about.
 */
const group = (id: string, changes: Partial<Group> = {}) =>
  ({ id, name: id, rapid: false, ...changes }) as Group;
/**
 * It has no name of its own: what is shown must come from the people among its owners.
 */
const chat = (id: string, ...userIds: string[]) =>
  group(id, { name: "", rapid: true, ownerRestriction: { userIds, userGroupIds: [] } });

let backEnd: Group[];
/**
 * A ref, so that what depends on the company's record can follow when a test replaces it.
 */
const company = ref<Partial<TenantProperties>>({});
let isCompanyKnown: Promise<void>;
let isDark: boolean;
/**
 * The copy is made at the call: what a test puts into `backEnd` later is not in a load that is
 * under way.
 */
const loadGroups = vi.fn(async () => [...backEnd]);
const load = vi.fn(async (id: string) => {
  const found = backEnd.find((one) => one.id === id);
  // With this failure the back end says that a group is gone, which the cache must tell from a
  // load that merely broke.
  if (!found) throw new RequestFailure(404, undefined, {}, { method: "GET", url: id });
  return found;
});
/** The back end no longer knows who is called Gone. */
const loadUserVisibility = vi.fn(async (ids: string[]) =>
  ids
    .filter((id) => id !== "Gone")
    .map((id) => ({ id, firstname: "Kim", lastname: id, enabled: id !== "Off" }) as User),
);
/** What the rest of the app hears of groups that are gone. */
let heard: string[];

beforeEach(() => {
  vi.useFakeTimers();
  // Forgets the calls of the test before, while the functions given to `vi.fn` stay.
  vi.clearAllMocks();
  backEnd = [group("g1"), group("g2")];
  company.value = { groupEnabled: true, rapidGroupEnabled: true };
  isCompanyKnown = Promise.resolve();
  isDark = false;
  heard = [];
  // Hidden chats come from the same array, unless a test provides a service of its own.
  provide(GroupDataService, { loadGroups, load, loadHiddenRapidGroup: load });
  provide(UserDataService, {
    loadUserVisibility,
    loadCurrentUser: async () => ({ id: "me", enabled: true }) as User,
    setTimezone: async () => undefined,
  });
  provide(TenantConfigurationService, {
    getTenantProperties: () => company.value as TenantProperties,
    untilKnown: () => isCompanyKnown,
    theme: { isDarkModeEnabled: () => isDark } as never,
  });
  provide(UserService, {
    signInNumber: 1,
    signedIn: () => true,
    getUserId: () => "me",
    isGroupOwner: (id) => id === "g1",
    isGroupAuthor: () => false,
  });
  // Both events go into one list, so that a test can also see which of them came first.
  appEvents.on("navigate-request:home", () => heard.push("home"));
  appEvents.on("group:clearcache", ({ groupId }) => heard.push(groupId));
});

const names = () =>
  inject(GroupCacheService)
    .getGroupWrappers()
    .map((one) => one.group.name);

test("a group is one object for ever, whatever loads it", async () => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  const shown = cache.getGroupWrapper("g1")!;
  expect(shown).toMatchObject({ isCurrentUserGroupOwner: true, isCurrentUserGroupAuthor: false });

  backEnd = [group("g1", { name: "Drivers" }), group("g2")];
  await cache.loadGroups();
  expect(shown.group.name).toBe("Drivers");
  backEnd = [group("g1", { name: "Early drivers" })];
  // Without the second argument a known group is answered as it is: the name stays "Drivers",
  // though the back end has a newer one.
  expect(await cache.getOrLoadGroupWrapper("g1")).toBe(shown);
  expect(shown.group.name).toBe("Drivers");
  // Now the back end is asked, and the new name arrives in the same object, which screens may be
  // holding.
  expect(await cache.getOrLoadGroupWrapper("g1", true)).toBe(shown);
  expect(shown.group.name).toBe("Early drivers");
  backEnd = [group("g1", { name: "Late drivers" })];
  await inject(CacheService).clearCacheForGroup("g1");
  expect(shown.group.name).toBe("Late drivers");
});

test("who looks at a group that is gone goes home, before its data go", async () => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  inject(ActiveItems).open({ groupId: "g2" });
  backEnd = [group("g1")];
  await cache.loadGroups();
  // "home" has to come before "g2": otherwise the screen would still show a group whose data are
  // being taken away.
  expect([names(), heard]).toEqual([["g1"], ["home", "g2"]]);

  backEnd = [];
  expect(await cache.getOrLoadGroupWrapper("g1", true)).toBeUndefined();
  // Nobody was looking at g1, so its data go without a second "home".
  expect([names(), heard]).toEqual([[], ["home", "g2", "g1"]]);
});

test("a group that is created while the list is loading stays", async () => {
  const cache = inject(GroupCacheService);
  const loading = cache.loadGroups();
  // The list under way was copied before this group existed. That it is not in the answer must not
  // count as its end.
  const created = cache.take(group("new"));
  await loading;
  expect(names()).toEqual(["new", "g1", "g2"]);
  expect(cache.getGroupWrapper("new")).toBe(created);
  expect(heard).toEqual([]);
});

test("what another owner changes while an own change is on its way back is known, too", async () => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  backEnd = [group("g1", { name: "Drivers", description: "Others" })];
  // This `heard` is the group that is being loaded, and hides the list of events of the same name.
  const heard = cache.getOrLoadGroupWrapper("g1", true);
  // The answer to the own change lacks the description. It must not win over what the load brings.
  cache.take(group("g1", { name: "Drivers" }));
  expect((await heard)!.group.description).toBe("Others");

  load.mockClear();
  const left = cache.getOrLoadGroupWrapper("g1", true);
  cache.remove("g1");
  // Removed while it was loading, the group does not come back with the answer, and is not asked
  // for a second time.
  expect([await left, load.mock.calls]).toEqual([undefined, [["g1"]]]);
});

test("the list of an earlier sign-in changes nothing", async () => {
  const cache = inject(GroupCacheService);
  let answer = (_: Group[]) => {};
  // Only the first load hangs. The one after the new sign-in gets the usual list.
  loadGroups.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const former = cache.loadGroups();
  const user = inject(UserService);
  user.signedIn = () => false;
  appEvents.emit("user:signout");
  user.signedIn = () => true;
  // The session has another number now, though the user id is the same as before.
  user.signInNumber++;
  appEvents.emit("user:signin");
  // The new session's groups get time to arrive, so that the late answer would have something to
  // spoil.
  await vi.advanceTimersByTimeAsync(50);
  answer([group("private")]);
  // Whoever waited for the former list gets a failure, not the groups of another session.
  await expect(former).rejects.toThrow();
  expect(names()).toEqual(["g1", "g2"]);
});

test("at the start the stored groups are there at once, and loaded again when there is time", async () => {
  await inject(GroupCacheService).loadGroups();
  vi.clearAllMocks();
  groupCacheVersion.value = undefined;
  appEvents.emit("vl-startup-completed");
  expect(names()).toEqual(["g1", "g2"]);
  // One millisecond before the eight seconds are over nothing may be asked for; the next step
  // completes them.
  await vi.advanceTimersByTimeAsync(7999);
  expect(loadGroups).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(loadGroups).toHaveBeenCalledOnce();
});

test("a group that was renamed while the line was down has its new name in the lists", async () => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  backEnd = [group("g1", { name: "Drivers" }), group("g2")];
  // No method of the cache is called here: the sign that the line is back has to be enough.
  connectionEvents().dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(names()).toEqual(["Drivers", "g2"]);
});

test("without stored groups they are loaded at once, and whoever asks earlier waits for them", async () => {
  const cache = inject(GroupCacheService);
  expect(cache.groupsLoadingState).toBe("groups_loading");
  // The promise is kept, not awaited: the load it waits for is expected from the event on the next
  // line.
  const answer = cache.doGroupsExist();
  appEvents.emit("vl-startup-completed");
  expect(await answer).toBe(true);
  expect(cache.groupsLoadingState).toBe("groups_loaded");
});

test("kinds that the company has switched off are not there", async () => {
  backEnd.push(group("chat", { rapid: true }));
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  // The groups are not loaded again: what is switched off is left out when the list is read. A
  // kind that the record does not mention counts as off.
  company.value = { groupEnabled: true };
  expect([names(), cache.existsCachedGroup("chat")]).toEqual([["g1", "g2"], false]);
  company.value = { rapidGroupEnabled: true };
  expect([names(), cache.existsCachedGroup("g1")]).toEqual([["chat"], false]);
});

test("a record without an id is nobody's group, and no reason to lose the others", async () => {
  const log = vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  backEnd.push(group(""));
  await inject(GroupCacheService).loadGroups();
  expect(names()).toEqual(["g1", "g2"]);
  // The bad record is reported once, and the load goes on with the other two.
  expect(log).toHaveBeenCalledOnce();
});

test("whoever asks whether there are groups learns when their load fails, and has it tried again", async () => {
  const cache = inject(GroupCacheService);
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  // Just one load fails. The second question has to start another, as the failure must not be kept
  // as the answer.
  loadGroups.mockRejectedValueOnce(new Error("broken"));
  await expect(cache.doGroupsExist()).rejects.toThrow();
  expect(cache.groupsLoadingState).toBe("groups_loading_error");
  expect(await cache.doGroupsExist()).toBe(true);
});

test("the group that opens is the active one, and is asked for anew a little later", async () => {
  const cache = inject(GroupCacheService);
  const opened: string[] = [];
  appEvents.on("groups:change-group", ({ newActiveGroupWrapper: { group } }) =>
    opened.push(group.id),
  );
  await cache.loadGroups();
  // Opening g1 twice in a row is one change, so `opened` gets it once.
  for (const id of ["g1", "g1", "g2"]) {
    cache.setActiveGroup(id);
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect([opened, cache.activeGroupWrapper?.group.id]).toEqual([["g1", "g2"], "g2"]);
  await vi.advanceTimersByTimeAsync(10_000);
  // g1 was left after two seconds, before its reload was due. Only the group that stayed open is
  // asked for.
  expect(load.mock.calls).toEqual([["g2"]]);

  cache.setActiveGroup("unknown");
  await vi.advanceTimersByTimeAsync(0);
  // The unknown group sends the person home, and is not announced as opened: there are still two.
  expect([opened.length, heard]).toEqual([2, ["home"]]);
});

test("a link opens its group also on a first start, before the company's record is there", async () => {
  // An empty record looks as if both kinds were switched off. The cache must not take g1 for
  // missing because of that.
  company.value = {};
  let arrive = () => {};
  isCompanyKnown = new Promise((resolve) => (arrive = resolve));
  const cache = inject(GroupCacheService);
  cache.setActiveGroup("g1");
  await vi.advanceTimersByTimeAsync(1000);
  company.value = { groupEnabled: true };
  arrive();
  await vi.advanceTimersByTimeAsync(0);
  // An empty `heard` shows that nobody was sent home during the second of waiting.
  expect([cache.activeGroupWrapper?.group.id, heard]).toEqual(["g1", []]);
});

test("a hidden chat has its name in old news, and is there again for whoever opens it", async () => {
  const hidden = chat("hidden", "me", "Ann");
  provide(GroupDataService, {
    loadGroups,
    load,
    loadHiddenRapidGroup: async () => hidden,
    // Opening the hidden chat may create it anew: the answer keeps its id and takes the people it
    // is given.
    create: async ({ ownerRestriction }) => ({ ...hidden, ownerRestriction }),
  });
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  const chats = inject(HiddenChatsService);
  const signedIn = vi.spyOn(inject(UserService), "signedIn").mockReturnValue(false);
  // Asked while nobody is signed in, it finds nothing. That must not be remembered, or the chat
  // would stay without a name after the sign-in.
  chats.findGroup("hidden");
  await vi.advanceTimersByTimeAsync(0);
  signedIn.mockReturnValue(true);
  // This call can answer only with what is there already, and the chat arrives a moment later.
  expect(chats.findGroup("hidden")).toBeUndefined();
  await vi.advanceTimersByTimeAsync(0);
  expect(chats.findGroup("hidden")?.displayName).toContain("Ann");
  // Knowing its name does not put the chat back among the groups. That takes somebody who opens
  // it.
  expect(cache.existsCachedGroup("hidden")).toBe(false);

  cache.setActiveGroup("hidden");
  await vi.advanceTimersByTimeAsync(0);
  expect([cache.activeGroupWrapper?.group.id, heard]).toEqual(["hidden", []]);
});

test("a hidden chat that could not come without a line comes as soon as there is one", async () => {
  const noLine = new RequestFailure(NO_ANSWER, undefined, {}, { method: "GET", url: "hidden" });
  const loadHiddenRapidGroup = vi.fn().mockResolvedValue(chat("hidden", "me", "Ann"));
  // The failure is used up by the first call; the second gets the chat.
  loadHiddenRapidGroup.mockRejectedValueOnce(noLine);
  provide(GroupDataService, { loadGroups, loadHiddenRapidGroup });
  await inject(GroupCacheService).loadGroups();
  const chats = inject(HiddenChatsService);
  // Without a line the answer is undefined and not an error, and the next call asks again.
  expect(await chats.loadGroup("hidden")).toBeUndefined();
  expect((await chats.loadGroup("hidden"))?.group.id).toBe("hidden");
});

test("a group that could not be loaded opens when somebody tries again", async () => {
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  const opened = vi.fn();
  appEvents.on("groups:change-group", opened);
  const cache = inject(GroupCacheService);
  loadGroups.mockRejectedValueOnce(new Error("broken"));
  cache.setActiveGroup("g1");
  await vi.advanceTimersByTimeAsync(0);
  // A broken load does not say that the group is gone, so nobody is sent home.
  expect([cache.activeGroupWrapper, heard]).toEqual([undefined, []]);
  // It takes no id: the cache still knows that g1 was wanted.
  cache.openActiveGroup();
  await vi.advanceTimersByTimeAsync(0);
  expect(opened).toHaveBeenCalledExactlyOnceWith({
    newActiveGroupWrapper: cache.getGroupWrapper("g1"),
  });
});

test("of the groups that were open, the messages and files of the last fifteen are kept", async () => {
  const ids = Array.from({ length: 16 }, (_, index) => `g${index}`);
  backEnd = ids.map((id) => group(id));
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  // g0 is opened again after g1, so g1 has waited longest when g15 comes as the sixteenth group.
  // Counted by first opening, it would be g0 that goes.
  for (const id of ["g0", "g1", "g0", ...ids.slice(2)]) {
    cache.setActiveGroup(id);
    await vi.advanceTimersByTimeAsync(0);
  }
  // Only the data kept for g1 go. The group itself stays in the cache.
  expect([heard, cache.existsCachedGroup("g1")]).toEqual([["g1"], true]);
});

// "me" is in every chat and counts, but is named only where nobody else is left. One other person
// is shown with the full name, several with an initial: Ann alone is "Ann, Kim", with Bo she is "K
// Ann". Whoever is deleted still counts and gets a general label.
test.each([
  { members: [], name: "me, Kim", count: 1 },
  { members: ["Ann"], name: "Ann, Kim", count: 2 },
  { members: ["Ann", "Bo"], name: "K Ann & K Bo", count: 3 },
  { members: ["Ann", "Bo", "Cy"], name: "K Ann, K Bo & K Cy", count: 4 },
  { members: ["Ann", "Gone"], name: "K Ann & common.label.deleted_user_name", count: 3 },
])("a chat with $members is called $name", async ({ members, name, count }) => {
  backEnd = [chat("c", "me", ...members)];
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  const shown = cache.getGroupWrapper("c")!;
  expect(shown.displayName).toBe("common.text.loading");
  await vi.advanceTimersByTimeAsync(0);
  expect(shown).toMatchObject({ displayName: name, rapidGroupMemberCount: count });
  // All people of the chat are asked for in one call.
  expect(loadUserVisibility).toHaveBeenCalledOnce();
});

test("nobody writes to who may not sign in any more, and sees no chat with who has left", async () => {
  backEnd = [chat("off", "me", "Off"), chat("gone", "me", "Gone")];
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  await vi.advanceTimersByTimeAsync(0);
  // The list must match in length, too: the chat with Off is there without the right to write, and
  // the one with Gone is not there at all.
  expect(cache.getGroupWrappers()).toMatchObject([
    { otherPersonUserId: "Off", isCurrentUserNotAllowedToWriteMessages: true },
  ]);
});

test("whoever is in a chat when the other person turns out to have left goes home", async () => {
  backEnd = [chat("gone", "me", "Gone")];
  const cache = inject(GroupCacheService);
  const loading = cache.loadGroups();
  cache.setActiveGroup("gone");
  await loading;
  // The people are not known yet, so the chat is open at first. Only their answer shows that the
  // other one has left.
  expect(cache.activeGroupWrapper).toBeDefined();
  await vi.advanceTimersByTimeAsync(0);
  expect([cache.activeGroupWrapper, heard]).toEqual([undefined, ["home"]]);
});

// The first row leaves it to the cache to try again. In the second, something else loads Ann, and
// the chat has to profit from that.
test.each([
  { how: "once more", meanwhile: async () => undefined },
  { how: "by another list", meanwhile: () => loadPeople([{ userIds: ["Ann"] }]) },
])("names that could not be loaded come $how", async ({ meanwhile }) => {
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  loadUserVisibility.mockRejectedValueOnce(new Error("broken"));
  backEnd = [chat("c", "me", "Ann")];
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  const shown = cache.getGroupWrapper("c")!;
  await vi.advanceTimersByTimeAsync(0);
  // The failure is shown in place of the name until the people arrive.
  expect(shown.displayName).toBe("common.label.loading_error");
  await meanwhile();
  await vi.advanceTimersByTimeAsync(15_000);
  expect(shown.displayName).toBe("Ann, Kim");
});

test("a group has its colour on its own screens, also when these become dark", async () => {
  company.value.backgroundColorSchemeMerge = ["#804207"];
  company.value.backgroundColorSchemeLightMerge = ["#fdf0e5"];
  // "0" picks the first colour of the company's lists, "-1" none of them: that ground is white, or
  // black when it is dark.
  backEnd = [group("g1", { options: { color: "0" } }), group("g2", { options: { color: "-1" } })];
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  const grounds = () => cache.getGroupWrappers().map((one) => one.groupColorBackground);
  expect(grounds()).toEqual(["#fdf0e5", "white"]);
  isDark = true;
  appEvents.emit("tenant:dark-mode-changed");
  // The event does not change the grounds at once, so they are looked at until they have.
  await vi.waitFor(() => expect(grounds()).toEqual(["#804207", "black"]));
});

test("a change of members that the record holds already is not asked for", async () => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  const changed = (creationDate?: number) =>
    appEvents.emit("update:members-changed", { userId: "u1", groupId: "g1", creationDate });
  // The record was loaded just now, so a change from 1.5 seconds ago is in it.
  changed(Date.now() - 1500);
  expect(load).not.toHaveBeenCalled();
  // Half a second is too close to the load to rely on that, and without a time nothing is known:
  // both ask again.
  changed(Date.now() - 500);
  changed();
  expect(load).toHaveBeenCalledTimes(2);
});

// An invitation to a group that is not known loads the list. A trashed one goes without a load,
// but g1, which is open, stays.
test.each([
  { type: "GROUP_INVITATION", groupId: "g3", loads: 1, stay: ["g1", "g2"] },
  { type: "GROUP_TRASHED", groupId: "g2", loads: 0, stay: ["g1"] },
  { type: "GROUP_TRASHED", groupId: "g1", loads: 0, stay: ["g1", "g2"] },
])("a push says $type of $groupId while g1 is open", async ({ type, groupId, loads, stay }) => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  cache.setActiveGroup("g1");
  // The load that filled the cache must not count among those the push sets off.
  loadGroups.mockClear();
  appEvents.emit("push-notification:new", { type, groupId });
  await vi.advanceTimersByTimeAsync(0);
  expect([loadGroups.mock.calls.length, names()]).toEqual([loads, stay]);
});

test.each([
  { userId: "Ann", leaves: 1 },
  { userId: "Bo", leaves: 0 },
])("the chat with Ann is left when $userId is blocked: $leaves", async ({ userId, leaves }) => {
  backEnd = [chat("c1", "me", "Ann")];
  // The router is kept from really going anywhere; its calls show whether the chat is left.
  const push = vi.spyOn(appRouter, "push").mockResolvedValue(undefined);
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  await vi.advanceTimersByTimeAsync(0);
  cache.setActiveGroup("c1");
  appEvents.emit("user:blocked", { userId });
  // Looked at right after the event: the chat is left without waiting for an answer. Bo is not in
  // it, so his block moves nobody.
  expect(push).toHaveBeenCalledTimes(leaves);
  await vi.advanceTimersByTimeAsync(0);
});

test("a chat that is being hidden is in no list, and there again when that fails", async () => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  cache.setActiveGroup("g1");
  const bringBack = cache.leaveOut("g1");
  // There is "home" but no "g1": the messages and files are kept, as hiding may still fail.
  expect([names(), heard]).toEqual([["g2"], ["home"]]);
  bringBack();
  // The group comes back to its old place, not to the end.
  expect(names()).toEqual(["g1", "g2"]);
});
