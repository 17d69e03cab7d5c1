/*
 * Draws a finger over a row that holds a link, and checks when its action button appears and what
 * a tap does then. Touches are made by hand and sent to the link, from where they bubble up to the
 * row.
 */
import { Quasar } from "quasar";
import { expect, onTestFinished, test, vi } from "vitest";
import { createApp, h, nextTick } from "vue";
import SwipeRow from "./swipe-row.vue";

function show() {
  // Only the date stands still; timers stay real.
  vi.useFakeTimers({ toFake: ["Date"] });
  const onAction = vi.fn();
  const onOpen = vi.fn();
  const page = document.body.appendChild(document.createElement("div"));
  const app = createApp(() =>
    h(SwipeRow, { icon: "", label: "Mark as read", onAction }, () =>
      h("a", { onClick: onOpen }, "Early shift"),
    ),
  );
  app.use(Quasar).mount(page);
  onTestFinished(() => app.unmount());
  const row = page.querySelector("a")!;

  async function touch(type: string, ...[x, y]: number[]): Promise<void> {
    // When the finger is lifted no touches are left, so `touchend` comes without a place.
    const touches = x === undefined ? [] : [{ clientX: x, clientY: y }];
    row.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches }));
    await nextTick();
    // Vue ignores a click in the very millisecond in which a button has come.
    vi.advanceTimersByTime(1);
  }
  async function draw(right: number, down: number): Promise<void> {
    await touch("touchstart", 100, 100);
    // Goes by way of the halfway point, as a real finger sends several moves.
    await touch("touchmove", 100 + right / 2, 100 + down / 2);
    await touch("touchmove", 100 + right, 100 + down);
    await touch("touchend");
  }
  return { draw, row, onAction, onOpen, action: () => page.querySelector("button") };
}

// Opening takes a way to the right that is long enough and more sideways than down: 70 by 10
// opens, 30 is too short, and 60 by 90 is scrolling.
test.each([
  { right: 70, down: 10, isOpen: true },
  { right: 30, down: 0, isOpen: false },
  { right: 60, down: 90, isOpen: false },
  { right: -70, down: 0, isOpen: false },
])("a finger that goes $right px to the right and $down px down", async (way) => {
  const { draw, action } = show();
  await draw(way.right, way.down);
  expect(Boolean(action())).toBe(way.isOpen);
});

test("a tap on the open row only closes it; its action closes it as well", async () => {
  const { draw, row, action, onAction, onOpen } = show();
  await draw(80, 0);
  // While the row is open, the click must not reach the link.
  row.click();
  await nextTick();
  expect([action(), onOpen.mock.calls.length]).toEqual([null, 0]);
  await draw(80, 0);
  action()!.click();
  await nextTick();
  expect([action(), onAction.mock.calls.length]).toEqual([null, 1]);
  // Closed again, the row lets the click through, so the link opens for the first time.
  row.click();
  expect(onOpen).toHaveBeenCalledOnce();
});
