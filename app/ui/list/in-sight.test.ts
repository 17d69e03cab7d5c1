/*
 * Mounts an element with `vInSight` under a fake observer, whose callback the test calls itself,
 * to see what the directive tells and that it stops observing.
 */
import { expect, test, vi } from "vitest";
import { createApp, h, withDirectives } from "vue";
import { vInSight } from "./in-sight";

test("of changes that come at once, the last one counts", () => {
  let change: IntersectionObserverCallback;
  const disconnect = vi.fn();
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      constructor(callback: IntersectionObserverCallback) {
        change = callback;
      }
      observe = vi.fn();
      disconnect = disconnect;
    },
  );
  const tell = vi.fn();
  const app = createApp(() => withDirectives(h("i"), [[vInSight, { tell }]]));
  app.mount(document.createElement("div"));
  const entries = [{ isIntersecting: false }, { isIntersecting: true }];
  // Both changes arrive in one call, oldest first. Only the last is passed on, so `tell` hears
  // true once and never false.
  change!(entries as IntersectionObserverEntry[], {} as IntersectionObserver);
  expect(tell.mock.calls).toEqual([[true]]);

  app.unmount();
  expect(disconnect).toHaveBeenCalled();
  vi.unstubAllGlobals();
});
