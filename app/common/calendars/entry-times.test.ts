/*
 * Checks how chosen days and rules turn into stored entries and back again. The cases follow an
 * entry from its span to its stored times, a series from the clocks of its author to those of
 * Berlin, and a dragged series to its new last day. Expected values are written out by hand, so a
 * change in the reckoning shows up as another date or weekday.
 */
import dayjs from "dayjs";
import { expect, test, vi } from "vitest";
import type { Recurrence } from "@/common/recurrence/series";
import { toServerDate } from "@/ui/date/server-date";
import { draggedSeries, occurrencesOf, ownRule, seriesOf, spanOf, timesOf } from "./entry-times";

test("whole days are stored from midnight to midnight in UTC, and end on their last day", () => {
  const times = {
    isAllDay: true,
    start: "2026-03-03T00:00:00.000Z",
    end: "2026-03-05T00:00:00.000Z",
  };
  // Months count from 0 here, so month 2 is March. The stored end is midnight on the 5th, which
  // makes the 4th the last day.
  const span = {
    start: { year: 2026, month: 2, day: 3 },
    end: { year: 2026, month: 2, day: 4 },
  };
  expect(spanOf(times)).toEqual(span);
  expect(timesOf(span)).toEqual(times);
  // Other clients have stored midnight in Berlin.
  expect(spanOf({ isAllDay: true, start: "2024-04-30T22:00Z", end: "2024-05-01T22:00Z" })).toEqual({
    start: { year: 2024, month: 4, day: 1 },
    end: { year: 2024, month: 4, day: 1 },
  });
});

test.each<[zone: string, chosen: string, rule: Recurrence, stored: Recurrence]>([
  [
    "America/New_York",
    "2026-12-25T23:00",
    { repeat: "weekly", weekDays: "FR", until: "2027-01-29" },
    { repeat: "weekly", weekDays: "SA", until: "2027-01-30" },
  ],
  [
    "America/New_York",
    "2026-12-31T23:00",
    { repeat: "yearly", day: 31, month: 12 },
    { repeat: "yearly", day: 1, month: 1 },
  ],
  [
    "America/New_York",
    "2026-12-25T22:00",
    { repeat: "monthly", pos: -1, weekDays: "FR" },
    { repeat: "monthly", pos: -1, weekDays: "SA" },
  ],
  [
    "Australia/Sydney",
    "2026-12-14T09:00",
    { repeat: "monthly", pos: 2, weekDays: "MO" },
    { repeat: "monthly", pos: 2, weekDays: "SU" },
  ],
  [
    "Australia/Sydney",
    "2026-12-28T09:00",
    { repeat: "weekly", weekDays: "MO,TH" },
    { repeat: "weekly", weekDays: "WE,SU" },
  ],
  [
    "Europe/Berlin",
    "2026-12-25T23:00",
    { repeat: "monthly", day: 25 },
    { repeat: "monthly", day: 25 },
  ],
])("in %s, a series begins at %s as it was chosen", (zone, chosen, rule, stored) => {
  // This has to come before any date is made: the chosen text names no zone and is read on the
  // local clock. In the first case, Friday 23:00 in New York is Saturday 05:00 in Berlin, so FR is
  // stored as SA and the last day moves from the 29th to the 30th.
  vi.stubEnv("TZ", zone);
  const start = toServerDate(dayjs(chosen));
  const series = seriesOf({ start, end: { ...start, minute: 30 } }, rule);
  expect(series.recurring).toEqual(stored);
  // The window holds every chosen start, so the first occurrence must be that very instant,
  // although the stored rule may name another weekday.
  const [first] = occurrencesOf(series, new Date("2026-12-01"), new Date("2027-03-01"));
  expect(first!.start).toEqual(new Date(chosen));
  // The way back: read in the zone of its author, the stored rule is the chosen one again.
  expect(ownRule(series.recurring, series)).toEqual(rule);
});

test("an entry begins on the first day of its rule", () => {
  const wednesday = { year: 2026, month: 2, day: 4 };
  const span = { start: wednesday, end: wednesday };
  const series = seriesOf(span, { repeat: "weekly", weekDays: "MO" });
  // 4 March 2026 is a Wednesday, and the first Monday after it is the 9th.
  expect(series.start).toBe("2026-03-09T00:00:00.000Z");
  // One that would end before has this one day.
  const short = seriesOf(span, { repeat: "weekly", weekDays: "MO", until: "2026-03-05" });
  // The rule ends on the 5th, before its first Monday. Its end is therefore moved to the 9th,
  // which leaves exactly one day.
  const shown = occurrencesOf(short, new Date("2026-03-01"), new Date("2026-04-01"));
  expect(shown.map(({ day }) => day)).toEqual(["2026-03-09"]);
});

// The number of days decides the new end. In the first case the 28th of February, March and April
// are three days; begun on 1 March, the third is 1 May.
test.each<[string, Recurrence, from: string, to: string, until: string]>([
  [
    "over the end of a month",
    { repeat: "monthly", day: 28, until: "2026-04-28" },
    "2026-02-28",
    "2026-03-01",
    "2026-05-01",
  ],
  [
    "back to a longer month",
    { repeat: "monthly", day: 1, until: "2027-03-01" },
    "2026-06-01",
    "2026-05-28",
    "2027-02-28",
  ],
  [
    "to another week of months",
    { repeat: "monthly", pos: 2, weekDays: "WE", until: "2026-04-08" },
    "2026-03-11",
    "2026-03-19",
    "2026-04-16",
  ],
  [
    "with one of its weekdays",
    { repeat: "weekly", weekDays: "MO,TH", until: "2026-04-09" },
    "2026-03-05",
    "2026-03-06",
    "2026-04-10",
  ],
  [
    "that others have made to last for ever",
    { repeat: "daily", until: "9999-12-31" },
    "2026-06-01",
    "2026-06-02",
    "9999-12-31",
  ],
])("a dragged series ends with its last date: %s", (_name, rule, from, to, until) => {
  // Start and end are the same midnight here. The span never ends before its first day, so this
  // counts as one whole day.
  const on = (day: string) => ({ isAllDay: true, start: `${day}T00:00Z`, end: `${day}T00:00Z` });
  expect(draggedSeries(on(from), on(to), rule).recurring!.until).toBe(until);
});
