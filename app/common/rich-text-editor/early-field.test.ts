/*
 * Mounts the early field in an element of its own, types into its textarea and checks what the
 * listeners are told. The listeners are shared by the tests, so their calls are cleared before
 * each case.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { createApp } from "vue";
import EarlyField from "./early-field.vue";
import type { RichTextEditorProps } from "./rich-text-editor.controller";

const listeners = { onContentDirty: vi.fn(), onContentChanged: vi.fn(), onEnterPressed: vi.fn() };
// Without this, the counts of Enter would add up from case to case.
beforeEach(() => Object.values(listeners).forEach((listener) => listener.mockClear()));

function open(options: RichTextEditorProps): HTMLElement {
  const place = document.createElement("div");
  createApp(EarlyField, { options, listeners } as never).mount(place);
  return place;
}

/**
 * Setting the value by script fires no event, so the input event has to follow it before Enter is
 * pressed.
 */
function typeAndEnter(place: HTMLElement, typed: string, shiftKey?: boolean): void {
  const field = place.querySelector("textarea")!;
  field.value = typed;
  field.dispatchEvent(new Event("input"));
  field.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", shiftKey, cancelable: true }));
}

// With a title, Enter sends from the first line; after "Hi\nyou" the typing has gone on below it,
// so nothing is sent.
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
  typeAndEnter(open(options), typed, shiftKey);
  // A title is told as plain text and content as markup, hence the optional paragraph tag.
  const text = listeners.onContentChanged.mock.lastCall![0];
  expect(text.optionalTitle ?? text.content).toMatch(/^(<p>)?Hi/);
  expect(listeners.onEnterPressed).toHaveBeenCalledTimes(Number(isSent));
});

// Plain "Old" can be rewritten, so the typed words replace it. Emphasised "Old" stays as it is,
// and ", new" is added behind it.
test.each([
  { content: "<p>Old</p>", typed: "Old, new", stored: "<p>Old, new</p>", isSent: true },
  {
    content: "<p><em>Old</em></p>",
    typed: ", new",
    stored: "<p><em>Old</em>, new</p>",
    isSent: false,
  },
])("what is there already is seen, and sent early only as plain lines: $content", (given) => {
  const { content, typed, stored, isSent } = given;
  const place = open({ disableEnter: true, content });
  expect(place.textContent).toContain("Old");
  typeAndEnter(place, typed);
  const told = expect.objectContaining({ content: stored });
  expect(listeners.onContentChanged).toHaveBeenLastCalledWith(told);
  expect(listeners.onEnterPressed).toHaveBeenCalledTimes(Number(isSent));
});
