/*
 * Checks that entries with unusable times move to today under a marked title, while a sound one
 * keeps its day.
 */
import { expect, test, vi } from "vitest";
import { inject, provide } from "@/registry";
import type { Calendar, CalendarEntry } from "./calendar";
import { CalendarCacheService } from "./calendar-cache.service";
import { CalendarEntriesService } from "./calendar-entries.service";

test("a damaged entry shows today, and the others stand where they are", () => {
  // Months count from 0, so today is 3 March, the day expected for both repaired entries.
  vi.useFakeTimers({ now: new Date(2026, 2, 3, 12) });
  provide(CalendarCacheService, { nameOf: () => "Company", mayWrite: () => true });
  const sound = {
    entryId: "e1",
    isAllDay: true,
    names: { en: "Fair" },
  } as unknown as CalendarEntry;
  sound.start = "2026-03-10T00:00:00.000Z";
  sound.end = "2026-03-11T00:00:00.000Z";
  // A missing start and the end "soon" both parse to NaN, which fails the start-before-end
  // comparison.
  const entries = [
    sound,
    { ...sound, entryId: "e2", start: undefined },
    { ...sound, entryId: "e3", isAllDay: false, end: "soon" },
  ] as CalendarEntry[];
  const calendar = { id: "c1", types: [], entries } as unknown as Calendar;
  const items = inject(CalendarEntriesService).itemsBetween(
    [calendar],
    new Date(2026, 2, 1),
    new Date(2026, 3, 1),
  );
  // Items keep the order of the entries, so 10 comes before 3.
  expect(items.map(({ start, title }) => `${start.getDate()} ${title}`)).toEqual([
    "10 Fair",
    "3 ERROR Fair",
    "3 ERROR Fair",
  ]);
});
