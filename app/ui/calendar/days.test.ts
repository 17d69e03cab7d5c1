/*
 * Checks that a month is filled up to whole weeks.
 */
import { afterEach, expect, test } from "vitest";
import { dateLanguage } from "@/base/language/date-locales";
import { periodOf } from "./days";

afterEach(() => {
  dateLanguage.value = "en";
});

// 1 February 2026 is a Sunday: four weeks suffice in English, while German ones, from Monday, take
// five.
test.each([
  ["en", new Date(2026, 1, 1), new Date(2026, 2, 1)],
  ["de", new Date(2026, 0, 26), new Date(2026, 2, 2)],
] as const)(
  "in %s, the weeks of a month begin on the day that is usual there",
  (language, ...days) => {
    dateLanguage.value = language;
    expect(periodOf("month", new Date(2026, 1, 10))).toEqual(days);
  },
);
