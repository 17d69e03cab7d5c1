/*
 * Puts a nested counter inside a kept-alive screen, leaves for another screen, changes the
 * counter's state and returns. The number of draws and the text on the page show when rendering
 * rests and resumes.
 */
import { expect, test, vi } from "vitest";
import { createApp, h, KeepAlive, nextTick, reactive } from "vue";
import { drawAgain, restOutOfSight } from "./rest-out-of-sight";

test("a screen out of sight is drawn again when it comes back, and not before", async () => {
  vi.useFakeTimers();
  const state = reactive({ isChatOpen: false, unread: 1 });
  const draw = vi.fn(() => h("b", state.unread));
  const Count = { render: draw };
  const Start = { render: () => h("main", [h("p", [h(Count)])]) };
  const Chat = { render: () => h("main", "chat") };
  const hooks = { onVnodeMounted: drawAgain, onVnodeUnmounted: restOutOfSight };
  const place = document.createElement("div");
  const screen = () => h(state.isChatOpen ? Chat : Start, hooks);
  const app = createApp({ render: () => h(KeepAlive, [screen()]) });
  app.mount(place);

  state.isChatOpen = true;
  // The pause comes only after an asynchronous wait, so the faked time has to pass before the
  // state changes.
  await vi.advanceTimersByTimeAsync(1000);
  state.unread = 2;
  await nextTick();
  // The one draw is that of the first mount; the change to 2 has caused none.
  expect(draw).toHaveBeenCalledOnce();

  state.isChatOpen = false;
  await nextTick();
  expect(place.textContent).toBe("2");
  // After the return, changes have to be drawn as usual again.
  state.unread = 3;
  await nextTick();
  expect(place.textContent).toBe("3");
  app.unmount();
  vi.useRealTimers();
});
