/*
 * Pins down how a draft and the record beneath it move apart and come together again. Saving makes
 * what was sent the new base, `follow` brings in what others have changed, and `takeChanges` with
 * `giveBack` carries changes from one edit to another. `written` tells whether a text typed here
 * would replace one that others have changed since its writer knew it. The last tests deal with
 * new entries whose save has arrived although the answer was lost. Records are shared between
 * tests, so work on a draft must leave them as they are.
 */
import { expect, test } from "vitest";
import { computed } from "vue";
import { plain } from "@/base/storage/stored-entry";
import { EditedRecord } from "./edited-record";

interface Board {
  title: string;
  color?: string;
  people: { id?: string; tempId?: number }[];
}

const board: Board = { title: "Yard", color: "red", people: [{ id: "a" }, { id: "b" }] };

test("what is typed while it is saved is still a change, also where it takes back one", async () => {
  const edited = new EditedRecord(board);
  // Read through a computed value, so the test also fails when a change goes unnoticed by Vue.
  const hasChanges = computed(() => edited.hasChanges);
  edited.draft.title = "Gate";
  edited.draft.people = edited.draft.people.filter(({ id }) => id === "b");
  expect(hasChanges.value).toBe(true);
  await edited.save(async (sent) => {
    expect(sent).toEqual({ ...board, title: "Gate", people: [{ id: "b" }] });
    // The sent "Gate" becomes the base, so "Yard" counts as a change although the record began
    // with it.
    edited.draft.title = "Yard";
  });
  // Both people are back: the removal of "a" has been saved and is no longer a change of this
  // draft.
  expect(edited.layOver(board)).toEqual({ ...board, title: "Yard" });
  expect(hasChanges.value).toBe(true);
  await edited.save(async () => undefined);
  expect(hasChanges.value).toBe(false);
  await expect(edited.save(() => Promise.reject(new Error("refused")))).rejects.toThrow("refused");
});

test("what others change shows, and what was changed here stays until it is saved or dropped", async () => {
  const edited = new EditedRecord(board);
  const { draft } = edited;
  draft.title = "Gate";
  // "Hall" does not show, because the title was changed here; the untouched color follows.
  edited.follow({ ...board, title: "Hall", color: "blue" });
  expect(draft).toEqual({ ...board, title: "Gate", color: "blue" });
  expect(board.color).toBe("red");
  draft.people = [{ tempId: 0 }];
  // The saved record comes in while the save still runs. Its entry with an id takes the place of
  // the one with a `tempId`, instead of joining it.
  await edited.save(async (sent) => edited.follow({ ...sent, people: [{ id: "new" }] }));
  expect(draft).toEqual({ title: "Gate", color: "blue", people: [{ id: "new" }] });
  expect(edited.hasChanges).toBe(false);
  draft.color = undefined;
  expect(edited.hasChanges).toBe(true);
  // Goes back to the state last saved, with the title "Gate", not to the board of the beginning.
  edited.reset();
  expect(draft).toEqual({ title: "Gate", color: "blue", people: [{ id: "new" }] });
});

test("entries that change places stay the same ones, for whoever shows or holds them", () => {
  const { draft } = new EditedRecord(board);
  const [first] = draft.people;
  const place = plain(first);
  // Turned round twice, the entries are in their first order again, but in a new array each time;
  // the entries themselves must not be copied on the way.
  for (let i = 0; i < 2; i++) draft.people = draft.people.toReversed();
  expect(draft.people[0]).toBe(first);
  expect(plain(draft.people[0])).toBe(place);
});

interface Plan {
  title?: string;
  texts: Record<string, { heading: string }>;
  color: string;
  steps: { id: string; name: string }[];
}

const plan: Plan = {
  title: "Call Tim",
  texts: { en: { heading: "Quay" }, de: { heading: "Kai" } },
  color: "red",
  steps: [{ id: "a", name: "Walk" }],
};

