/*
 * Lays one's own version of a record over what others have made of it, and compares the whole
 * outcome. Each case needs three states: the one both sides started from, `theirs` and `mine`. The
 * first tests go field by field, the later ones through lists, where entries are matched by id.
 */
import { expect, test } from "vitest";
import { layOver } from "./lay-over";

/**
 * Both parts are numbers, and by that `layOver` knows a value it must not split.
 */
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
  // Each side replaces whole top fields of `before`, so `texts: {}` means that others have removed
  // both languages.
  const present: Partial<typeof before> = { ...before, ...(theirs as object) };
  const expected = { ...present, ...merged } as Partial<typeof before>;
  // Spreading an empty `merged` takes no field away: without this, `start` would still be expected
  // as day(0, 31).
  if ("start" in mine && !mine.start) delete expected.start;
  expect(layOver(present, before, { ...before, ...(mine as object) })).toEqual(expected);
});

test.each(["readProtection", "userVisibility", "visibility"])(
  "%s is never made of what two people meant",
  (rule) => {
    // Field by field, the two would add up to a rule with both `site` and `department`. `names`,
    // unchanged in `mine`, shows that only the rule is taken whole.
    const present = { names: { en: "Theirs" }, [rule]: { site: ["Hamburg"] } };
    const mine = { names: { en: "Field" }, [rule]: { department: ["Sales"] } };
    expect(layOver(present, { names: { en: "Field" }, [rule]: {} }, mine)).toEqual({
      names: { en: "Theirs" },
      [rule]: { department: ["Sales"] },
    });
  },
);

/** Questions of a form by their ids and, where somebody has rewritten them, more. New ones have a number. */
const questions = (words: string) =>
  words.split(" ").map((title, index) => ({
    ...(Number(title[0]) ? { notPersistedClientId: Number(title[0]) } : { id: title[0] }),
    index,
    title: { en: title },
  }));

// The first character of a word is the id, the whole word the title: `b-mine` is question b
// rewritten. Where `mine` moves c to the front, it keeps the title from `theirs`, as only its
// index differs here.
test.each([
  { what: "what two have added stays", mine: "a 1 b c", theirs: "a b x c", merged: "a 1 b x c" },
  {
    what: "new ones follow each other",
    mine: "a b c 1 2",
    theirs: "a b c x",
    merged: "a b c x 1 2",
  },
  {
    what: "two rewrite two",
    mine: "a-mine b c",
    theirs: "a b c-theirs",
    merged: "a-mine b c-theirs",
  },
  {
    what: "two rewrite the same",
    mine: "a b-mine c",
    theirs: "a b-theirs c",
    merged: "a b-mine c",
  },
  {
    what: "whoever moves one moves no other",
    mine: "c a b",
    theirs: "a b c-theirs x",
    merged: "c-theirs a b x",
  },
  { what: "who moves none doesn't", mine: "a-mine b c 1", theirs: "c b a", merged: "c 1 b a-mine" },
  { what: "what is removed is gone", mine: "b c", theirs: "a-theirs b", merged: "b" },
  { what: "what one rewrites stays", mine: "a b c-mine", theirs: "a b", merged: "a b c-mine" },
])("in lists, $what", ({ mine, theirs, merged }) => {
  const form = (words: string) => ({ items: questions(words) });
  expect(layOver(form(theirs), form("a b c"), form(mine))).toEqual(form(merged));
});

test("types of a calendar that two have added stay, and a list without ids is one value", () => {
  // A `tempId` of 0 is an id too: only null and undefined count as none.
  const [work, trips, mine] = [{ typeId: "1" }, { typeId: "2" }, { tempId: 0, names: {} }];
  const before = { types: [work], days: [1, 2] };
  const after = { types: [work, mine], days: [1] };
  expect(layOver({ types: [work, trips], days: [1, 2, 3] }, before, after)).toEqual({
    types: [work, trips, mine],
    days: [1],
  });
  // Since they were sent, the back end has given them ids.
  const places = [{ location: "Pier" }];
  // The entry in `before` has no id to match it by, so the list is one value and the emptied one
  // wins.
  const there = { places: [{ id: "1", location: "Pier" }] };
  expect(layOver(there, { places }, { places: [] })).toEqual({ places: [] });
});
