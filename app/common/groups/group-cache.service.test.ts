import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure } from "@/base/requests/http-client";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { inject, provide } from "@/registry";
import type { Group, NewGroup } from "./group";
import { GroupCacheService, groupCacheVersion } from "./group-cache.service";
import { GroupDataService } from "./group-data.service";

const group = (id: string, changes: Partial<Group> = {}) =>
  ({ id, name: id, rapid: false, ...changes }) as Group;

let backEnd: Group[];
let company: Partial<TenantProperties>;
const loadGroups = vi.fn(async () => [...backEnd]);
const load = vi.fn(async (id: string) => {
  const found = backEnd.find((one) => one.id === id);
  if (!found) throw new RequestFailure(404, undefined, {}, { method: "GET", url: id });
  return found;
});
/** What the rest of the app hears of groups that are gone. */
let heard: string[];

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  backEnd = [group("g1"), group("g2")];
  company = { groupEnabled: true, rapidGroupEnabled: true };
  heard = [];
  provide(GroupDataService, { loadGroups, load, create: async () => group("new") });
  provide(TenantConfigurationService, { getTenantProperties: () => company as TenantProperties });
  provide(UserService, {
    signInNumber: 1,
    signedIn: () => true,
    isGroupOwner: (id) => id === "g1",
    isGroupAuthor: () => false,
  });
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
  expect(await cache.getOrLoadGroupWrapper("g1")).toBe(shown);
  expect(shown.group.name).toBe("Drivers");
  expect(await cache.getOrLoadGroupWrapper("g1", true)).toBe(shown);
  expect(shown.group.name).toBe("Early drivers");
});

test("who looks at a group that is gone goes home, before its data go", async () => {
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  inject(ActiveItems).open({ groupId: "g2" });
  backEnd = [group("g1")];
  await cache.loadGroups();
  expect([names(), heard]).toEqual([["g1"], ["home", "g2"]]);

  backEnd = [];
  expect(await cache.getOrLoadGroupWrapper("g1", true)).toBeUndefined();
  expect([names(), heard]).toEqual([[], ["home", "g2", "g1"]]);
});

test("a group that is created while the list is loading stays", async () => {
  const cache = inject(GroupCacheService);
  const loading = cache.loadGroups();
  const created = await cache.create({ name: "new" } as NewGroup);
  await loading;
  expect(names()).toEqual(["new", "g1", "g2"]);
  expect(cache.getGroupWrapper("new")).toBe(created);
  expect(heard).toEqual([]);
});

test("the list of an earlier sign-in changes nothing", async () => {
  const cache = inject(GroupCacheService);
  let answer = (_: Group[]) => {};
  loadGroups.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const former = cache.loadGroups();
  appEvents.emit("user:signout");
  inject(UserService).signInNumber++;
  appEvents.emit("user:signin");
  await vi.advanceTimersByTimeAsync(50);
  answer([group("private")]);
  await expect(former).rejects.toThrow();
  expect(names()).toEqual(["g1", "g2"]);
});

test("at the start the stored groups are there at once, and loaded again when there is time", async () => {
  await inject(GroupCacheService).loadGroups();
  vi.clearAllMocks();
  groupCacheVersion.value = undefined;
  appEvents.emit("vl-startup-completed");
  expect(names()).toEqual(["g1", "g2"]);
  await vi.advanceTimersByTimeAsync(7999);
  expect(loadGroups).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(loadGroups).toHaveBeenCalledOnce();
});

test("without stored groups they are loaded at once", async () => {
  const cache = inject(GroupCacheService);
  expect(cache.groupsLoadingState).toBe("loading");
  appEvents.emit("vl-startup-completed");
  expect(await cache.doGroupsExist()).toBe(true);
  expect(cache.groupsLoadingState).toBe("loaded");
});

test("kinds that the company has switched off are not there", async () => {
  backEnd.push(group("chat", { rapid: true }));
  const cache = inject(GroupCacheService);
  await cache.loadGroups();
  company = { groupEnabled: true };
  expect([names(), cache.existsCachedGroup("chat")]).toEqual([["g1", "g2"], false]);
  company = { rapidGroupEnabled: true };
  expect([names(), cache.existsCachedGroup("g1")]).toEqual([["chat"], false]);
});
