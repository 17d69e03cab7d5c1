/*
 * Checks how RecurringEventService names, words, moves and trims repeat rules, with the app's own
 * English and Russian texts. Before each test the service is injected anew and the texts are set
 * to English; the date language is a separate setting, which the Russian test switches and puts
 * back itself. START supplies the weekday or date that a rule leaves open.
 */
import { beforeEach, expect, test } from "vitest";
import { loadDateLocale, setDateLanguage } from "@/base/language/date-locales";
import { setTable, useTables } from "@/base/language/texts";
import { forgetServices, inject } from "@/registry";
import english from "../../../public/i18n/json/ui-en.json";
import russian from "../../../public/i18n/json/ui-ru.json";
import { RecurringEventService, type RepeatVariant } from "./recurring-event.service";
import type { Recurrence } from "./series";

/** A Wednesday. */
const START = "2026-03-04T10:00";
let rules: RecurringEventService;

beforeEach(async () => {
  forgetServices();
  setTable("en", english);
  await useTables(["en"]);
  rules = inject(RecurringEventService);
});

// An end plays no part, and an interval of 0 counts as 1. One weekday is a simple choice, as are
// exactly Monday to Friday, but "MO,WE" or any interval above 1 is custom. A monthly rule without
// day or position is still simple, since its day follows from the start.
test.each<[Recurrence | undefined, RepeatVariant]>([
  [undefined, "repeat_none"],
  [{ repeat: "daily", count: 5 }, "repeat_daily"],
  [{ repeat: "weekly", weekDays: "FR", interval: 0 }, "repeat_weekly"],
  [{ repeat: "weekly", weekDays: "MO,TU,WE,TH,FR" }, "repeat_working_days"],
  [{ repeat: "weekly", weekDays: "MO,TU,WE,TH,FR", interval: 2 }, "repeat_custom"],
  [{ repeat: "weekly", weekDays: "MO,WE" }, "repeat_custom"],
  [{ repeat: "monthly" }, "repeat_monthly"],
  [{ repeat: "monthly", pos: 1, weekDays: "MO" }, "repeat_custom"],
  [{ repeat: "yearly", day: 1, month: 5, until: "2030-01-01" }, "repeat_yearly"],
  [{ repeat: "yearly", pos: 1, weekDays: "MO", month: 5 }, "repeat_custom"],
])("%o is known as %s", (rule, variant) => {
  expect(rules.getRepeatVariant(rule)).toBe(variant);
});

// An interval of 1 has wording of its own, without the number. The monthly rule that names no day
// takes the 4th from START.
test.each<[Recurrence, string]>([
  [
    { repeat: "weekly", interval: 2, weekDays: "MO,WE", until: "2025-06-30" },
    "Every 2 weeks on Monday, Wednesday until June 30, 2025",
  ],
  [{ repeat: "daily", interval: 1, count: 1 }, "daily, 1 time"],
  [{ repeat: "monthly", pos: -1, weekDays: "FR" }, "Every month on the last Friday"],
  [{ repeat: "monthly" }, "Monthly on day 4"],
  [
    { repeat: "yearly", day: 1, month: 5, interval: 3, count: 2 },
    "Every 3 years on May 1, 2 times",
  ],
])("%o reads %s", (rule, text) => {
  expect(rules.getRecurrenceText(rule, START)).toBe(text);
});

test("words agree in number, gender and case where a language has these", async () => {
  setTable("ru", russian);
  await useTables(["ru"]);
  await loadDateLocale("ru");
  setDateLanguage("ru");
  const read = (rule: Recurrence) => rules.getRecurrenceText(rule, START);
  // Russian treats 21 like 1, hence "раз", while 3 takes the "few" form, "раза". The position word
  // follows the weekday's name: "пятница" ends in -а and takes the second form, Sunday the third.
  expect(read({ repeat: "monthly", pos: -1, weekDays: "FR", count: 21 })).toBe(
    "Каждый месяц: последняя пятница, 21 раз",
  );
  expect(read({ repeat: "monthly", pos: 1, weekDays: "SU", count: 3 })).toBe(
    "Каждый месяц: первое воскресенье, 3 раза",
  );
  // Beside a day the month is declined, so "марта" and not "март".
  expect(read({ repeat: "yearly", day: 5, month: 3 })).toBe("Каждый год, 5 марта");
  // beforeEach sets only the language of the texts, so later tests would otherwise get Russian
  // dates.
  setDateLanguage("en");
});

test("a simple choice follows a new start, a rule of one's own stays", () => {
  const weekly = rules.calculateRecurringRule("repeat_weekly", START);
  expect(weekly).toEqual({ repeat: "weekly", weekDays: "WE", interval: 1 });
  // March 6 is a Friday. The rule is built afresh from its variant, so both the end and the
  // interval are gone.
  const moved = rules.getRecurrenceRule({ ...weekly!, until: "2026-05-01" }, "2026-03-06");
  expect(moved).toEqual({ repeat: "weekly", weekDays: "FR" });
  const own: Recurrence = { repeat: "daily", interval: 3, until: "2026-05-01" };
  // toBe, as a custom rule comes back as the same object and not as a copy.
  expect(rules.getRecurrenceRule(own, "2026-03-06")).toBe(own);
});

test("a series ends after its start, also when that moves", () => {
  const weekly: Recurrence = { repeat: "weekly", weekDays: "WE", interval: 1, until: "2026-03-20" };
  // moveRule lays the new weekday over the old rule, which is why interval and end survive here.
  expect(rules.moveRule(weekly, "2026-03-06")).toEqual({ ...weekly, weekDays: "FR" });
  // The old end, March 20, lies before the new start and is raised to it, which leaves the series
  // its first day.
  const later = { ...weekly, weekDays: "SA", until: "2026-03-21" };
  expect(rules.moveRule(weekly, "2026-03-21")).toEqual(later);
});

test("a rule is left with what its kind has", () => {
  const rule = { interval: 2, weekDays: "MO", day: 3, month: 4, pos: 1, until: "2026-05-01" };
  const cleared = (repeat: Recurrence["repeat"]) =>
    rules.clearUnnecessaryFields({ ...rule, repeat });
  // Day 3 pushes out both the position and its weekday. The end is dropped for every kind, so a
  // caller that wants to keep it must add it again.
  expect(cleared("monthly")).toEqual({ repeat: "monthly", day: 3, interval: 2 });
  expect(cleared("weekly")).toEqual({ repeat: "weekly", weekDays: "MO", interval: 2 });
  expect(rules.transformWeekdayMapInWeekdays({ 7: true, 1: true, 3: false })).toBe("MO,SU");
  expect(rules.transformWeekdaysInWeekdayMap("MO,SU")).toEqual({ 1: true, 7: true });
});
