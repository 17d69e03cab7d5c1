/*
 * Moves a faked clock by hand and sends events to `document`, so that the waits end at exact
 * milliseconds. The touch and scroll times live in the module and outlast a test, which is why
 * both tests begin with a scroll of their own.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { untilScrollingRests, untilUntouched } from "./until-untouched";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("work waits until somebody has stopped scrolling, but not for ever", async () => {
  const [begin, beginAtLast] = [vi.fn(), vi.fn()];
  const scroll = () => document.dispatchEvent(new Event("scroll"));
  scroll();
  void untilUntouched(500).then(begin);
  void untilUntouched(500, 1000).then(beginAtLast);
  // Scrolls at 300, 600, 900 and 1200 ms: the limit of 1000 passes meanwhile, whereas `begin` is
  // due at 1200 + 500 = 1700.
  for (let turn = 0; turn < 4; turn++) {
    await vi.advanceTimersByTimeAsync(300);
    scroll();
  }
  expect([begin, beginAtLast].map((work) => work.mock.calls.length)).toEqual([0, 1]);
  await vi.advanceTimersByTimeAsync(499);
  expect(begin).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(begin).toHaveBeenCalledOnce();
});

test("what only those who scroll pass by does not wait for somebody who types", async () => {
  const show = vi.fn();
  document.dispatchEvent(new Event("scroll"));
  void untilScrollingRests().then(show);
  await vi.advanceTimersByTimeAsync(100);
  expect(show).not.toHaveBeenCalled();
  // A key moves only the touch time, so the wait still ends 150 ms after the scroll.
  document.dispatchEvent(new KeyboardEvent("keydown"));
  await vi.advanceTimersByTimeAsync(100);
  expect(show).toHaveBeenCalledOnce();
});
