/*
 * Runs the event cache against stubbed services and checks what it holds, when it loads and what
 * it says. A test provides its stubs before it injects the cache, which takes some of its services
 * while it is built. An app event or a direct call then starts a load in the background, so the
 * tests poll or let a timer pass before they look at its outcome.
 */
import { expect, test, vi } from "vitest";
import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { EventCacheService } from "./event-cache.service";
import { EventDataService } from "./event-data.service";
import type { GroupEvent } from "./group-event";

test("groups say that an event waits for an answer until they are gone, also when others were open since", async () => {
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  let isThere = true;
  // Read at each call, so that setting isThere to false later makes the group gone for the cache.
  provide(GroupCacheService, { isIncluded: true, existsCachedGroup: () => isThere });
  const event = { published: true, archived: false, state: "FINALIZED", selectedDate: {} };
  const answered = { ...event, userParticipation: { participationState: "JOIN" } };
  provide(EventDataService, {
    loadEventsSinceLastUpdate: async () => ({
      lastUpdate: "1",
      userEventResponse: [
        { ...event, id: "e1", groupId: "g1" },
        { ...answered, id: "e2", groupId: "g2" },
      ] as GroupEvent[],
    }),
  });
  const events = inject(EventCacheService);
  events.refreshEvents();
  await expect.poll(() => [...events.groupsWaitingForPerson]).toEqual(["g1"]);
  // g1 is still among the cached groups, so its events stay; only after isThere turns false does
  // the same event make the cache forget them.
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect([...events.groupsWaitingForPerson]).toEqual(["g1"]);
  isThere = false;
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect([...events.groupsWaitingForPerson]).toEqual([]);
});

test("after the first sign-in the events come as soon as the company is known", async () => {
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  const groups = reactive({ isIncluded: false });
  provide(GroupCacheService, groups);
  // Never settles: only the number of calls counts, and no answer is merged.
  const loadEventsSinceLastUpdate = vi.fn(() => new Promise<never>(() => undefined));
  provide(EventDataService, { loadEventsSinceLastUpdate });
  inject(EventCacheService);
  appEvents.emit("vl-startup-completed");
  // Until now a refresh ends before it asks the back end. This change wakes the watcher set up at
  // startup, which refreshes again.
  groups.isIncluded = true;
  await new Promise((done) => setTimeout(done));
  expect(loadEventsSinceLastUpdate).toHaveBeenCalledTimes(1);
});

// The news is of g1 in each case, so with g2 open even a failed load stays silent.
test.each([
  { open: "g1", hasFailed: false, says: ["refresh_events_success"] },
  { open: "g1", hasFailed: true, says: ["event_list_refresh_error"] },
  { open: "g2", hasFailed: true, says: [] },
])("who has $open open hears of events in g1: $says", async ({ open, hasFailed, says }) => {
  const said: string[] = [];
  const say = (text: unknown) => void said.push(String(text).split(".").at(-1)!);
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  provide(GroupCacheService, { isIncluded: true });
  provide(ActiveItems, { groupId: open });
  provide(NotificationFactory, { success: say, error: async (text) => say(text) });
  provide(ServerErrorService, { handleError: () => false, logged: (_text, answer) => answer });
  const loadEventsSinceLastUpdate = vi.fn(async () => {
    if (hasFailed) throw new Error("500");
    return { lastUpdate: "1", userEventResponse: [] };
  });
  provide(EventDataService, { loadEventsSinceLastUpdate });
  inject(EventCacheService);
  const news = { groupId: "g1", eventId: "e1", userDisplayName: "Ann" };
  appEvents.emit("update:event-updated", news);
  await expect.poll(() => loadEventsSinceLastUpdate.mock.settledResults.length).toBe(1);
  // The load has settled, but the cache speaks some steps later; without this pause the case that
  // expects silence could pass too early.
  await new Promise((done) => setTimeout(done));
  expect(said).toEqual(says);
});
