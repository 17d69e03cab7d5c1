import { expect, test } from "vitest";
import { alignWithRule, occurrencesOf, spanOf, timesOf } from "./entry-times";

test("whole days are stored from midnight to midnight in UTC, and end on their last day", () => {
  const times = {
    isAllDay: true,
    start: "2026-03-03T00:00:00.000Z",
    end: "2026-03-05T00:00:00.000Z",
  };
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

test("an entry begins on the first day of its rule", () => {
  const wednesday = { isAllDay: false, start: "2026-03-04T09:00Z", end: "2026-03-04T10:00Z" };
  const aligned = alignWithRule({ ...wednesday, recurring: { repeat: "weekly", weekDays: "MO" } });
  expect(aligned.start).toBe("2026-03-09T09:00:00.000Z");
  expect(occurrencesOf(aligned, new Date("2026-03-01"), new Date("2026-03-15"))).toHaveLength(1);
});

test("a series that would end before its first day has that day", () => {
  const wednesday = { isAllDay: false, start: "2026-03-04T09:00Z", end: "2026-03-04T10:00Z" };
  const recurring = { repeat: "weekly", weekDays: "MO", until: "2026-03-05" } as const;
  const aligned = alignWithRule({ ...wednesday, recurring });
  const shown = occurrencesOf(aligned, new Date("2026-03-01"), new Date("2026-04-01"));
  expect(shown.map(({ day }) => day)).toEqual(["2026-03-09"]);
});
