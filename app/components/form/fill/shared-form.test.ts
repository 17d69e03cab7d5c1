/*
 * Opens one form as two or more people, or as one person in two windows, against a back end that
 * is a variable in memory, and checks what SharedForm makes of their answers. The writing goes
 * straight into a draft; a save first loads the present form, merges it and then sends the whole
 * of it. Because nobody hears of another's save until his own next load, the order of opening,
 * writing, saving and takeNews in a test decides who has seen what. Each test starts from the same
 * questions.
 */
import { beforeEach, expect, test } from "vitest";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { SharedForm } from "./shared-form";

const choices = ["a", "b", "c"].map((id, index) => ({ id, index, title: {} }));
/**
 * The order counts: expectations on the items compare them by position, and one test overwrites
 * places 0 and 1 directly.
 */
const items = [
  { id: "text", type: "TEXT", value: "" },
  { id: "more", type: "PARAGRAPH_TEXT", value: "" },
  { id: "day", type: "DATE", year: 2026, month: 0, day: 1 },
  { id: "ticks", type: "CHECKBOXES", choices, values: ["a"] },
  { id: "grid", type: "GRID", rows: choices, columns: choices },
  { id: "files", type: "UPLOAD_DOCUMENT", values: ["f1"] },
  { id: "number", type: "NUMBER" },
  { id: "choice", type: "MULTIPLE_CHOICE", choices, value: "a" },
].map((item, index) => ({ ...item, index }) as FormFieldConfig);

/** It keeps what it was sent last. */
let backEnd: FormInstance;
/**
 * Copies on both ways keep a draft from sharing objects with the back end, where writing would
 * change the stored form without any save.
 */
const load = async () => structuredClone(backEnd);
/**
 * The whole form is replaced, so a save that had not merged the others' answers first would wipe
 * them out.
 */
const put = async (form: FormInstance) => void (backEnd = structuredClone(form));
/**
 * The default is evaluated at each call, so without a second argument it reads what the back end
 * holds at that moment.
 */
const answerTo = (id: string, { items } = backEnd) => items.find((item) => item.id === id)!;

function open() {
  const form = new SharedForm(backEnd, load);
  // Fields that aren't named keep their value: writing a day leaves year and month as they were in
  // this draft.
  const write = (id: string, answer: Partial<FormFieldConfig>) =>
    Object.assign(answerTo(id, form.draft), answer);
  return { form, write, save: () => form.save(put) };
}

beforeEach(() => {
  backEnd = { id: "f", items } as FormInstance;
});

test("two who fill in one form lose nothing, and see each other's answers", async () => {
  const [tom, birgit] = [open(), open()];
  const cell = (rowId: string) => ({ rowId, columnId: "c" });
  tom.write("text", { value: "Tom" });
  tom.write("day", { month: 1 });
  tom.write("ticks", { values: ["a", "b", null] });
  tom.write("grid", { values: [cell("a"), null, null] });
  tom.write("files", { values: ["f1", "f2"] });
  await tom.save();
  // Held from before the save, to compare the object itself at the end: taking news must update
  // the question in place and not swap it.
  const question = answerTo("files", birgit.form.draft);
  birgit.write("more", { value: "Birgit" });
  // A date is one answer. Tom has saved month 1 with day 1, Birgit still has month 0, so her day 5
  // is saved with her month 0 and his month is dropped.
  birgit.write("day", { day: 5 });
  // Ticks are merged by place. She cleared place 0, which held "a", so null counts; place 1 was
  // empty for her before and still is, so Tom's "b" stays: [null, "b", null].
  birgit.write("ticks", { values: [null, null, null] });
  birgit.write("grid", { values: [null, null, cell("c")] });
  await birgit.save();
  expect(backEnd.items).toMatchObject([
    { value: "Tom" },
    { value: "Birgit" },
    { month: 0, day: 5 },
    { values: [null, "b", null] },
    { values: [cell("a"), null, cell("c")] },
    { values: ["f1", "f2"] },
    {},
    { value: "a" },
  ]);
  expect(birgit.form.draft).toEqual(backEnd);
  expect([birgit.form.hasChanges, birgit.form.isDisputed]).toEqual([false, false]);
  // A file that is on its way still finds it.
  expect(answerTo("files", birgit.form.draft)).toBe(question);
});

