import { beforeEach, expect, test } from "vitest";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { SharedForm } from "./shared-form";

const choices = ["a", "b", "c"].map((id, index) => ({ id, index, title: {} }));
const items = [
  { id: "text", type: "TEXT", value: "" },
  { id: "more", type: "PARAGRAPH_TEXT", value: "" },
  { id: "day", type: "DATE", year: 2026, month: 0, day: 1 },
  { id: "ticks", type: "CHECKBOXES", choices, values: ["a"] },
  { id: "grid", type: "GRID", rows: choices, columns: choices },
  { id: "files", type: "UPLOAD_DOCUMENT", values: ["f1"] },
].map((item, index) => ({ ...item, index }) as FormFieldConfig);

/** It keeps what it was sent last. */
let backEnd: FormInstance;
const load = async () => structuredClone(backEnd);
const put = async (form: FormInstance) => void (backEnd = structuredClone(form));
const answerTo = (id: string, { items } = backEnd) => items.find((item) => item.id === id)!;

function open() {
  const form = new SharedForm(backEnd, load);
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
  const question = answerTo("files", birgit.form.draft);
  birgit.write("more", { value: "Birgit" });
  birgit.write("day", { day: 5 });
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
  ]);
  expect(birgit.form.draft).toEqual(backEnd);
  expect(birgit.form.hasChanges).toBe(false);
  // A file that is on its way still finds it.
  expect(answerTo("files", birgit.form.draft)).toBe(question);
});

test("of two who save at the same moment, both are there in the end", async () => {
  const [tom, birgit] = [open(), open()];
  tom.write("text", { value: "Tom" });
  birgit.write("more", { value: "Birgit" });
  await Promise.all([tom.save(), birgit.save()]);
  expect(answerTo("text").value).toBe("");
  await Promise.all([tom.form.takeNews(), birgit.form.takeNews()]);
  expect([tom.form.hasChanges, birgit.form.hasChanges]).toEqual([true, false]);
  await tom.save();
  expect([answerTo("text").value, answerTo("more").value]).toEqual(["Tom", "Birgit"]);

  // What somebody takes back later stays so.
  await tom.form.takeNews();
  await birgit.form.takeNews();
  birgit.write("text", { value: "" });
  await birgit.save();
  await tom.form.takeNews();
  expect([tom.form.hasChanges, answerTo("text", tom.form.draft).value]).toEqual([false, ""]);
});

test("what is typed while the form is asked for goes with it", async () => {
  const { write, save, form } = open();
  write("text", { value: "T" });
  const saving = save();
  write("text", { value: "Tom" });
  await saving;
  expect([answerTo("text").value, form.hasChanges]).toEqual(["Tom", false]);
});