// Each row has the change made here, the one made by others, and whether they collide. From "Call
// Tim", "Ball Tim" here and "Call Tom" there do; "Call Tom" on both sides does not. Two different
// colors do not either, since only texts are guarded.
test.each<[string, (draft: Plan) => void, Partial<Plan>, boolean]>([
  ["the same text", (draft) => (draft.title = "Ball Tim"), { title: "Call Tom" }, true],
  ["in the same way", (draft) => (draft.title = "Call Tom"), { title: "Call Tom" }, false],
  ["what is emptied here", (draft) => delete draft.title, { title: "Call Tom" }, true],
  ["another text", (draft) => (draft.title = "Ball"), { texts: {} }, false],
  ["nothing but a choice", (draft) => (draft.color = "blue"), { color: "green" }, false],
  [
    "another language",
    (draft) => (draft.texts.en!.heading = "Pier"),
    { texts: { en: { heading: "Quay" }, de: { heading: "Hafen" } } },
    false,
  ],
  [
    "the name of an entry",
    (draft) => (draft.steps[0]!.name = "Run"),
    { steps: [{ id: "a", name: "Sit" }] },
    true,
  ],
])("a text is in danger where others have changed %s", (_what, write, theirs, isInDanger) => {
  const edited = new EditedRecord(plan);
  write(edited.draft);
  expect(edited.written.haveCollidedWith(plan)).toBe(false);
  expect(edited.written.haveCollidedWith({ ...plan, ...theirs })).toBe(isInDanger);
});

test("a text that was left and found again is still based on the one that its writer knew", async () => {
  const theirs = { ...plan, title: "Call Tom" };
  const left = new EditedRecord(plan);
  left.draft.title = "Call Ada";
  const between = new EditedRecord(theirs);
  between.giveBack(left.takeChanges());
  const again = new EditedRecord(theirs);
  // The changes carry their base along: "Call Ada" was written over "Call Tim", and still collides
  // with "Call Tom" after passing through an edit that already had the latter.
  again.giveBack(between.takeChanges());
  expect(again.draft.title).toBe("Call Ada");
  expect(again.written.haveCollidedWith(theirs)).toBe(true);
  // Seeing what others write is no consent to replace it.
  again.follow({ ...theirs, color: "blue" });
  expect(again.written.haveCollidedWith(theirs)).toBe(true);
  // Drops the old base with the text, so what is typed next is based on "Call Tom" and no longer
  // collides with it.
  again.reset();
  expect(again.draft).toEqual({ ...theirs, color: "blue" });
  again.draft.title = "Call Ada";
  expect(again.written.haveCollidedWith(theirs)).toBe(false);
  await again.save(async () => undefined);
  again.draft.title = "Call all";
  expect(again.written.haveCollidedWith({ ...theirs, title: "Call Ada" })).toBe(false);
});

test("whoever saves again after a lost answer is not warned of his own words", async () => {
  const edited = new EditedRecord(plan);
  edited.draft.title = "Call Ada";
  edited.written.insist(plan);
  const lost = edited.save(() => Promise.reject(new Error("offline")));
  await expect(lost).rejects.toThrow("offline");
  edited.draft.title = "Call Ada today";
  expect(edited.written.haveCollidedWith(plan)).toBe(false);
  // "Call Ada" may have been stored before the connection broke, so finding it in the record is no
  // change by others. "Call Tom" was neither the base nor ever sent.
  expect(edited.written.haveCollidedWith({ ...plan, title: "Call Ada" })).toBe(false);
  expect(edited.written.haveCollidedWith({ ...plan, title: "Call Tom" })).toBe(true);
});

test("a part that was edited by itself comes back over what others have made of the record", () => {
  const edited = new EditedRecord(plan);
  edited.draft.title = "Call Ada";
  // Based on the draft, not on the record: its title starts from "Call Ada", which the others have
  // never seen.
  const part = new EditedRecord({ title: edited.draft.title, steps: edited.takeCopy().steps });
  part.draft.title = "Call Ada today";
  part.draft.steps[0]!.name = "Run";
  const theirs = { ...plan, color: "blue", steps: [{ id: "a", name: "Sit" }] };
  edited.follow(theirs);
  edited.giveBack(part.takeChanges());
  expect(edited.layOver(theirs)).toEqual({ ...theirs, ...part.draft });
  // His own title was never in danger, but the name of the step is.
  expect(edited.written.haveCollidedWith(theirs)).toBe(true);
  // With the step still called "Walk", as it was when the part was opened, "Run" replaces nobody's
  // words.
  expect(edited.written.haveCollidedWith({ ...theirs, steps: plan.steps })).toBe(false);
});