test("of two who save at the same moment, both are there in the end", async () => {
  const [tom, birgit] = [open(), open()];
  tom.write("text", { value: "Tom" });
  birgit.write("more", { value: "Birgit" });
  // Both load the empty form before either sends, so neither merges the other's words. Birgit's
  // form arrives second and overwrites Tom's, which leaves the text empty.
  await Promise.all([tom.save(), birgit.save()]);
  expect(answerTo("text").value).toBe("");
  await Promise.all([tom.form.takeNews(), birgit.form.takeNews()]);
  expect([tom.form.hasChanges, birgit.form.hasChanges]).toEqual([true, false]);
  await tom.save();
  expect([answerTo("text").value, answerTo("more").value]).toEqual(["Tom", "Birgit"]);

  // What somebody takes back later stays so.
  await tom.form.takeNews();
  // Birgit has to see "Tom" before she clears it. Her draft still held "" from before his second
  // save, and writing "" over that would be no change at all.
  await birgit.form.takeNews();
  birgit.write("text", { value: "" });
  await birgit.save();
  // Tom's last save was settled when he took news after it. The empty text is therefore a
  // deletion, and not a lost save that would bring "Tom" back as a change.
  await tom.form.takeNews();
  expect([tom.form.hasChanges, answerTo("text", tom.form.draft).value]).toEqual([false, ""]);
});

test("what is typed while the form is asked for goes with it", async () => {
  const { write, save, form } = open();
  write("text", { value: "T" });
  // Not awaited on purpose: the next write falls between asking for the form and its arrival. The
  // draft is copied after the loading, so "Tom" goes along and not "T".
  const saving = save();
  write("text", { value: "Tom" });
  await saving;
  expect([answerTo("text").value, form.hasChanges]).toEqual(["Tom", false]);
});

type Answer = Partial<FormFieldConfig>;

// Tom saves first, and Birgit writes hers without having seen his. As text, 15 contains 5 just as
// "At the Quay" contains "Quay", yet a number counts as another answer and is disputed.
test.each<{ has: string; id?: string; theirs: Answer; mine: Answer; isDisputed: boolean }>([
  { has: "other words", theirs: { value: "Quay" }, mine: { value: "Pier" }, isDisputed: true },
  {
    has: "the same words, and more",
    theirs: { value: "Quay" },
    mine: { value: "At the Quay" },
    isDisputed: false,
  },
  {
    has: "another number",
    id: "number",
    theirs: { value: 5 },
    mine: { value: 15 },
    isDisputed: true,
  },
  {
    has: "another day",
    id: "day",
    theirs: { day: 2 },
    mine: { day: 3 },
    isDisputed: false,
  },
  {
    has: "a choice in the place of words",
    id: "choice",
    theirs: { value: null, otherValue: "Quay" },
    mine: { value: "b", otherValue: null },
    isDisputed: true,
  },
])("who has $has in the place of somebody's unseen answer", async (answers) => {
  const { id = "text", theirs, mine, isDisputed } = answers;
  const [tom, birgit] = [open(), open()];
  tom.write(id, theirs);
  await tom.save();
  birgit.write(id, mine);
  birgit.write("more", { value: "Birgit" });
  await birgit.save();
  expect(birgit.form.isDisputed).toBe(isDisputed);
  expect(answerTo(id, birgit.form.draft)).toMatchObject(mine);
  // While it is disputed, the back end keeps Tom's answer although her draft shows her own;
  // otherwise hers has replaced it.
  expect(answerTo(id)).toMatchObject(isDisputed ? theirs : mine);
  // Nothing else waits for the decision.
  expect([answerTo("more").value, birgit.form.canBeSaved]).toEqual(["Birgit", false]);
});

test("the person decides whose words count, once; who gives in has his own", async () => {
  const [tom, birgit] = [open(), open()];
  tom.write("text", { value: "Quay" });
  await tom.save();
  birgit.write("text", { value: "Pier" });
  await birgit.save();
  // Her failed attempt has already made "Quay" the known state, so the next save finds nothing
  // unseen in the text and doesn't ask her again.
  birgit.form.insist();
  expect(birgit.form.canBeSaved).toBe(true);
  await birgit.save();
  expect([answerTo("text").value, birgit.form.isDisputed]).toEqual(["Pier", false]);

  tom.write("text", { value: "Quay 7" });
  await tom.save();
  // Returns his own words, so that they can still be offered to him, and puts "Pier" into the
  // draft in their place.
  expect(tom.form.giveIn().items).toMatchObject([{ value: "Quay 7" }]);
  expect([answerTo("text", tom.form.draft).value, tom.form.hasChanges]).toEqual(["Pier", false]);
});

