/*
 * Checks the words that toExportTable writes in both of its uses: for one sending, where ids are
 * looked up in the questions, and for all forms of a template, where the answers carry titles. The
 * builders below let a test list each column beside its cell.
 */
import { expect, test } from "vitest";
import type { FormExportColumn, FormExportData, FormFieldConfig, FormFieldType } from "../form";
import { toExportTable } from "./export-table";

/**
 * The title is the id in capitals, so "X" in a row shows that the word came from the question, and
 * "x" that the id was left as it was.
 */
const named = (id: string, index = 0) => ({ id, index, title: { en: id.toUpperCase() } });
const question = (id: string, type: FormFieldType, more: Partial<FormFieldConfig> = {}) =>
  ({ ...named(id), type, ...more }) as FormFieldConfig;

const GRID = question("grid", "GRID", {
  rows: [named("r1"), named("r2"), named("r3")],
  columns: [named("good"), named("poor")],
});
const TICKS = question("ticks", "CHECKBOXES", { choices: [named("x"), named("y")] });
/** Its author has made a text of what was a choice. */
const WORDS = question("words", "TEXT", { choices: [named("old")] });
const QUESTIONS = [GRID, TICKS, WORDS, question("amount", "NUMBER"), question("scale", "SCALE")];

/**
 * Splits the pairs into definitions and a single record, which share nothing but the column's
 * name.
 */
const answers = (...cells: [FormExportColumn, object][]): FormExportData => ({
  definitions: cells.map(([definition]) => definition),
  records: [{ data: cells.map(([{ column }, cell]) => ({ column, ...cell })) }],
});
const about = (itemId: string, type: FormFieldType, rowId?: string) => ({
  column: `${itemId}${rowId ?? ""}`,
  type,
  itemId,
  rowId,
});

// Nine columns go in and eight come out, since LOGIN_SUBMITTER has no head. The column "7" is
// given last and comes first, because whole numbers lead.
test("the answers to a sending take their words from its questions", () => {
  const [head, row] = toExportTable(
    answers(
      [{ column: "login", type: "LOGIN_SUBMITTER" }, { value: "anna@corvane.example" }],
      [about("grid", "GRID", "r1"), { value: "good" }],
      [about("grid", "GRID", "r2"), {}],
      [about("grid", "GRID", "r3"), { value: "poor" }],
      [about("ticks", "CHECKBOXES"), { values: ["x", "gone"], otherValue: "=1+1" }],
      [about("words", "TEXT"), { value: "Soup" }],
      [about("amount", "NUMBER"), { value: "1,234.5" }],
      [about("scale", "SCALE"), { value: "0" }],
      [{ column: "7", type: "USERNAME" }, { value: "Anna" }],
    ),
    QUESTIONS,
  );
  expect(head).toEqual([
    expect.anything(),
    "GRID [R1]",
    "GRID [R2]",
    "GRID [R3]",
    "TICKS",
    "WORDS",
    "AMOUNT",
    "SCALE",
  ]);
  expect(row).toEqual([
    "Anna",
    "GOOD",
    undefined,
    "POOR",
    "X, unknown choice gone, =1+1",
    "Soup",
    1234.5,
    "0",
  ]);
});

// With choices and columns taken away, "a" finds its title in the answer, while "b" has none and
// stays an id instead of becoming an unknown choice.
test("the answers to all forms of a template bring their words", () => {
  const [, row] = toExportTable(
    answers(
      [about("grid", "GRID", "r1"), { value: "old", columnTitle: { en: "As it was" } }],
      [about("ticks", "CHECKBOXES"), { values: ["a", "b"], titles: { a: { en: "First" } } }],
      [about("files", "UPLOAD_IMAGE"), { value: "2" }],
    ),
    QUESTIONS.map((one) => ({ ...one, choices: undefined, columns: undefined })),
  );
  expect(row).toEqual(["As it was", "First, b", expect.stringMatching(/^2 /)]);
});
