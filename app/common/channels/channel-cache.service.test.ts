/*
 * Checks how ChannelCacheService turns the flat list of the back end into parents with their
 * children, and what it does when a channel vanishes or the user changes. Each test sets the array
 * first and then calls loadChannelList, since the getters read only what that has loaded.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { badgeOwners } from "@/common/badges/badge-owners";
import { inject, provide } from "@/registry";
import type { Channel } from "./channel";
import { ChannelCacheService } from "./channel-cache.service";
import { ContentDataService } from "./content-data.service";

const channel = (id: string, position: number, parentId?: string) =>
  ({ id, position, parentId, names: { en: id } }) as unknown as Channel;

let backEnd: Channel[];
let cache: ChannelCacheService;
let user: Partial<UserService>;

beforeEach(() => {
  // Out of order on purpose: children come before their parent and C2 before C1, so the expected
  // order can't be that of the answer.
  backEnd = [channel("N", 2), channel("C2", 2, "P"), channel("C1", 1, "P"), channel("P", 1)];
  user = {
    signInNumber: 1,
    signedIn: () => true,
    getUserId: () => "me",
    isChannelOwner: () => false,
    isChannelAuthor: () => false,
  };
  provide(UserService, user);
  provide(ContentDataService, { loadChannels: vi.fn(async () => structuredClone(backEnd)) });
  cache = inject(ChannelCacheService);
});

test("channels stand below the one they belong to, and are one object wherever they are listed", async () => {
  await cache.loadChannelList();
  const flat = cache.getChannelWrappersWithChildren();
  expect(flat.map(({ name }) => name)).toEqual(["P", "C1", "C2", "N"]);
  // P and N stand at the top level, so they are neither first nor last child, though they begin
  // and end the list.
  expect(flat.map((one) => one.isFirstChildChannel)).toEqual([false, true, false, false]);
  expect(flat.map((one) => one.isLastChildChannel)).toEqual([false, false, true, false]);

  // Set through the badge owners and read back through three lists: a copy in one of them would
  // miss the date.
  badgeOwners.channel.find("C1")!.newestBadgeDate = "now";
  const lists = [flat, cache.getChildChannelWrappers("P"), cache.getChannelWrappers()];
  for (const list of lists) {
    expect(list.find(({ name }) => name === "C1")!.newestBadgeDate).toBe("now");
  }
});

test("a channel below one that the person may not read stands by itself", async () => {
  backEnd = backEnd.filter(({ id }) => id !== "P");
  await cache.loadChannelList();
  const names = cache.getChannelWrappersWithChildren().map(({ name }) => name);
  // Without P, its children are sorted among the top level by their own positions: C1 has 1, N and
  // C2 both have 2, and N comes first in the answer.
  expect(names).toEqual(["C1", "N", "C2"]);
});

test("whoever looks at a channel that is gone goes home, before its posts go", async () => {
  const heard: string[] = [];
  appEvents.on("navigate-request:home", () => heard.push("home"));
  appEvents.on("channel:clearcache", ({ channelId }) => heard.push(channelId));
  await cache.loadChannelList();
  // Makes N the channel that is being looked at, without which nobody would have to be sent home.
  inject(ActiveItems).open({ channelId: "N" });
  backEnd = backEnd.filter(({ id }) => id !== "N");
  await cache.loadChannelList();
  expect(heard).toEqual(["home", "N"]);
});

test("channels that were asked for before a sign-out are nobody's", async () => {
  const load = cache.loadChannelList();
  // The load has begun but not ended. Unlike the refresh of a post list, it rejects, and it leaves
  // no channels behind.
  user.signInNumber = 2;
  await expect(load).rejects.toThrow("sign-in");
  expect(cache.getChannelWrappers()).toEqual([]);
});
