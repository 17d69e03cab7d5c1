/*
 * Checks which bounds the time range dialog gives the date picker and which moments it hands over
 * when it is done. The clock stands at 15 June 2030, 14:07:30, and the picker is a mock whose
 * answer is queued before each edit. Bounds are read from the last picker call, the outcome from
 * the last call of close.
 */
import dayjs from "dayjs";
import { beforeEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { VlPickerService } from "@/ui/date/picker/vl-picker.service";
import type { ServerDate } from "@/ui/date/server-date";
import {
  ChooseCustomTimeRangeController,
  type CustomTimeRangeParameters,
} from "./choose-custom-time-range.controller";

const selectDate = vi.fn();
const close = vi.fn();
const click = new Event("click");
/**
 * Months count from 0, so 5 is June. An edit takes over only year, month and day, which is why
 * edited dates still say 14:07.
 */
const june = (day: number): ServerDate => ({ year: 2030, month: 5, day });

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2030, 5, 15, 14, 7, 30) });
  provide(VlPickerService, { selectDate });
  close.mockClear();
});

function open(parameters: Partial<CustomTimeRangeParameters> = {}) {
  const title = "common.label.date";
  return new ChooseCustomTimeRangeController(
    { titleAsTranslationKey: title, ...parameters },
    close,
  );
}

const result = () =>
  Object.values(close.mock.lastCall![0]).map((date) =>
    dayjs(date as string).format("DD.MM. HH:mm"),
  );

test("a range is the last 30 days at first, and neither date passes the other", async () => {
  const range = open({ maxDateOfStartDate: dayjs() });
  range.done();
  expect(result()).toEqual(["16.05. 14:07", "15.06. 14:07"]);

  selectDate.mockResolvedValueOnce(june(10));
  await range.editEndDate(click);
  // The lower bound is the start date object itself. The next edit changes it in place, so it has
  // to be compared before that.
  expect(selectDate.mock.lastCall![1]).toMatchObject({
    min: { month: 4, day: 16 },
    max: june(15),
  });
  selectDate.mockResolvedValueOnce(june(2));
  await range.editStartDate(click);
  expect(selectDate.mock.lastCall![1]).toMatchObject({ min: undefined, max: june(10) });
  range.done();
  expect(result()).toEqual(["02.06. 14:07", "10.06. 14:07"]);
});

test("a moment to come is taken only while it is one", async () => {
  const now = dayjs();
  const startDate = now.add(1, "hour").startOf("hour");
  const moment = open({
    startDate,
    minDateOfStartDate: now,
    maxDateOfStartDate: now.add(2, "year"),
    showTimePicker: true,
  });
  selectDate.mockResolvedValueOnce(june(15));
  await moment.editStartDate(click);
  expect(selectDate.mock.lastCall![1]).toMatchObject({ max: { year: 2032 } });

  // At 14:07:30 the minute 14:07 has already begun, so done() closes nothing, while 14:08 is still
  // ahead.
  moment.startDate = { ...june(15), hour: 14, minute: 7 };
  expect(moment.isOver).toBe(true);
  moment.done();
  expect(close).not.toHaveBeenCalled();

  moment.startDate = { ...june(15), hour: 14, minute: 8 };
  moment.done();
  expect(result()[0]).toBe("15.06. 14:08");
});
