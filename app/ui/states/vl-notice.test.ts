/*
 * Mounts a notice inside KeepAlive and counts its retries when the window reports a connection:
 * one while it is shown, no more once it is hidden.
 */
import { Quasar } from "quasar";
import { expect, onTestFinished, test, vi } from "vitest";
import { createApp, h, KeepAlive, nextTick, shallowRef } from "vue";
import VlNotice from "./vl-notice.vue";

test("what could not be loaded is tried again when the line is back, if somebody has it in front of them", async () => {
  const onRetry = vi.fn();
  const isOpen = shallowRef(true);
  const page = document.body.appendChild(document.createElement("div"));
  const app = createApp(() =>
    h(KeepAlive, () => (isOpen.value ? h(VlNotice, { text: "Not loaded", onRetry }) : undefined)),
  );
  app.use(Quasar).mount(page);
  onTestFinished(() => app.unmount());
  dispatchEvent(new Event("online"));
  expect(onRetry).toHaveBeenCalledTimes(1);

  // KeepAlive only deactivates the notice here and doesn't unmount it, so cleaning up on unmount
  // would come too late.
  isOpen.value = false;
  await nextTick();
  dispatchEvent(new Event("online"));
  expect(onRetry).toHaveBeenCalledTimes(1);
});
