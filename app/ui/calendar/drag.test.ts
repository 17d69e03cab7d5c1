/*
 * Plays drags with pointer events on fake time and checks both the date that is handed over and
 * which clicks are swallowed afterwards. In each test the label starts the drag from its own
 * pointerdown, and later events reach the document by bubbling.
 */
import { expect, test, vi } from "vitest";
import type { CalendarItem } from "./days";
import { startDrag } from "./drag";

test.each([
  { kind: "mouse", clicks: true },
  { kind: "touch", clicks: false },
])("after a move by $kind, only its own click goes nowhere", ({ kind, clicks }) => {
  vi.useFakeTimers();
  const days = [18, 19].map((day) => {
    const element = document.createElement("div");
    element.dataset.day = `2026-12-${day}`;
    return element;
  });
  // Stands in for hit testing: left of 100 lies the 18th, from there on the 19th. The move from 10
  // to 150 therefore goes one day ahead.
  document.elementsFromPoint = (x) => [days[x < 100 ? 0 : 1]!];
  const item = { editable: true, allDay: true, start: new Date(2026, 11, 18) } as CalendarItem;
  const label = document.body.appendChild(document.createElement("button"));
  const clicked = vi.fn();
  label.addEventListener("click", clicked);
  const moved = vi.fn();
  label.addEventListener("pointerdown", (event) => startDrag(event, item, moved));
  const point = (name: string, clientX: number) =>
    label.dispatchEvent(
      new PointerEvent(name, { clientX, clientY: 0, pointerType: kind, bubbles: true }),
    );

  point("pointerdown", 10);
  vi.advanceTimersByTime(400);
  point("pointermove", 150);
  point("pointerup", 150);
  // The mouse sends a click after it is let go, the touch in this test none. Neither may count as
  // a press of the label.
  if (clicks) label.click();
  expect(moved).toHaveBeenCalledWith(new Date(2026, 11, 19));
  expect(clicked).not.toHaveBeenCalled();

  // Swallowing has to end by itself, even where no click came, or the next real tap would be lost.
  vi.advanceTimersByTime(1);
  label.click();
  expect(clicked).toHaveBeenCalledOnce();
});

test("whoever pulls at an item that may not be moved presses nothing where the mouse is let go", () => {
  vi.useFakeTimers();
  const [label, empty] = [0, 1].map(() => document.body.appendChild(document.createElement("div")));
  const [moved, clicked] = [vi.fn(), vi.fn()];
  empty!.addEventListener("click", clicked);
  const item = { editable: false, start: new Date(2026, 11, 18) } as CalendarItem;
  label!.addEventListener("pointerdown", (event) => startDrag(event, item, moved));
  const mouse = (name: string) => new PointerEvent(name, { pointerType: "mouse", bubbles: true });

  label!.dispatchEvent(mouse("pointerdown"));
  // The mouse is let go over another element than the one it pressed, and the click that follows
  // there must be swallowed although nothing moved.
  empty!.dispatchEvent(mouse("pointerup"));
  empty!.click();
  expect(moved).not.toHaveBeenCalled();
  expect(clicked).not.toHaveBeenCalled();
});
