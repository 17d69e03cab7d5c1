/*
 * Mounts the virtual list in small apps to check two moments at which its items change: while
 * `KeepAlive` holds it out of sight, and just before somebody presses a row.
 */
import { expect, test, vi } from "vitest";
import { type Component, createApp, h, KeepAlive, nextTick, ref } from "vue";
import VirtualList from "./virtual-list.vue";

test("a list that changes while it is kept out of sight may be gone when it would look where it is", async () => {
  // Holds back whatever the list schedules, so that it runs only after the app is gone.
  vi.useFakeTimers();
  const items = ref(["Anna"]);
  const isShown = ref(true);
  const list = VirtualList as unknown as Component;
  const screen = { render: () => h(list, { items: items.value, rowHeight: 3 }, () => "") };
  const app = createApp(() => h(KeepAlive, () => (isShown.value ? h(screen) : undefined)));
  app.mount(document.createElement("div"));
  isShown.value = false;
  await nextTick();
  items.value = ["Anna", "Tom"];
  await nextTick();
  app.unmount();
  // Work left over from the change now meets a list that was unmounted, and must get by without
  // its element.
  expect(() => vi.runAllTimers()).not.toThrow();
  vi.useRealTimers();
});

test("a row takes a quick press as long as it shows the same, also when its item was made anew", async () => {
  const items = ref([["Anna"], ["Tom"]]);
  const pressed = vi.fn();
  const row = ({ item }: { item: string[] }) => h("button", { onClick: () => pressed(...item) });
  const list = VirtualList as unknown as Component;
  const app = createApp(() => h(list, { items: items.value, rowHeight: 3 }, { default: row }));
  const page = document.createElement("div");
  app.mount(page);
  await nextTick();
  // All entries are new arrays, so identity says nothing and content has to decide. Anna shows the
  // same as before and takes the press; Birgit stands where Tom was and takes none; Tom is now in
  // a third row, where nothing was before.
  items.value = [["Anna"], ["Birgit"], ["Tom"]];
  await nextTick();
  for (const button of page.querySelectorAll("button")) {
    // A `detail` of 1 marks a pointer press; clicks from the keyboard carry 0.
    button.dispatchEvent(new MouseEvent("click", { detail: 1 }));
  }
  expect(pressed.mock.calls).toEqual([["Anna"], ["Tom"]]);
  app.unmount();
});
