import { expect, test } from "vitest";
import { haveCollided, layOver } from "./lay-over";

const day = (month: number, date: number) => ({ month, day: date });
const before = {
  id: "a1",
  texts: { en: { title: "Plan", text: "One" }, de: { title: "Plan", text: "Eins" } },
  files: ["f1", "f2"],
  start: day(0, 31),
};

test.each([
  {
    what: "what only others have changed stays",
    mine: { files: ["f2", "f1"] },
    theirs: { start: day(1, 1), texts: {} },
    merged: { start: day(1, 1), texts: {}, files: ["f2", "f1"] },
  },
  {
    what: "texts are merged one by one, also with a new and without a removed language",
    mine: { texts: { en: { title: "My plan", text: "One" }, fr: { title: "Projet" } } },
    theirs: { texts: { en: { title: "Plan", text: "Two" }, de: before.texts.de } },
    merged: { texts: { en: { title: "My plan", text: "Two" }, fr: { title: "Projet" } } },
  },
  {
    what: "files are merged one by one",
    mine: { files: ["f2", "mine"] },
    theirs: { files: ["theirs", "f1", "f2"] },
    merged: { files: ["theirs", "f2", "mine"] },
  },
  {
    what: "no date is made of two",
    mine: { start: day(0, 1) },
    theirs: { start: day(11, 31) },
    merged: { start: day(0, 1) },
  },
  { what: "what was cleared is gone", mine: { start: undefined }, theirs: {}, merged: {} },
])("$what", ({ mine, theirs, merged }) => {
  const present: Partial<typeof before> = { ...before, ...(theirs as object) };
  const expected = { ...present, ...merged } as Partial<typeof before>;
  if ("start" in mine && !mine.start) delete expected.start;
  expect(layOver(present, before, { ...before, ...(mine as object) })).toEqual(expected);
});

test("a text is in danger where two have changed it, each in another way", () => {
  const title = (en: string) => ({ en: { title: en, text: "One" } });
  const text = { en: { title: "Plan", text: "Two" } };
  expect(haveCollided(title("Theirs"), title("Plan"), title("Mine"))).toBe(true);
  expect(haveCollided(title("Same"), title("Plan"), title("Same"))).toBe(false);
  expect(haveCollided(text, title("Plan"), title("Mine"))).toBe(false);
  expect(haveCollided({}, title("Plan"), title("Mine"))).toBe(true);
});
