/*
 * Checks the settings of a question on objects from newQuestion, without a screen. One test
 * follows the bounds of a scale through changes of type, the other follows the readers from
 * options to stored states.
 */
import { expect, test } from "vitest";
import { newQuestion } from "@/common/forms/new-template";
import { readersOf, setBounds, setReaders, setType } from "./question-settings";

test("a scale begins at 0 or 1 and has two values at least, and keeps what was set", () => {
  const question = newQuestion("form", "LEVEL_ONE");
  setType(question, "SCALE", "en");
  expect(question).toMatchObject({ lowerBound: 1, upperBound: 5, upperBoundString: "5" });
  setBounds(question, 0, 1);
  // An upper bound equal to the lower one is pushed up to 2.
  setBounds(question, 1, 1);
  expect([question.lowerBound, question.upperBound]).toEqual([1, 2]);
  setBounds(question, 0, 7);
  question.leftLabel = { en: "Never" };
  setType(question, "TEXT", "en");
  setType(question, "SCALE", "en");
  expect(question).toMatchObject({ lowerBound: 0, upperBound: 7, leftLabel: { en: "Never" } });
});

test("who has seen an answer before still sees it when all is done", () => {
  const question = newQuestion("form", "LEVEL_TWO");
  const way = { type: "form", flowType: "LEVEL_TWO" } as const;
  const options = readersOf(question, way);
  expect(options.map(({ isChecked }) => isChecked)).toEqual([true, true, true, true]);
  // INIT alone stays ticked. The unticked last option turns the filter on, and CONFIRM and CANCEL
  // are added regardless.
  setReaders(
    question,
    options.map((option, index) => ({ ...option, isChecked: index === 0 })),
  );
  expect(question.readable).toEqual(["INIT", "CONFIRM", "CANCEL"]);
  expect(question.filterReadableEnabled).toBe(true);
  // A survey has no option for afterwards and LEVEL_ONE has no L2, so INIT and L1 are left.
  expect(readersOf(question, { type: "survey", flowType: "LEVEL_ONE" })).toHaveLength(2);
});
