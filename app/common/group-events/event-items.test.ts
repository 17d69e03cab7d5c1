/*
 * Checks where whole-day events end in the calendar, in a zone and on days where the clocks
 * change.
 */
import { expect, test, vi } from "vitest";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { provide } from "@/registry";
import type { ServerDate } from "@/ui/date/server-date";
import { EventCacheService } from "./event-cache.service";
import { eventItems } from "./event-items";
import type { GroupEvent } from "./group-event";

/**
 * Months count from zero, so this is 28th March.
 */
const selectedDate: ServerDate = { year: 2026, month: 2, day: 28 };

test.each<[end: ServerDate | undefined, lastDay: number]>([
  [undefined, 28],
  [{ ...selectedDate, hour: 17, minute: 0 }, 28],
  [{ ...selectedDate, day: 29 }, 29],
  [{ ...selectedDate, day: 29, hour: 17, minute: 0 }, 29],
])("whole days end at midnight: %o", (selectedEnd, lastDay) => {
  // The clocks go forward there on the 29th.
  vi.stubEnv("TZ", "Europe/Berlin");
  const event = { id: "e1", groupId: "g1", selectedDate, selectedEnd } as GroupEvent;
  provide(EventCacheService, { upcoming: () => [event] });
  provide(GroupCacheService, { getGroupWrapper: () => undefined });
  // The 29th has only 23 hours there: adding 24 to its midnight would give 1:00 on the 30th, not
  // midnight.
  expect(eventItems()[0]!.end).toEqual(new Date(2026, 2, lastDay + 1));
});
