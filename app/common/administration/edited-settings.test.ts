/*
 * Checks how the settings' descriptions shape a draft: which texts are trimmed, which fields are
 * held back, and which values count as empty.
 */
import { expect, test } from "vitest";
import { EditedSettings } from "./edited-settings";
import type { Setting } from "./setting";

interface Settings {
  types?: string[];
  pattern?: string;
  password?: string;
}

/**
 * `none` is the value of a field that is not set.
 */
const TEXT = { label: "common.label.title", control: "text", none: "", most: 99 } as const;
const settings: Setting<Settings>[] = [
  { ...TEXT, field: "pattern", type: "regexp" },
  { ...TEXT, field: "password", type: "password" },
];

test("blanks that were pasted with a text are not saved, but for those of a password", () => {
  const edited = new EditedSettings<Settings>({}, [{ title: "common.label.title", settings }]);
  // The blank in front and the tab at the end go, while the password keeps both its blanks.
  edited.draft.pattern = " @corvane\\.example$\t";
  edited.draft.password = " secret ";
  expect(edited.check()).toBe(true);
  expect(edited.takeCopy()).toEqual({ pattern: "@corvane\\.example$", password: " secret " });
});

test("what is kept while somebody is signed out has no passwords", () => {
  const edited = new EditedSettings<Settings>({}, [{ title: "common.label.title", settings }]);
  Object.assign(edited.draft, { pattern: "a", password: "secret" });
  // `before` has "" although the record was empty, because `none` fills the missing pattern. The
  // password is in neither half.
  expect(edited.takeChanges()).toEqual({ before: { pattern: "" }, after: { pattern: "a" } });
});

test("an empty list restricts nothing, and is no change", () => {
  // With `none` undefined, the stored `[]` becomes undefined in the draft, and still nothing
  // counts as changed.
  const types = { ...TEXT, field: "types", control: "switch", none: undefined } as const;
  const edited = new EditedSettings<Settings>({ types: [] }, [
    { title: "common.label.title", settings: [types] },
  ]);
  expect([edited.draft.types, edited.hasChanges]).toEqual([undefined, false]);
});
