/*
 * Checks absenceAt and isOffDuty against fixed moments in one week of December 2026, and then on
 * the days when the clocks change. The table covers how pause, weekly hours and availableUntil
 * work together. The last two tests cover schedules without any hours and local time.
 */
import dayjs from "dayjs";
import { expect, test, vi } from "vitest";
import { absenceAt, isOffDuty } from "./absence";
import type { PresenceSchedule } from "./user";

/**
 * Full hours only. An end that is not after the start falls on the next day: 22 to 6 is a night
 * shift, 0 to 0 a whole day.
 */
const hours = (from: number, until: number) => ({
  from: { hour: from, minute: 0 },
  until: { hour: until, minute: 0 },
});
/**
 * Saturday and Sunday are left out, so they count as days without hours.
 */
const week = (day = hours(8, 17)): PresenceSchedule => ({
  monday: day,
  tuesday: day,
  wednesday: day,
  thursday: day,
  friday: day,
});

// 21 December 2026 is a Monday.
const at = (day: number, time: string) => `2026-12-${day}T${time}:00`;
/**
 * Days of the month, to be handed to at.
 */
const WEDNESDAY = 23;
const FRIDAY = 25;

// In a row, until is the expected end of an absence, and next the coming change for somebody who
// is there; a row with neither expects no change at all. After work on Friday the search passes
// over the weekend and ends on Monday the 28th at 08:00.
test.each([
  { name: "no settings", now: at(21, "10:00") },
  {
    name: "after work on Friday",
    schedule: week(),
    now: at(FRIDAY, "18:00"),
    until: at(28, "08:00"),
  },
  { name: "early in the morning", schedule: week(), now: at(23, "06:30"), until: at(23, "08:00") },
  { name: "at work", schedule: week(), now: at(WEDNESDAY, "10:00"), next: at(WEDNESDAY, "17:00") },
  { name: "pause", pause: at(21, "15:00"), now: at(21, "14:00"), until: at(21, "15:00") },
  { name: "pause that has ended", pause: at(21, "13:00"), now: at(21, "14:00") },
  {
    name: "pause into working hours",
    schedule: week(),
    pause: at(WEDNESDAY, "09:00"),
    now: at(WEDNESDAY, "07:00"),
    until: at(WEDNESDAY, "09:00"),
  },
  {
    name: "pause that ends before work",
    schedule: week(hours(10, 17)),
    pause: at(WEDNESDAY, "09:00"),
    now: at(WEDNESDAY, "07:00"),
    until: at(WEDNESDAY, "10:00"),
  },
  {
    name: "only Sundays, on a Monday",
    schedule: { sunday: hours(0, 0) },
    now: at(21, "10:00"),
    until: at(27, "00:00"),
  },
  {
    name: "only Sundays, on a Sunday",
    schedule: { sunday: hours(0, 0) },
    now: at(27, "22:00"),
    next: at(28, "00:00"),
  },
  {
    name: "night shift, before midnight",
    schedule: week(hours(22, 6)),
    now: at(WEDNESDAY, "23:00"),
    next: at(24, "06:00"),
  },
  {
    name: "night shift, after midnight",
    schedule: week(hours(22, 6)),
    now: at(24, "01:00"),
    next: at(24, "06:00"),
  },
  {
    name: "a day off without hours",
    schedule: { ...week(), wednesday: {} as never },
    now: at(WEDNESDAY, "10:00"),
    until: at(24, "08:00"),
  },
  {
    name: "pause ended by hand in the evening",
    schedule: { ...week(), availableUntil: at(22, "00:00") },
    now: at(21, "19:00"),
    next: at(22, "00:00"),
  },
])("$name", ({ schedule, pause, now, until, next }) => {
  // A pause moves the moment at which the schedule is asked. One until 09:00 with work from 10:00
  // gives 10:00; with work from 08:00 it gives 09:00.
  const absence = absenceAt({ schedule, pause: pause ? { until: pause } : undefined }, dayjs(now));
  // Times are read and formatted without an offset, both in local time, so the table holds in any
  // time zone.
  expect(absence.until?.format("YYYY-MM-DDTHH:mm:ss")).toBe(until);
  expect(absence.nextChange?.format("YYYY-MM-DDTHH:mm:ss")).toBe(until ?? next);
});

test("who has no hours on any day is not absent, and hears nothing", () => {
  const never = { monday: null, sunday: null };
  const now = dayjs(at(21, "10:00"));
  expect(absenceAt({ schedule: never }, now).until).toBeUndefined();
  const isSilent = (schedule: PresenceSchedule) => isOffDuty({ schedule }, now);
  // An empty schedule names no day and so doesn't count as one without hours; the full week is at
  // work on Monday at 10:00.
  expect([isSilent(never), isSilent({}), isSilent(week())]).toEqual([true, false, false]);
  // A moment in availableUntil that is still to come outweighs the missing hours.
  expect(isSilent({ ...never, availableUntil: at(22, "00:00") })).toBe(false);
});

test("where the clocks change, the hours of that day are those on the wall", () => {
  vi.stubEnv("TZ", "Europe/Berlin");
  // Both dates are Sundays, so the weekend needs hours as well.
  const everyDay = (span: ReturnType<typeof hours>) => ({
    ...week(span),
    saturday: span,
    sunday: span,
  });
  const until = (span: ReturnType<typeof hours>, now: string) =>
    absenceAt({ schedule: everyDay(span) }, dayjs(now)).nextChange?.toISOString();
  // It is 01:30 in Berlin, before the clocks go forward. 08:00 is then two hours ahead of UTC,
  // hence 06:00Z; eight hours counted from midnight would give 07:00Z.
  expect(until(hours(8, 18), "2027-03-28T00:30:00Z")).toBe("2027-03-28T06:00:00.000Z");
  expect(until(hours(8, 18), "2026-10-25T00:30:00Z")).toBe("2026-10-25T07:00:00.000Z");
  // The shift began on Saturday at 22:00 and ends at 06:00 summer time, an hour less than on other
  // nights.
  expect(until(hours(22, 6), "2027-03-28T00:30:00Z")).toBe("2027-03-28T04:00:00.000Z");
});
