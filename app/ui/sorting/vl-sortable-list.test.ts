/*
 * Checks sorting by dragging and by keys with a list that is really mounted, while sortablejs is
 * replaced by a function that only records what it is given. The tests take the element and the
 * callbacks from that record, move elements on the page as a drag would, and call the callbacks
 * themselves. What the list tells is gathered in "told", next to the letters it has changed.
 */
import { Quasar } from "quasar";
import type { Options, SortableEvent } from "sortablejs";
import { beforeEach, expect, test, vi } from "vitest";
import { createApp, h, nextTick, ref } from "vue";
import { setTable, useTables } from "@/base/language/texts";
import { moveEntry } from "./sort-by-dragging";
import VlSortableList from "./vl-sortable-list.vue";

/**
 * Hoisted, because vi.mock runs before the imports and its factory needs this function.
 */
const create = vi.hoisted(() =>
  vi.fn((_element: HTMLElement, _options: Options) => ({ destroy: () => {} })),
);
vi.mock("sortablejs", () => ({ default: { create } }));

// The target counts in the list without the entry: from 0 to 1, "a" is taken out of "abc" and put
// at 1 of "bc", which gives "bac".
test.each([
  { from: 2, to: 0, order: "cab" },
  { from: 0, to: 2, order: "bca" },
  { from: 0, to: 1, order: "bac" },
])("an entry moves from $from to $to", ({ from, to, order }) => {
  expect(moveEntry(["a", "b", "c"], from, to).join("")).toBe(order);
});

beforeEach(async () => {
  // Without this, waiting for a call would end at once with the list of an earlier test.
  create.mockClear();
  // The label of a button becomes the bare name, so that labels can be compared with letters.
  setTable("test", { "sortable-list.button.move": "{{name}}" });
  await useTables(["test"]);
});

/** Shows letters to sort, and notes every order that is told. */
function show(...order: string[]) {
  const letters = ref(order);
  const told: string[] = [];
  const page = document.body.appendChild(document.createElement("div"));
  const app = createApp(() =>
    h(VlSortableList<string>, {
      modelValue: letters.value,
      "onUpdate:modelValue": (changed) => (letters.value = changed),
      entryKey: (letter) => letter,
      entryName: (letter) => letter,
      onSorted: () => told.push(letters.value.join("")),
      onPutBack: () => told.push("as before"),
    }),
  ).use(Quasar);
  app.mount(page);
  return { letters, told, page, app };
}

test("a dropped entry stands on the page where it stands in the list", async () => {
  const { letters, told, page } = show("a", "b", "c");
  // Sortablejs is imported only when needed, so the callbacks come some time after mounting.
  await vi.waitFor(() => expect(create).toHaveBeenCalled());
  const [from, { onStart, onEnd }] = create.mock.lastCall!;
  const item = from.children[2]!;
  onStart!({ item, oldIndex: 2 } as SortableEvent);
  // The drag leaves "c" before "a". The drop first puts it back behind "b", then changes the list,
  // and the page follows from that.
  from.prepend(item);
  onEnd!({ item, from, to: from, oldIndex: 2, newIndex: 0 } as SortableEvent);
  await nextTick();
  expect(told).toEqual(["cab"]);
  const handles = [...page.querySelectorAll("button")];
  expect(handles.map((handle) => handle.getAttribute("aria-label"))).toEqual(["c", "a", "b"]);

  const last = from.children[2]!;
  onStart!({ item: last, oldIndex: 2 } as SortableEvent);
  onEnd!({ item: last, from, to: from, oldIndex: 2, newIndex: 2 } as SortableEvent);
  expect(told).toEqual(["cab", "as before"]);
  // A new entry must still find its place at the end after the elements were moved by hand.
  letters.value = [...letters.value, "d"];
  await nextTick();
  expect([...from.children].map((entry) => (entry as HTMLElement).dataset.key)).toEqual([
    ..."cabd",
  ]);
});

test("of a list that comes anew during a drag, the entry in the hand moves and no other", async () => {
  const { letters, told } = show("a", "b", "c");
  await vi.waitFor(() => expect(create).toHaveBeenCalled());
  const [from, { onStart, onEnd }] = create.mock.lastCall!;
  const item = from.children[2]!;
  const event = { item, from, to: from, oldIndex: 2, newIndex: 1 } as SortableEvent;
  onStart!(event);
  letters.value = ["new", "a", "b", "c"];
  await nextTick();
  // "c" now stands before "b" in the longer list. The drop goes by keys and neighbours, so the old
  // indexes in the event don't matter.
  from.insertBefore(item, from.children[2]!);
  onEnd!(event);
  expect(told).toEqual(["newacb"]);

  onStart!(event);
  // "c" is gone when it is dropped, so the order stays and nothing more is told.
  letters.value = ["a", "b"];
  await nextTick();
  onEnd!(event);
  expect([told.length, letters.value.join("")]).toEqual([1, "ab"]);
});

test("keys move an entry up to the ends of the list, and one new order is told", async () => {
  vi.useFakeTimers();
  const { letters, told, page, app } = show("a", "b", "c");
  page.querySelector("button")!.focus();
  // The first and last key meet an end of the list and change nothing: "abc", "bac", "bca", "bca".
  // Each key goes to whatever has the focus, which must therefore travel with the entry.
  for (const key of ["ArrowUp", "ArrowDown", "ArrowDown", "ArrowDown"]) {
    document.activeElement!.dispatchEvent(new KeyboardEvent("keydown", { key }));
    await nextTick();
  }
  expect([letters.value.join(""), told]).toEqual(["bca", []]);
  vi.runOnlyPendingTimers();
  app.unmount();
  expect(told).toEqual(["bca"]);
});
