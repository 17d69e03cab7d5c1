/*
 * Plays through a failing audio element inside KeepAlive, with fake timers, and counts the calls
 * of load: one after an error on the open screen, none while it is kept, one on return.
 */
import { expect, test, vi } from "vitest";
import { createApp, h, KeepAlive, nextTick, ref, useTemplateRef } from "vue";
import { useStreaming } from "./streaming";

test("what can't be played is asked for again, but not while its screen is only kept", async () => {
  vi.useFakeTimers();
  const load = vi.spyOn(HTMLMediaElement.prototype, "load").mockImplementation(() => {});
  // The element reports an error throughout, which is what makes the return to the screen load
  // again.
  vi.spyOn(HTMLMediaElement.prototype, "error", "get").mockReturnValue({} as MediaError);
  const isOpen = ref(true);
  const chat = {
    setup() {
      const { retryLater } = useStreaming(useTemplateRef("voice"), () => "voice.m4a");
      return () => h("audio", { ref: "voice", onError: retryLater });
    },
  };
  const app = createApp(() => h(KeepAlive, () => (isOpen.value ? h(chat) : undefined)));
  app.mount(document.body);
  const voice = document.querySelector("audio")!;
  const fail = () => voice.dispatchEvent(new Event("error"));
  fail();
  vi.advanceTimersByTime(10_000);
  expect(load).toHaveBeenCalledTimes(1);

  isOpen.value = false;
  await nextTick();
  // The error starts a new timer, but when it ends the element is out of the document and is left
  // alone.
  fail();
  vi.advanceTimersByTime(60_000);
  expect(load).toHaveBeenCalledTimes(1);

  isOpen.value = true;
  await nextTick();
  // No time has passed here: returning loads at once.
  expect(load).toHaveBeenCalledTimes(2);
  app.unmount();
  vi.useRealTimers();
});
