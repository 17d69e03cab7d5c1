/*
 * Presses the button of the date field with a picker that answers at once, and checks which time
 * of day the chosen day is given. The wanted time depends on the present time, on a value chosen
 * before, and on the bounds, which lie at 09:30 of their day.
 */
import dayjs from "dayjs";
import { Quasar } from "quasar";
import { expect, test, vi } from "vitest";
import { createApp, h, nextTick, ref } from "vue";
import { provide } from "@/registry";
import { VlPickerService } from "./picker/vl-picker.service";
import VlSelectDate from "./vl-select-date.vue";

// Without a former value the times fit a quarter of an hour added and then the next full hour:
// 10:50 becomes 11:05, then 12:00. From 22:45 that is midnight, so day 15 ends at 23:59 and day 16
// begins at 00:00. A time past the upper bound falls back to 09:30; one before the lower bound
// becomes 10:00.
test.each([
  { now: "10:20", day: 15, date: "15. 11:00" },
  { now: "10:50", day: 15, date: "15. 12:00" },
  { now: "22:44", day: 15, date: "15. 23:00" },
  { now: "22:45", day: 15, date: "15. 23:59" },
  { now: "22:45", day: 16, date: "16. 00:00" },
  { now: "10:20", before: "2030-06-20T08:30", day: 15, date: "15. 08:30" },
  { now: "10:20", before: "2030-06-20T08:30", day: undefined, date: "20. 08:30" },
  { now: "10:20", day: 16, max: 16, date: "16. 09:30" },
  { now: "10:20", before: "2030-06-15T18:00", day: 16, max: 16, date: "16. 09:30" },
  { now: "05:20", day: 16, min: 16, date: "16. 10:00" },
  { now: "10:20", day: 16, min: 16, date: "16. 11:00" },
])("at $now, day $day in the place of $before gives $date", async (given) => {
  const { now, before, day, min, max, date } = given;
  const atHalfPastNine = (day?: number) =>
    day === undefined ? undefined : { year: 2030, month: 5, day, hour: 9, minute: 30 };
  // Only Date is held still, so real timers go on running for the waiting below.
  vi.useFakeTimers({ now: new Date(`2030-06-15T${now}`), toFake: ["Date"] });
  const chosen = ref(before && new Date(before).toISOString());
  // Without a day the picker hands back the date it was shown, as if that had been confirmed.
  const selectDate = vi.fn(async (shown: unknown) => (day ? { year: 2030, month: 5, day } : shown));
  provide(VlPickerService, { selectDate: selectDate as never });
  const place = document.createElement("div");
  createApp(() =>
    h(VlSelectDate, {
      modelValue: chosen.value,
      "onUpdate:modelValue": (changed) => (chosen.value = changed),
      translationKeySetSelectedDate: "common.label.date",
      translationKeyChangeSelectedDate: "common.label.date",
      optionalMinDate: atHalfPastNine(min),
      optionalMaxDate: atHalfPastNine(max),
    }),
  )
    .use(Quasar)
    .mount(place);

  place.querySelector("button")!.click();
  await vi.waitFor(() => expect(chosen.value).toBeDefined());
  await nextTick();
  expect(dayjs(chosen.value).format("DD. HH:mm")).toBe(date);
});
