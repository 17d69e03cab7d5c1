/*
 * Drives the listeners of listenForMenu with fake timers and bare touch events. Both tests rely on
 * one hold being shared by all the listeners.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { listenForMenu } from "./finger-hold";

const open = vi.fn();
const touch = (x = 0) => ({ touches: [{ clientX: x, clientY: 0 }] }) as unknown as TouchEvent;

beforeEach(() => {
  vi.useFakeTimers();
  open.mockClear();
  // The document is that of other tests, too, and a finger of theirs may still rest on it.
  document.dispatchEvent(new Event("touchend", { cancelable: true }));
});

test.each(["touchend", "touchcancel"])(
  "of a finger that has opened a menu, only its own %s is ignored",
  (after) => {
    const release = (name: string) => {
      const event = new Event(name, { cancelable: true });
      document.dispatchEvent(event);
      return event.defaultPrevented;
    };
    listenForMenu(open).touchstartPassive(touch());
    vi.advanceTimersByTime(500);
    expect(open).toHaveBeenCalledOnce();
    expect(release(after)).toBe(true);
    // The first release has aborted both listeners, so a touchend after a touchcancel keeps its
    // default again.
    expect(release("touchend")).toBe(false);
  },
);

test("a finger that has gone opens nothing, also where the row was drawn anew meanwhile", () => {
  listenForMenu(open).touchstartPassive(touch());
  // A second call stands for the row drawn anew: its touchend must cancel the timer that the first
  // call started.
  listenForMenu(open).touchend();
  vi.advanceTimersByTime(1000);
  expect(open).not.toHaveBeenCalled();
});
