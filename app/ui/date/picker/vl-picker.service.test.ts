/*
 * Runs the picker service together with its real views, mounted anew for each test. A test opens a
 * picker, taps its buttons by their text and then awaits the answer. That answer comes only when
 * the picker closes, so awaiting it before the taps would wait forever.
 */
import { Quasar } from "quasar";
import { beforeEach, expect, test, vi } from "vitest";
import { createApp, nextTick } from "vue";
import { inject } from "@/registry";
import { guardClicks } from "@/ui/controls/click-guard";
import Pickers from "./pickers.vue";
import { VlPickerService } from "./vl-picker.service";
// Loaded here once, so that no test waits for them.
import "./date-picker.vue";
import "./dates-picker.vue";
import "./time-picker.vue";

let page: HTMLElement;
let pickers: VlPickerService;

beforeEach(() => {
  // Only the date stands still, at 15 January 2030; timeouts go on running.
  vi.useFakeTimers({ now: new Date(2030, 0, 15, 14, 7), toFake: ["Date"] });
  page = document.createElement("div");
  createApp(Pickers).use(Quasar, {}).mount(page);
  pickers = inject(VlPickerService);
});

/**
 * The service sets its picker only after the view has loaded, hence the wait. Called without
 * texts, this just waits until the picker is drawn.
 */
async function tap(...texts: string[]): Promise<void> {
  await vi.waitFor(() => expect(pickers.picker).toBeDefined());
  await nextTick();
  for (const text of texts) {
    // The one before it may still be on its way out.
    const sheet = [...page.querySelectorAll(".vl-sheet")].at(-1)!;
    const buttons = [...sheet.querySelectorAll("button")];
    buttons.find(({ textContent }) => textContent?.trim() === text)!.click();
    await nextTick();
  }
}

test("a tap takes a day; closed without one, the picker answers what it was opened with", async () => {
  const date = { year: 2030, month: 0, day: 12, hour: 9, minute: 0 };
  const picked = pickers.selectDate(date, { max: { year: 2030, month: 0, day: 20 } });
  await tap();
  // Today is the 15th, but the date that is there can be kept.
  const days = [...page.querySelectorAll(".q-date__calendar-item--in")].map(
    (day) => day.textContent,
  );
  expect([days[0], days.at(-1)]).toEqual(["12", "20"]);
  await tap("18");
  // A picked day comes back without the 9:00 that the opening date had.
  expect(await picked).toEqual({ year: 2030, month: 0, day: 18 });
  expect(pickers.picker).toBeUndefined();

  for (const start of [date, undefined]) {
    const left = pickers.selectDate(start);
    await tap();
    pickers.picker?.dismiss();
    expect(await left).toEqual(start);
  }
});

test("several days are marked and unmarked until the picker closes", async () => {
  const marked = pickers.selectDates([{ year: 2030, month: 0, day: 16 }]);
  // From the 16th, the taps leave 16 and 20, then 20, then 20 and 22, then 22, and at last 22 and
  // 20: a day marked again goes to the end.
  await tap("20", "16", "22", "20", "20");
  pickers.picker?.dismiss();
  expect((await marked).map(({ day }) => day)).toEqual([22, 20]);
});

test("a time counts only when the button takes it", async () => {
  const dismissed = pickers.selectTime({ hour: 9, minute: 5 }, "Take it");
  await tap("Take it");
  // The button takes the start time even if nobody has changed it.
  expect(await dismissed).toEqual({ hour: 9, minute: 5 });
  const left = pickers.selectTime({ hour: 9, minute: 5 }, "Take it");
  await tap("common.button.cancel");
  expect(await left).toBeUndefined();
});

test("the arrows of the calendar take quick clicks", async () => {
  guardClicks();
  // Clicks reach listeners on the document only from elements that are part of it.
  document.body.append(page);
  void pickers.selectDate({ year: 2030, month: 0, day: 12 });
  await tap();
  // Three clicks lead from January to April; if one were lost, the calendar would stop at March.
  for (let month = 0; month < 3; month++) {
    page.querySelector<HTMLElement>("[aria-label='Next month']")!.click();
    await nextTick();
    await nextTick();
  }
  expect(page.textContent).toContain("April");
});
