/*
 * Checks how items are cut to a row of days: first which days they touch, then how layOutRow
 * shares out the lanes when there are too few.
 */
import { expect, test } from "vitest";
import { type CalendarItem, dayKey, daysOf } from "./days";
import { layOutRow } from "./layout";

/**
 * Times without a zone are read as local time, which is also what the calendar counts its days in.
 */
const item = (start: string, end: string, allDay = false) =>
  ({ key: start, allDay, start: new Date(start), end: new Date(end) }) as CalendarItem;

test.each([
  ["at midnight", "2026-08-13T00:00", "2026-08-13T01:00", ["13"]],
  ["until midnight", "2026-08-13T23:00", "2026-08-14T00:00", ["13"]],
  ["over midnight", "2026-08-13T22:00", "2026-08-14T06:00", ["13", "14"]],
  ["without a length", "2026-08-13T00:00", "2026-08-13T00:00", ["13"]],
  ["from the month before", "2026-07-20T00:00", "2026-08-12T00:00", ["10", "11"]],
  ["of another month", "2026-07-20T00:00", "2026-07-21T00:00", []],
])("an item %s touches its days", (_name, start, end, days) => {
  // The second date is excluded, so the week ends with the 16th.
  const week = [new Date("2026-08-10T00:00"), new Date("2026-08-17T00:00")] as const;
  expect(daysOf(item(start, end), ...week).map((day) => dayKey(day).slice(8))).toEqual(days);
});

test("three weeks go through the whole row, and a crowded day says how many it leaves out", () => {
  // The minutes run from 10 to 40, so they keep two digits.
  const crowd = Array.from({ length: 31 }, (_, index) =>
    item(`2026-08-13T08:${10 + index}`, "2026-08-13T10:00"),
  );
  const fair = item("2026-08-05T00:00", "2026-08-27T00:00", true);
  const { bars, hidden } = layOutRow([...crowd, fair], new Date("2026-08-10T00:00"), 7, 4);
  expect(bars[0]).toMatchObject({
    item: fair,
    column: 0,
    length: 7,
    lane: 0,
    startsBefore: true,
    endsAfter: true,
  });
  // The 13th, column 3, has 32 items for 4 lanes and gives up its last lane. The fair takes lane
  // 0, two others take 1 and 2, and 31 - 2 = 29 stay hidden.
  expect(bars.slice(1).map(({ column, lane }) => [column, lane])).toEqual([
    [3, 1],
    [3, 2],
  ]);
  expect(hidden).toEqual([0, 0, 0, 29, 0, 0, 0]);
});
