/*
 * Runs moveExceptions on one left-out day per case, after day `from` of the series was dragged to
 * `to`.
 */
import { expect, test } from "vitest";
import { moveExceptions } from "./moved-days";
import type { Recurrence } from "./series";

// Over the end of a month, the drag is two days, but May 30 plus two is June 1, which the rule
// does not name; the next step tried, three days, gives June 2. In the case after that, no day
// within a week of May 1 is a 31st, so the plain step of one day stands.
test.each<[string, Recurrence, from: string, to: string, before: string, after: string]>([
  [
    "to an earlier day",
    { repeat: "weekly" },
    "2026-03-08",
    "2026-03-02",
    "2026-03-15",
    "2026-03-09",
  ],
  [
    "to the other week",
    { repeat: "weekly", interval: 2 },
    "2026-03-03",
    "2026-03-10",
    "2026-03-17",
    "2026-03-24",
  ],
  [
    "by a day, of every day",
    { repeat: "daily" },
    "2026-03-03",
    "2026-03-04",
    "2026-03-10",
    "2026-03-10",
  ],
  [
    "nowhere, when only the rule is another one",
    { repeat: "monthly", day: 3 },
    "2026-03-03",
    "2026-03-03",
    "2026-04-07",
    "2026-04-07",
  ],
  [
    "over the end of a month",
    { repeat: "monthly", day: 2 },
    "2026-04-30",
    "2026-05-02",
    "2026-05-30",
    "2026-06-02",
  ],
  [
    "to a day that a month lacks",
    { repeat: "monthly", day: 31 },
    "2026-03-30",
    "2026-03-31",
    "2026-04-30",
    "2026-05-01",
  ],
  [
    "to another weekday of months",
    { repeat: "monthly", pos: 1, weekDays: "TU" },
    "2026-09-07",
    "2026-09-01",
    "2026-10-05",
    "2026-10-06",
  ],
])("what a series leaves out moves along: %s", (_name, rule, from, to, before, after) => {
  expect(moveExceptions([before], rule, from, to)).toEqual([after]);
});
