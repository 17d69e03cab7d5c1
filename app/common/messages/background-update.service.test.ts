/*
 * Checks that a notice about an event goes out with the person's name, and still goes out when the
 * lookup fails. The listener is registered first, as it hears only what is emitted afterwards.
 */
import { expect, test } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import { BackgroundUpdateService } from "./background-update.service";

test("a changed event is told of with the name of who changed it, where that can be found", async () => {
  const names: string[] = [];
  appEvents.on("update:event-updated", ({ userDisplayName }) => names.push(userDisplayName));
  provide(UserCacheService, {
    getUser: async (userId) => {
      // Only u1 is known; the lookup of u2 is rejected.
      if (userId === "u1") return { smallProfile: { userDisplayName: "Lee, Ann" } } as UserWrapper;
      throw new Error("offline");
    },
  });
  const updates = inject(BackgroundUpdateService);
  // Awaited one by one, so the names arrive in the order of the calls.
  await updates.notifyAboutEventUpdated("e1", "u1", "g1");
  await updates.notifyAboutEventUpdated("e1", "u2", "g1");
  expect(names).toEqual(["Lee, Ann", "unknown"]);
});
