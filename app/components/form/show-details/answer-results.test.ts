/*
 * Feeds small hand-made exports to toResults and checks what comes back for a single question,
 * from the bars of a scale to a list of files. resultOf builds an export with one column and one
 * record per cell, so that each cell stands for one person; the grid test builds its own, because
 * a grid has a column for each of its rows. The text table is set before each test, since the
 * label of a chart's series is a translated count.
 */
import { beforeEach, expect, test } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import type { FormExportCell, FormFieldConfig, FormFieldType } from "@/common/forms/form";
import { toResults } from "./answer-results";

beforeEach(async () => {
  setTable("test", { "form-view-answers.label.n_answers": "{{count}} answers" });
  await useTables(["test"]);
});

const entry = (id: string) => ({ id, index: 0, title: { en: id } });

/** What comes of one question that each of several people has answered with one cell. */
function resultOf(
  type: FormFieldType,
  cells: Omit<FormExportCell, "column">[],
  more: Partial<FormFieldConfig> = {},
) {
  const question = { ...entry("q"), type, ...more } as FormFieldConfig;
  const data = {
    definitions: [{ column: "c", type, itemId: "q" }],
    records: cells.map((cell) => ({ data: [{ column: "c", ...cell }] })),
  };
  return toResults(data, [question]).get("q")!;
}

test("a scale has a bar for each of its values", () => {
  const { count, chart } = resultOf("SCALE", [{ value: "2" }, { value: "2" }, { value: "5" }], {
    lowerBound: 1,
    upperBound: 5,
  });
  expect(count).toBe(3);
  expect(chart).toMatchObject({ labels: ["1", "2", "3", "4", "5"], total: 3 });
  // Five places for the values 1 to 5: 2 was chosen twice, 5 once, and values nobody chose stay as
  // 0.
  expect(chart!.series).toEqual([{ label: "3 answers", values: [0, 2, 0, 0, 1] }]);
});

test("who ticks boxes and writes something else has answered once, and all of it counts", () => {
  const { count, shares } = resultOf(
    "CHECKBOXES",
    [
      { values: ["x", "y"] },
      { values: ["x", "z"] },
      { values: ["x"], otherValue: "w" },
      { values: ["y"] },
      { values: [] },
    ],
    { choices: [entry("x"), entry("y"), entry("z")] },
  );
  // The person with an empty list has not answered, so four of five remain. Each share is divided
  // by these four, 3 / 4 for x, and together they may exceed 100%.
  expect(count).toBe(4);
  expect(shares!.map(({ label, text }) => `${label}: ${text}`)).toEqual([
    "x: 3 · 75.0%",
    "y: 2 · 50.0%",
    "z: 1 · 25.0%",
    "w: 1 · 25.0%",
  ]);
});

test("a grid counts the people, and each of its rows by columns", () => {
  const rows = [entry("r1"), entry("r2")];
  const columns = [entry("good"), entry("poor")];
  const question = { ...entry("q"), type: "GRID", rows, columns } as Partial<FormFieldConfig>;
  const definitions = ["r1", "r2"].map((rowId) => ({
    column: rowId,
    type: "GRID" as const,
    itemId: "q",
    rowId,
  }));
  const answer = (r1: string, r2?: string) => ({
    data: [
      { column: "r1", value: r1 },
      { column: "r2", value: r2 },
    ],
  });
  // The second person leaves r2 out, and the third names a column the grid does not have: that
  // person counts, but shows up in no series.
  const records = [answer("good", "poor"), answer("good"), answer("gone")];
  const { count, chart } = toResults({ definitions, records }, [question as FormFieldConfig]).get(
    "q",
  )!;
  expect(count).toBe(3);
  expect(chart!.series.map(({ values }) => values)).toEqual([
    [2, 0],
    [0, 1],
  ]);
});

// Compared as plain text, "10" would stand before "9". Texts keep the order they were given in,
// and the empty one is dropped from the count too.
test.each([
  ["NUMBER", ["10", "9", "1,100", "100"], ["9", "10", "100", "1,100"]],
  ["DATE", ["2026-12-01", "2025-12-24"], ["2025-12-24", "2026-12-01"]],
  ["TEXT", ["b", "", "a"], ["b", "a"]],
] as const)("answers of the type %s stand in their order", (type, given, expected) => {
  const { count, answers } = resultOf(
    type,
    given.map((value) => ({ value })),
  );
  expect(answers).toEqual(expected);
  expect(count).toBe(expected.length);
});

test("times are written as people read them", () => {
  const { answers, write } = resultOf(
    "TIME",
    ["14:30", "2:15 PM", "09:05"].map((value) => ({ value })),
  );
  // Sorting comes first and works on the raw answers, so "2:15 PM" stays last, and writing leaves
  // it as it is.
  expect(answers!.map(write!)).toEqual(["9:05 AM", "2:30 PM", "2:15 PM"]);
});

test("files count one by one, each with the form it stands in", () => {
  const file = (formId: string, galleryId: string) => ({ formId, galleryId });
  const { count, files } = resultOf("UPLOAD_IMAGE", [
    { value: "2", values: [file("f1", "a"), file("f1", "b")] },
    { value: "1", values: [file("f2", "c")] },
  ]);
  expect(count).toBe(3);
  expect(files!.at(-1)).toEqual(file("f2", "c"));
});
