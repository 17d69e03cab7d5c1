/*
 * Mounts async components whose loader fails on its first call, and follows them until their
 * content shows. A part has to try again by itself while it stays mounted. An overlay has to close
 * through its callback, report the failure once, and load again when it is opened anew.
 */
import { expect, test, vi } from "vitest";
import { createApp, h, nextTick, ref } from "vue";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { lateOverlay, latePart } from "./late-components";

const content = { render: () => "Here" };
const failingOnce = () => vi.fn(async () => content).mockRejectedValueOnce(new Error("Offline"));

test("a part that could not be loaded comes by itself when it can", async () => {
  vi.useFakeTimers();
  const page = document.createElement("div");
  const app = createApp(latePart(failingOnce()));
  app.mount(page);
  // Lets the first failure come through without moving the clock.
  await vi.advanceTimersByTimeAsync(0);
  expect(page.textContent).toBe("");
  await vi.advanceTimersByTimeAsync(5000);
  expect(page.textContent).toBe("Here");
  app.unmount();
  vi.useRealTimers();
});

test("an overlay that could not be loaded closes, says so, and opens the next time", async () => {
  const unexpectedError = vi.fn(async () => {});
  provide(VlUpdateService, { isOnline: () => true });
  provide(NotificationFactory, { unexpectedError });
  const isOpen = ref(true);
  const Overlay = lateOverlay(failingOnce(), () => (isOpen.value = false));
  const page = document.createElement("div");
  const app = createApp(() => (isOpen.value ? h(Overlay) : undefined));
  // `lateOverlay` throws the error on after closing, and Vue hands it to this handler.
  app.config.errorHandler = () => {};
  app.mount(page);
  await vi.waitFor(() =>
    expect([isOpen.value, unexpectedError.mock.calls.length]).toEqual([false, 1]),
  );
  // The closed state has to be drawn first: only an `Overlay` that was unmounted is set up again,
  // which calls the loader a second time.
  await nextTick();
  isOpen.value = true;
  await vi.waitFor(() => expect(page.textContent).toBe("Here"));
  app.unmount();
});
