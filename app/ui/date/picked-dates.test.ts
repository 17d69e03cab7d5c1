/*
 * Tests the arithmetic of starts and ends, and the two services that put picked days and times
 * into a poll's dates. The picker is mocked: pick sets the time it answers, selectDates the days.
 * Editing a time changes the date objects in place, so a test looks at the same objects again
 * after each step.
 */
import dayjs from "dayjs";
import { beforeEach, expect, test, vi } from "vitest";
import { Config } from "@/config";
import { inject, provide } from "@/registry";
import { moveEndDateRelativeToDuration, toggleAllDay } from "./date-span";
import { VlPickerService } from "./picker/vl-picker.service";
import { type ServerDate, type TimeOfDay, toDate } from "./server-date";
import { type PossibleEventDate, VlAddDateService } from "./vl-add-date.service";
import { VlAddTimeService } from "./vl-add-time.service";

const selectTime = vi.fn<VlPickerService["selectTime"]>();
const selectDates = vi.fn<VlPickerService["selectDates"]>();

beforeEach(() => {
  provide(VlPickerService, { selectTime, selectDates });
  vi.spyOn(Config, "IsBuildTargetBrowser", "get").mockReturnValue(false);
});

/** A date in January 2030: "5", "5 18:30". */
function on(text: string): ServerDate {
  // "5 18:30" gives day 5, hour 18 and minute 30. "5" gives no hour at all, which makes it a whole
  // day.
  const [day = 0, hour, minute] = text.split(/[ :]/).map(Number);
  return { year: 2030, month: 0, day, ...(hour === undefined ? {} : { hour, minute }) };
}
function span([start, end]: readonly [start: string, end: string]): PossibleEventDate {
  return { date: on(start), end: on(end) };
}
function pick(text?: string): void {
  const [hour = 0, minute = 0] = text?.split(":").map(Number) ?? [];
  selectTime.mockResolvedValue(text ? { hour, minute } : undefined);
}

// One whole day has length 0 and so gets 60 minutes from nine. From the 5th to the 7th are 2880
// minutes, which are kept and lead to nine on the 7th.
test.each<[name: string, from: [string, string], to: [string, string]]>([
  ["one day", ["5", "5"], ["5 9:0", "5 10:0"]],
  ["several days", ["5", "7"], ["5 9:0", "7 9:0"]],
  ["a time", ["5 10:0", "5 11:30"], ["5", "5"]],
])("all-day switches: %s", (_, from, to) => {
  const changed = span(from);
  toggleAllDay(changed.date, changed.end);
  expect(changed).toEqual(span(to));
});

test("an end moves over midnight, and a whole day stays one when the clocks change", () => {
  const end = on("5");
  moveEndDateRelativeToDuration(on("5 23:30"), end, 60);
  expect(end).toEqual(on("6 0:30"));

  vi.stubEnv("TZ", "Europe/Berlin");
  const dayOf25Hours: ServerDate = { year: 2030, month: 9, day: 27 };
  // Shows that the time zone is in force: 24 hours after midnight it is still the 27th, at 23:00.
  // The 1440 minutes below count on the wall and reach the 28th. The end also has to lose the 0:30
  // it got above.
  expect(dayjs(toDate(dayOf25Hours)).add(24, "hour").date()).toBe(27);
  moveEndDateRelativeToDuration(dayOf25Hours, end, 1440);
  expect(end).toEqual({ ...dayOf25Hours, day: 28 });
});

// After 22:30 the next full hour is 23. After 23:15 the day has none left, so nine is suggested,
// as it is without any end time.
test.each([
  { ends: ["5 22:30"], suggested: 23 },
  { ends: ["5 12:0", "5 23:15"], suggested: 9 },
  { ends: [], suggested: 9 },
  { ends: ["5"], suggested: 9 },
])("a further time after $ends begins at $suggested", async ({ ends, suggested }) => {
  const times = inject(VlAddTimeService);
  const dates = ends.map((end) => span(["5 8:0", end]));
  pick("8:00");
  // Each date here begins at 8:00, so picking 8:00 again answers undefined. Only an empty list
  // takes it.
  expect(await times.addTime(dates)).toEqual(dates.length ? undefined : { hour: 8, minute: 0 });
  expect(selectTime).toHaveBeenLastCalledWith({ hour: suggested, minute: 0 }, expect.anything());

  vi.spyOn(Config, "IsBuildTargetBrowser", "get").mockReturnValue(true);
  expect(await times.addTime(dates)).toEqual<TimeOfDay>({ hour: suggested, minute: 0 });
});

test("a start takes its end along, and no end comes before its start", async () => {
  const times = inject(VlAddTimeService);
  const edited = span(["5 10:0", "5 12:0"]);
  pick("15:00");
  await times.addOrEditStartTimeForSelectedDate(edited.date, edited.end);
  expect(edited).toEqual(span(["5 15:0", "5 17:0"]));
  // An end equal to the start is refused like an earlier one, and no answer changes nothing.
  for (const tooEarly of ["14:00", "15:00", undefined]) {
    pick(tooEarly);
    await times.addOrEditEndTimeForSelectedDate(edited.date, edited.end);
  }
  expect(edited).toEqual(span(["5 15:0", "5 17:0"]));
  pick("16:00");
  await times.addOrEditEndTimeForSelectedDate(edited.date, edited.end);
  expect(edited).toEqual(span(["5 15:0", "5 16:0"]));
});

test("no two dates of a poll begin and end alike", async () => {
  const times = inject(VlAddTimeService);
  const [first, second, wholeDay] = [
    span(["5 9:0", "5 10:0"]),
    span(["5 12:0", "5 13:0"]),
    span(["5", "5"]),
  ] as const;
  const dates = [first, second, wholeDay];
  pick("9:00");
  // Both dates would become 9:00 to 10:00, which the first one already is, so neither changes.
  await times.addOrEditStartTimeForSelectedDate(second.date, second.end, dates);
  await times.addOrEditStartTimeForSelectedDate(wholeDay.date, wholeDay.end, dates);
  expect([second, wholeDay]).toEqual([span(["5 12:0", "5 13:0"]), span(["5", "5"])]);

  pick("11:00");
  await times.addOrEditStartTimeForSelectedDate(wholeDay.date, wholeDay.end, dates);
  expect(wholeDay).toEqual(span(["5 11:0", "5 12:0"]));
  second.date = on("5 11:0");
  pick("12:00");
  await times.addOrEditEndTimeForSelectedDate(second.date, second.end, dates);
  expect(second.end).toEqual(on("5 13:0"));
});

test("days that stay marked in the calendar keep their dates, in order", async () => {
  const dates = inject(VlAddDateService);
  const [late, early, other] = [
    span(["5 18:0", "5 19:0"]),
    span(["5 9:0", "5 10:0"]),
    span(["6", "6"]),
  ] as const;
  // The 5th is answered twice but has to count once, or its two dates would be doubled. The 6th is
  // no longer marked and drops out; the 7th is new and becomes a whole day.
  selectDates.mockResolvedValue([on("7"), late.date, early.date]);
  const marked = await dates.addDate([late, other, early]);
  expect(marked).toEqual([early, late, span(["7", "7"])]);

  const more = dates.addNewDate(marked, { date: on("5") });
  // A whole day sorts as 23:59:59, so it follows 18:00 on the 5th and precedes the 7th.
  expect(more.map(({ date }) => date)).toEqual([early.date, late.date, on("5"), on("7")]);
  expect(dates.getPossibleEventDateListForDay(more, on("5"))).toHaveLength(3);
  selectDates.mockResolvedValue([]);
  expect(await dates.addDate(more)).toEqual([]);
});
