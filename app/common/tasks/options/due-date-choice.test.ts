/*
 * Checks how a chosen day and time become a stored moment with its reminder, how a series follows
 * its date, and which fields count as changed. Berlin time is set where moments are compared, as
 * the expected UTC values depend on it.
 */
import { expect, test, vi } from "vitest";
import type { EditableTask } from "../task";
import { DueDateChoice } from "./due-date-choice";

const minutes = ({ reminder }: EditableTask) =>
  reminder?.times.map(({ relativeMinutesBefore }) => relativeMinutesBefore);

// Months count from zero, so month 2 is March. A whole day ends at the next midnight: 23:00 UTC on
// the 5th, but 22:00 on the 29th, when summer time has begun. Midnight as a time gives the same
// moment as the whole day.
test.each([
  ["a whole day", { month: 2, day: 5 }, undefined, "2026-03-05T23:00:00.000Z", 900],
  ["the day when clocks change", { month: 2, day: 29 }, undefined, "2026-03-29T22:00:00.000Z", 900],
  ["a time", { month: 2, day: 5 }, { hour: 14, minute: 0 }, "2026-03-05T13:00:00.000Z", 0],
  ["midnight", { month: 2, day: 5 }, { hour: 0, minute: 0 }, "2026-03-05T23:00:00.000Z", 900],
])("%s is stored as a moment, with its reminder", (_, day, time, dueDate, reminder) => {
  vi.stubEnv("TZ", "Europe/Berlin");
  const choice = new DueDateChoice({});
  choice.day = { year: 2026, ...day };
  if (time) choice.setTime(time);
  expect(choice.changes.dueDate).toBe(dueDate);
  expect(minutes(choice.changes)).toEqual([reminder]);
});

test("a series moves with its date", () => {
  const recurring = { repeat: "weekly", weekDays: "TH", until: "2026-04-02" } as const;
  const choice = new DueDateChoice({ dueDate: "2026-03-05T23:00:00.000Z", recurring });
  // Moves from Thursday to Monday, so the weekday of the rule has to change while its end stays.
  choice.moveTo({ year: 2026, month: 2, day: 9 });
  expect(choice.changes.recurring).toEqual({ ...recurring, weekDays: "MO" });
});

test("only what was set counts: others may have set the rest; a time that comes or goes renews reminders", () => {
  vi.stubEnv("TZ", "Europe/Berlin");
  vi.useFakeTimers({ now: new Date("2026-03-01T09:20:00+01:00") });
  const reminder = { times: [{ relativeMinutesBefore: 2340 }] };
  const choice = new DueDateChoice({ dueDate: "2026-03-05T23:00:00.000Z", reminder });
  expect(choice).toMatchObject({ day: { month: 2, day: 5 }, time: undefined });
  expect(choice.changes).toEqual({});
  choice.day = { year: 2026, month: 2, day: 12 };
  expect(choice.changes).toEqual({ dueDate: "2026-03-12T23:00:00.000Z" });
  choice.addTime();
  // It is 09:20 in Berlin, so the next full hour is 10:00, which is 09:00 UTC.
  expect(choice.changes.dueDate).toBe("2026-03-12T09:00:00.000Z");
  expect(minutes(choice.changes)).toEqual([0]);
  choice.clearTime();
  // The standard 900 comes back, not the 2340 the task had at first.
  expect(minutes(choice.changes)).toEqual([900]);
});
