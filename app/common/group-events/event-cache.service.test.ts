import { expect, test } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject, provide } from "@/registry";
import { EventCacheService } from "./event-cache.service";
import { EventDataService } from "./event-data.service";
import type { GroupEvent } from "./group-event";

test("groups say that an event waits for an answer until they are gone, also when others were open since", async () => {
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  let isThere = true;
  provide(GroupCacheService, { existsCachedGroup: () => isThere });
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
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect([...events.groupsWaitingForPerson]).toEqual(["g1"]);
  isThere = false;
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect([...events.groupsWaitingForPerson]).toEqual([]);
});