test("whoever goes on after others have changed a record has answered for its parts that are open, too", () => {
  const edited = new EditedRecord(plan);
  const part = new EditedRecord({ title: edited.draft.title });
  part.draft.title = "Call Ada";
  const theirs = { ...plan, title: "Call Tom" };
  edited.follow(theirs);
  // The consent covers "Call Tom" also for the part given back later, which was based on "Call
  // Tim". It does not cover "Call Eva", which came after it.
  edited.written.insist(theirs);
  edited.giveBack(part.takeChanges());
  expect(edited.written.haveCollidedWith(theirs)).toBe(false);
  expect(edited.written.haveCollidedWith({ ...theirs, title: "Call Eva" })).toBe(true);
});

/**
 * A new entry has a `tempId` until the back end gives it an `id`; the same holds for the choices
 * within it.
 */
interface Entry {
  id?: string;
  tempId?: number;
  index?: number;
  title: string;
  choices?: Entry[];
}

/** As the back end stores them. */
const withIds = (entries: Entry[]): Entry[] =>
  entries.map(({ tempId, choices, ...entry }) => ({
    ...entry,
    id: entry.id ?? `given ${tempId}`,
    ...(choices && { choices: withIds(choices) }),
  }));

const food: Entry = { id: "food", index: 0, title: "Food?" };
const song = { tempId: 1, index: 1, title: "Song?", choices: [{ tempId: 2, title: "Any" }] };
const [arrived] = withIds([song]) as [Entry];
/** Somebody else has had the same idea. */
const theirs = { ...arrived, id: "theirs" };
/**
 * Moves to index 2, since the other person's entry already stands at 1.
 */
const mine = { ...arrived, index: 2 };

test.each<[string, (draft: { title: string; items: Entry[] }) => void, object]>([
  ["again", () => undefined, {}],
  [
    "in other words",
    ({ items }) => (items[1]!.choices![0]!.title = "None"),
    { items: [food, theirs, { ...mine, choices: [{ id: "given 2", title: "None" }] }] },
  ],
  ["no more", ({ items }) => void items.pop(), { items: [food, theirs] }],
  ["with the former title", (draft) => (draft.title = "Party"), { title: "Party" }],
])("a new entry that is sent %s after a lost answer is no second one", (_how, edit, changed) => {
  const edited = new EditedRecord({ title: "Party", items: [food] });
  // Cloned because the rows share these entries and some of them edit the draft in place.
  Object.assign(edited.draft, structuredClone({ title: "Feast", items: [food, song] }));
  const before = { title: "Party", items: [food, theirs] };
  // Nothing has been sent yet, so the equal entry in the record is somebody else's, and both must
  // be kept.
  edited.catchUp(before);
  const sent = edited.layOver(before);
  const present = { ...sent, items: withIds(sent.items) };
  expect(present).toEqual({ title: "Feast", items: [food, theirs, mine] });

  edit(edited.draft);
  // The record now holds the song as "given 1", while the draft still knows it by `tempId` 1. They
  // must be taken for one entry, so that later edits change or remove it rather than add another.
  edited.catchUp(present);
  expect(edited.layOver(present)).toEqual({ ...present, ...changed });
});

test("what was left after a lost answer belongs to the entry that has arrived", () => {
  const edited = new EditedRecord({ items: [food] });
  edited.draft.items = [food, song];
  const next = new EditedRecord({ items: [food, arrived] });
  // Apart from ids, the entry left behind equals the one that has arrived, so nothing remains to
  // be saved.
  next.giveBack(edited.takeChanges());
  expect(next.hasChanges).toBe(false);
});

test("a new entry that was left without words is none that somebody else has written", () => {
  const empty = { tempId: 1, names: {} };
  const theirs = { id: "theirs", names: { en: "Holidays" } };
  const edited = new EditedRecord<{ types: object[] }>({ types: [] });
  edited.draft.types = [empty];
  const next = new EditedRecord<{ types: object[] }>({ types: [theirs] });
  next.giveBack(edited.takeChanges());
  // Nothing in the empty entry contradicts "Holidays", but that is not enough to make them one, so
  // both stay.
  expect(next.takeCopy().types).toEqual([theirs, empty]);
});
