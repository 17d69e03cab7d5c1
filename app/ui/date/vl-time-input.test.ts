/*
 * Types keys into the time input as a person would, one at a time into whichever field has the
 * focus, and checks the time that comes out and where the focus ends up. The parent holds the
 * value and passes each change back in, so every key meets the state that the one before it has
 * left.
 */
import { expect, test } from "vitest";
import { createApp, h, nextTick, ref } from "vue";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { provide } from "@/registry";
import type { ServerDate } from "./server-date";
import VlTimeInput from "./vl-time-input.vue";

function show(start: Partial<ServerDate>, is24Hour: boolean) {
  provide(VlLanguageService, { is24Hour: () => is24Hour });
  const time = ref(start);
  // Only an element that is in the document can take the focus. Pages of former cases stay in the
  // body, which is why the fields are sought within this page.
  const page = document.body.appendChild(document.createElement("div"));
  createApp(() =>
    h(VlTimeInput, {
      modelValue: time.value,
      "onUpdate:modelValue": (value: typeof start) => (time.value = value),
    }),
  ).mount(page);
  const fields = [...page.querySelectorAll("input")];
  fields[0]!.focus();
  return { time, fields };
}

/** Types into whichever field has the focus: what it held was selected, and goes. */
async function type(keys: string): Promise<void> {
  for (const key of keys) {
    // Looked up anew for each key, since the key before may have moved the focus on.
    const field = document.activeElement as HTMLInputElement;
    field.value = key;
    field.dispatchEvent(new Event("input"));
    // The new value and the focus must settle before the next key.
    await nextTick();
  }
}

// A digit that cannot complete the number starts a new one: "25" is no hour, so 5 replaces 2, and
// in "9730" the minute goes from 07 to 03 to 30. By the twelve-hour clock 2 is an hour by itself,
// so "230p" is 14:30, yet 14 is still taken as typed. Minutes that no key reaches stay at 05.
test.each([
  { keys: "1", time: "01:05", focus: "hour" },
  { keys: "17", time: "17:05", focus: "minute" },
  { keys: "25", time: "05:05", focus: "minute" },
  { keys: "7", time: "07:05", focus: "minute" },
  { keys: "x", time: "00:05", focus: "hour" },
  { keys: "1x", time: "00:05", focus: "hour" },
  { keys: "1x14", time: "14:05", focus: "minute" },
  { keys: "0845", time: "08:45", focus: "minute" },
  { keys: "97", time: "09:07", focus: "minute" },
  { keys: "9730", time: "09:30", focus: "minute" },
  { is24Hour: false, keys: "1230p", time: "12:30", focus: "mode" },
  { is24Hour: false, keys: "1230a", time: "00:30", focus: "mode" },
  { is24Hour: false, keys: "1430", time: "14:30", focus: "mode" },
  { is24Hour: false, keys: "230p", time: "14:30", focus: "mode" },
  { is24Hour: false, keys: "230am", time: "02:30", focus: "mode" },
  { is24Hour: false, keys: "2p", time: "14:05", focus: "mode" },
  { is24Hour: false, keys: "12p", time: "12:05", focus: "mode" },
  { is24Hour: false, keys: "0000", time: "00:00", focus: "mode" },
  { is24Hour: false, keys: "67p", time: "18:07", focus: "mode" },
  { is24Hour: false, keys: "67pm", time: "18:07", focus: "mode" },
])("$keys typed over 01:05 gives $time", async ({ is24Hour = true, keys, time, focus }) => {
  const shown = show({ hour: 1, minute: 5 }, is24Hour);
  await type(keys);
  const { hour, minute } = shown.time.value;
  expect([hour, minute].map((value) => String(value).padStart(2, "0")).join(":")).toBe(time);
  // The place among the three inputs names the field; the last one is for AM and PM.
  expect(["hour", "minute", "mode"][shown.fields.indexOf(document.activeElement as never)]).toBe(
    focus,
  );
});

test("midnight is midnight, also in the afternoon, where 07 stays in the evening", async () => {
  const { time } = show({ hour: 15, minute: 5 }, false);
  await type("07");
  // The time was 15:05, so 07 keeps to the afternoon: 7 + 12 = 19.
  expect(time.value.hour).toBe(19);
  // The focus has moved on by now, and goes back to the first field for the second time of day.
  (document.activeElement!.parentElement!.firstElementChild as HTMLElement).focus();
  await type("0000");
  expect(time.value).toEqual({ hour: 0, minute: 0 });
});

test("without a time it begins at six in the evening, and the rest of the date stays", () => {
  const date = { year: 2030, month: 0, day: 5 };
  const { time, fields } = show(date, false);
  // Nobody has typed: the input itself gives the missing time to its parent.
  expect(time.value).toEqual({ ...date, hour: 18, minute: 0 });
  expect(fields.map(({ value }) => value)).toEqual(["06", "00", "PM"]);
});
