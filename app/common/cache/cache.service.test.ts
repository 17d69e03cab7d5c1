import { beforeEach, expect, test, vi } from "vitest";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { CacheService } from "./cache.service";

let steps: string[];
let cache: CacheService;
let isOnline: boolean;

beforeEach(() => {
  steps = [];
  isOnline = true;
  provide(VlUpdateService, {
    // Startup counts as over, so the work runs at once.
    afterStartup: (work) => work() as never,
    isOnline: () => isOnline,
  });
  provide(UserService, { signedIn: () => true });
  provide(NavigationService, { navigateToHome: () => void steps.push("home") });
  cache = inject(CacheService);
});

type Cache = Parameters<CacheService["register"]>[0];

function register(
  turn: Cache["turn"],
  clear: Cache["clear"],
  clearForGroup?: Cache["clearForGroup"],
): void {
  // The turn doubles as the name. Two caches of one turn then share a name, which matters only for
  // the note of missed clearings.
  cache.register({ name: turn, turn, clear, clearForGroup });
}

/** A cache that takes a moment to load again. */
function slowly(name: string, fails = false) {
  return async () => {
    steps.push(`${name} begins`);
    // Gives way to other work once, so a turn that did not wait would show up in `steps`.
    await new Promise((resolve) => setTimeout(resolve));
    if (fails) throw new Error(`no ${name}`);
    steps.push(`${name} is back`);
  };
}

test("caches begin anew in their turns, and the group that was open is open again", async () => {
  const { groupId } = Object.assign(inject(ActiveItems), { groupId: "g1" });
  register("documents", () => steps.push("documents"));
  register("groups", slowly("groups"));
  register("groups", () => steps.push(`active: ${inject(ActiveItems).groupId}`));
  register("users", slowly("users"));
  register("files", slowly("files", true));

  expect(await cache.clearCache()).toBe(true);
  // Turns decide, not the order of registering: documents came first and are cleared last. Within
  // a turn the caches start together, so the second of the groups runs before the first is back.
  // The failed files hold up nothing, and the group is closed meanwhile.
  expect(steps).toEqual([
    "files begins",
    "users begins",
    "users is back",
    "groups begins",
    "active: undefined",
    "groups is back",
    "documents",
  ]);
  expect(inject(ActiveItems).groupId).toBe(groupId);
});

test("a cache that was not there is cleared when it is made, once", async () => {
  const clear = vi.fn();
  const restart = () => {
    const next = new CacheService();
    next.register({ name: "maps", turn: "groups", clear });
    return Promise.resolve();
  };
  await restart();
  // This run has no maps, so their clearing is noted as missed.
  await new CacheService().clearCache();
  expect(clear).not.toHaveBeenCalled();
  // The first restart makes up for it and takes the note back; the second finds nothing to do.
  await restart();
  await restart();
  expect(clear).toHaveBeenCalledTimes(1);
});

test("a cache that has missed a clearing is empty before anybody loads it", async () => {
  class Maps {
    constructor() {
      const clear = () => {
        // Asks for the very object that is being made, so the clearing has to wait until the
        // constructor is done.
        inject(Maps);
        steps.push("cleared");
      };
      inject(CacheService).register({ name: "maps", turn: "groups", clear });
    }
    load = () => steps.push("loaded");
  }
  // Makes the name known first, since a clearing can only be noted as missed for a cache that has
  // registered once.
  new CacheService().register({ name: "maps", turn: "groups", clear: () => undefined });
  await new CacheService().clearCache();
  steps = [];
  inject(Maps).load();
  expect(steps).toEqual(["cleared", "loaded"]);
});

test("a cache that cannot load ends the clearing, and people are told", async () => {
  register("users", slowly("users", true));
  register("groups", slowly("groups"));
  expect(await cache.clearCache()).toBe(false);
  // Groups never begin, because their turn waits for the users. The first "home" comes before the
  // clearing, as no group was open, and the second after the failure.
  expect(steps).toEqual(["home", "users begins", "home"]);
  expect(inject(NotificationFactory).toast).toBeUndefined();
  expect(inject(VlPopupService).popups).toHaveLength(1);
});

test("without a connection everything stays, and people are told", async () => {
  isOnline = false;
  register("users", slowly("users"));
  expect(await cache.clearCache()).toBe(false);
  // Not even "home" is there: the check of the connection comes before anything else.
  expect(steps).toEqual([]);
  expect(inject(VlPopupService).popups).toHaveLength(1);
});

test("of one group only what belongs to it is cleared", async () => {
  const clearForGroup = vi.fn();
  register("users", slowly("users"));
  register("groups", slowly("messages"), clearForGroup);
  await cache.clearCacheForGroup("g1");
  expect(clearForGroup).toHaveBeenCalledWith("g1");
  // Users have no way to clear for one group and are passed over, and the full clearing of the
  // groups is not used instead.
  expect(steps).toEqual([]);
});
