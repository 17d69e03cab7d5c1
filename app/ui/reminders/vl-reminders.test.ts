/*
 * Mounts the reminder list with a parent that keeps its value, and works it through its select
 * elements as a person would. A choice goes out as an update, comes back as the new value, and the
 * rows are drawn again.
 */
import { Quasar } from "quasar";
import { expect, test } from "vitest";
import { createApp, h, nextTick, ref } from "vue";
import type { ReminderEntry } from "./reminder-entry";
import VlReminders from "./vl-reminders.vue";

/** Shows reminders, and answers the choices of their rows. */
function show(...entries: ReminderEntry[]) {
  const list = ref(entries);
  const place = document.createElement("div");
  createApp(() =>
    h(VlReminders, {
      modelValue: list.value,
      "onUpdate:modelValue": (changed) => (list.value = changed),
      translationKeySetSelectedDate: "common.label.date",
      translationKeySetSelectedDateShort: "common.label.time",
      withoutAtDueDate: true,
    }),
  )
    .use(Quasar)
    .mount(place);
  // Looked up anew each time, because a choice can add, remove or reorder rows.
  const rows = () => [...place.querySelectorAll("select")];
  const choose = async (row: number, value: string) => {
    rows()[row]!.value = value;
    rows()[row]!.dispatchEvent(new Event("change"));
    await nextTick();
  };
  return { list, place, rows, choose };
}

test("every reminder is offered once, but for the one that a row has", () => {
  // Given out of order, they show earliest first, with an empty row for one more. Each row leaves
  // out what the others have, and 0 is missing because of `withoutAtDueDate`.
  const { rows, place } = show({ hours: 2 }, { hours: 24 });
  expect(rows().map(({ value }) => value)).toEqual(["24", "2", ""]);
  expect(rows().map(({ options }) => [...options].map(({ value }) => value))).toEqual([
    ["", "1", "4", "24", "48", "72", "120"],
    ["", "1", "2", "4", "48", "72", "120"],
    ["", "1", "4", "48", "72", "120"],
  ]);
  expect([...place.querySelectorAll("label")].map((label) => label.textContent?.trim())).toEqual([
    "common.label.date",
    "2. common.label.time",
    "3. common.label.time",
  ]);
});

test("a reminder moves to its place with its message, and goes without a trace", async () => {
  const message = { en: "Soon" };
  const { list, rows, choose } = show({ hours: 24, message }, { hours: 0 });
  // Row 2 is the empty one, so this adds a reminder, which sorts to the top.
  await choose(2, "48");
  expect(list.value).toEqual([{ hours: 48 }, { hours: 24, message }, { hours: 0 }]);
  // Row 1 is now the one with the message: 24 becomes 72 and moves to the top. That leaves 48 in
  // row 1, where the empty choice removes it.
  await choose(1, "72");
  await choose(1, "");
  expect(list.value).toEqual([{ hours: 72, message }, { hours: 0 }]);
  // A reminder at the due moment that is there already keeps its row, though it is not offered to
  // others.
  expect(rows().map(({ value }) => value)).toEqual(["72", "0", ""]);
});
