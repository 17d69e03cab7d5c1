/*
 * Compares the texts of the date service with fixed wordings while the clock is held at Tuesday, 5
 * March 2024, 14:07. English is set up anew before each test, so a test may switch the language or
 * move the clock without the next one noticing. The tables are the ones in the public folder, so a
 * changed wording there can fail a test here.
 */
import dayjs from "dayjs";
import { beforeEach, expect, test, vi } from "vitest";
import { loadDateLocale, setDateLanguage } from "@/base/language/date-locales";
import { setTable, useTables } from "@/base/language/texts";
import { inject } from "@/registry";
import german from "../../../public/i18n/json/ui-de.json";
import english from "../../../public/i18n/json/ui-en.json";
import { VlDateFormatService } from "./vl-date-format.service";

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 14, 7) });
  await show("en");
});

async function show(language: "en" | "de"): Promise<void> {
  setTable(language, language === "en" ? english : german);
  await loadDateLocale(language);
  await useTables([language]);
  // Comes last, when the locale is loaded: dayjs falls back to another language for a locale that
  // it does not have.
  setDateLanguage(language);
}

test("the year shows when it is another one, and when it is asked for", async () => {
  const dates = inject(VlDateFormatService);
  expect(dates.formatDate(new Date())).toBe("Tue, 5th Mar");
  expect(dates.formatDate(new Date(2023, 11, 31))).toBe("Sun, 31st Dec '23");
  expect(dates.formatDateShort({ year: 2024, month: 0, day: 2 }, { withYear: true })).toBe(
    "2nd Jan '24",
  );
  // The long form names a year only when asked, even where it is not the present one.
  expect(dates.formatDateLong(new Date(2023, 11, 31))).toBe("Sunday, 31st December");
  expect(dates.formatDateAndTime(new Date())).toBe("Tue, 5th Mar 2:07 PM");
  vi.setSystemTime(new Date(2025, 0, 1));
  // Setting the system time fires no timers. A minute has to pass for a clock that ticks by timer
  // to notice the new year.
  vi.advanceTimersByTime(60_000);
  expect(dates.formatDate(new Date(2024, 2, 5))).toBe("Tue, 5th Mar '24");

  await show("de");
  expect(dates.formatTime(new Date(2024, 2, 5, 14, 7))).toBe("14:07");
});

test("no time shows as nothing, not as the present one", () => {
  const dates = inject(VlDateFormatService);
  // dayjs reads undefined as now, which would come out as "2:07 PM" here.
  expect(dates.formatTime(undefined)).toBe("");
});

// Six days either way still go by the name of the weekday: 11 March is "Monday", 28 February "Last
// Wednesday". The seventh day back would be a Tuesday like today, and is written as a date.
test.each([
  [0, "today at 2:07 PM", "Today"],
  [1, "tomorrow at 2:07 PM", "Tomorrow"],
  [6, "Monday at 2:07 PM", "Monday"],
  [-1, "yesterday at 2:07 PM", "Yesterday"],
  [-6, "last Wednesday at 2:07 PM", "Last Wednesday"],
  [-7, "02/27/2024 2:07 PM", "Tue, 27th Feb 2024"],
])("%i days from now", (days, withTime, withoutTime) => {
  const dates = inject(VlDateFormatService);
  const date = dayjs().add(days, "day");
  expect(dates.formatAsCalendarWithTime(date)).toBe(withTime);
  expect(dates.formatAsCalendarWithoutTime(date)).toBe(withoutTime);
});

test("lengths and distances in time", async () => {
  const dates = inject(VlDateFormatService);
  // The sign is dropped and the largest unit that fits is taken: -90 becomes 90, and 90 / 60 gives
  // 1.5 hours.
  expect([45, 60, -90, 1440].map((minutes) => dates.humanizeExactly(minutes))).toEqual([
    "45 minutes",
    "1 hour",
    "1.5 hours",
    "1 day",
  ]);
  expect(dates.formatTimeAgo(dayjs().subtract(100, "minute"))).toBe("2 hours ago");
  // A time ahead of the clock is cut to now; otherwise this would read "in a few seconds".
  expect(dates.formatTimeAgo(dayjs().add(20, "second"))).toBe("a few seconds ago");
  await show("de");
  expect(dates.humanizeExactly(90)).toBe("1,5 Stunden");
});

test.each([
  ["cs", "čt 3. 12. | čtvrtek 3. prosince | 3. 12. 2026"],
  ["es", "jue, 3 dic | jueves, 3 de diciembre | 3 dic 2026"],
  ["pl", "czw., 3 gru | czwartek, 3 grudnia | 3 gru 2026"],
  ["uk", "чт, 3 груд. | четвер, 3 грудня | 3 груд. 2026 р."],
] as const)("days in words are written as in %s", (language, wanted) => {
  // The day lies in the year that is now, so formatDate leaves the year out, while "ll" names it
  // regardless.
  vi.setSystemTime(new Date(2026, 11, 3));
  vi.advanceTimersByTime(60_000);
  setDateLanguage(language);
  const dates = inject(VlDateFormatService);
  const day = new Date(2026, 11, 3, 14, 7);
  const written = [dates.formatDate(day), dates.formatDateLong(day), dates.format(day, "ll")];
  expect(written.join(" | ")).toBe(wanted);
});
