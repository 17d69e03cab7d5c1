import type { FormFieldConfig } from "../form";

/** The answer to a question, without the question. */
export function answerOf(question: FormFieldConfig) {
  const { value, otherValue, values, year, month, day, hour, minute } = question;
  return { value, otherValue, values, year, month, day, hour, minute };
}

/** Somebody has begun to answer it. In a grid, rows may still be missing. */
export const isBegun = (question: FormFieldConfig): boolean =>
  Object.values(answerOf(question))
    .flat()
    .some((part) => part !== undefined && part !== null && part !== "");