test("of two who write the same answer at the same moment, the one whose words are gone decides", async () => {
  const [tom, birgit] = [open(), open()];
  tom.write("text", { value: "Quay" });
  birgit.write("text", { value: "Pier" });
  await Promise.all([tom.save(), birgit.save()]);
  await Promise.all([tom.form.takeNews(), birgit.form.takeNews()]);
  // Birgit finds her own words in the back end. Tom finds "Pier" where he had sent "Quay", so the
  // decision falls to him.
  expect([tom.form.isDisputed, birgit.form.isDisputed]).toEqual([true, false]);
  expect(answerTo("text", tom.form.draft).value).toBe("Quay");
});

test("nobody has to decide about his own words: saved without an answer, or in another window", async () => {
  const [here, other] = [open(), open()];
  here.write("text", { value: "Quay" });
  // The form arrives, but the sender sees an error. What was sent is remembered before the
  // sending, so the next load recognises "Quay" as his own and not as somebody else's.
  const lost = here.form.save(async (form) => {
    await put(form);
    throw new Error("No line");
  });
  await expect(lost).rejects.toThrow();
  here.write("text", { value: "Pier" });
  await here.save();
  expect([answerTo("text").value, here.form.isDisputed]).toEqual(["Pier", false]);

  await other.form.takeNews();
  other.write("text", { value: "Gate" });
  await other.save();
  // With true, the last save is forgotten. Otherwise "Gate" in the place of the "Pier" just sent
  // would look like another person's words.
  await here.form.takeNews(true);
  expect([answerTo("text", here.form.draft).value, here.form.isDisputed]).toEqual(["Gate", false]);
});

test("what was left waits for the decision, too, also where it was already to be made", async () => {
  const left = open();
  left.write("text", { value: "Pier" });
  const before = left.form.takeChanges();
  const tom = open();
  tom.write("text", { value: "Quay" });
  await tom.save();
  await left.save();
  // The first changes date from before Tom's save, so the dispute is found by comparing. In the
  // second, "Quay" is already the known state, and the list of disputed pieces has to carry it
  // over.
  for (const changes of [before, left.form.takeChanges()]) {
    const { form } = open();
    form.giveBack(structuredClone(changes));
    expect([answerTo("text", form.draft).value, form.isDisputed]).toEqual(["Pier", true]);
  }
});

test("who composes a campaign in two windows loses none of its texts", async () => {
  backEnd = { ...backEnd, title: { en: "Yard" }, description: { en: "<p>Ice</p>" } };
  const [one, other] = [open(), open()];
  one.form.draft.description.en = "<p>Ice at <b>gate 2</b></p>";
  await one.save();
  other.form.draft.title.en = "Icy yard";
  other.form.draft.description.en = "<p>Snow</p>";
  await other.save();
  // Title and description are separate pieces: the new title is saved at once, while the
  // description waits for a decision.
  expect(backEnd).toMatchObject({
    title: { en: "Icy yard" },
    description: { en: "<p>Ice at <b>gate 2</b></p>" },
  });
  expect(other.form.giveIn().description).toEqual({ en: "<p>Snow</p>" });
});

test("only what others have changed in an answer counts as news, and not how it is stored", async () => {
  const [tom, birgit] = [open(), open()];
  tom.write("text", { value: "Quay" });
  await tom.save();
  await birgit.form.takeNews();
  expect(birgit.form.changedByOthers).toEqual(["text"]);
  // The save above has put a copy in the back end, so this leaves the questions shared by the
  // tests alone. A space at the end, an empty list or null for "" is no news.
  backEnd.items[0] = { ...answerTo("text"), value: "Quay ", values: [] };
  backEnd.items[1] = { ...answerTo("more"), value: null };
  await birgit.form.takeNews();
  expect(birgit.form.changedByOthers).toEqual([]);
});
