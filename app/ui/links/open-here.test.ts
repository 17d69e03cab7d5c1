/*
 * Clicks a link and a button with different keys held and checks whether the app or the browser
 * acts. Shift on a button changes nothing, since only links leave such clicks to the browser.
 */
import { expect, test, vi } from "vitest";
import { openHere } from "./open-here";

test.each([
  { tag: "a", key: {}, isOpened: true },
  { tag: "a", key: { ctrlKey: true }, isOpened: false },
  { tag: "a", key: { metaKey: true }, isOpened: false },
  { tag: "button", key: { shiftKey: true }, isOpened: true },
])("$tag clicked with $key: opened by the app: $isOpened", ({ tag, key, isOpened }) => {
  const open = vi.fn();
  const thing = document.createElement(tag);
  thing.addEventListener("click", (event) => openHere(event, open));
  const click = new MouseEvent("click", { ...key, cancelable: true });
  thing.dispatchEvent(click);
  expect(open).toHaveBeenCalledTimes(isOpened ? 1 : 0);
  expect(click.defaultPrevented).toBe(isOpened);
});
