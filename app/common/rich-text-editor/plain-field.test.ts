/*
 * Mounts the field with words begun before it came and records what it tells its host while
 * mounting. Where a title is given, the first line goes there; where the content already has text,
 * nothing is told.
 */
import { expect, test, vi } from "vitest";
import { createApp } from "vue";
import PlainField from "./plain-field.vue";

vi.mock("@/ui/links/vl-linkify.vue", () => ({ default: { render: () => null } }));
vi.mock("@/ui/states/vl-notice.vue", () => ({ default: { render: () => null } }));
vi.mock("@/ui/forms/vl-input", () => ({ default: { render: () => null } }));

test.each([
  ["", undefined, ["Early\nbird", undefined]],
  ["<h1></h1><p></p>", "", ["bird", "Early"]],
  ["<p>The plan</p>", undefined, [undefined, undefined]],
])("early words go on where nothing is lost by it: %j", (content, title, expected) => {
  // A place stays undefined if nothing was told, which differs from an empty text being told.
  const taken: unknown[] = [undefined, undefined];
  createApp(PlainField, {
    ...{ content, title, early: { before: content, words: "Early\nbird" }, modelValue: "" },
    "onUpdate:modelValue": (words: string) => (taken[0] = words),
    "onUpdate:title": (words: string) => (taken[1] = words),
  }).mount(document.createElement("div"));
  expect(taken).toEqual(expected);
});
