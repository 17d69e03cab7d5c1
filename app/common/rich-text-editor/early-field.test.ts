import { expect, test, vi } from "vitest";
import { createApp } from "vue";
import EarlyField from "./early-field.vue";

test.each([
  { options: { disableEnter: true }, typed: "Hi", shiftKey: false, isSent: true },
  { options: { disableEnter: true }, typed: "Hi", shiftKey: true, isSent: false },
  { options: { disableEnter: true, showToolbar: true }, typed: "Hi", isSent: false },
  { options: { showTitleInEditor: true, enterInTitleSends: true }, typed: "Hi", isSent: true },
  {
    options: { showTitleInEditor: true, enterInTitleSends: true },
    typed: "Hi\nyou",
    isSent: false,
  },
])("what is typed early is told, and sent by Enter as in the editor: %j", (given) => {
  const { options, typed, shiftKey, isSent } = given;
  const listeners = { onContentDirty: vi.fn(), onContentChanged: vi.fn(), onEnterPressed: vi.fn() };
  const place = document.createElement("div");
  createApp(EarlyField, { options, listeners } as never).mount(place);
  const field = place.querySelector("textarea")!;
  field.value = typed;
  field.dispatchEvent(new Event("input"));
  field.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", shiftKey, cancelable: true }));
  const text = listeners.onContentChanged.mock.lastCall![0];
  expect(text.optionalTitle ?? text.content).toMatch(/^(<p>)?Hi/);
  expect(listeners.onEnterPressed).toHaveBeenCalledTimes(Number(isSent));
});
