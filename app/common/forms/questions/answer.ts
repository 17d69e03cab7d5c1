import type { FormFieldConfig } from "../form";

/** The answer to a question, without the question. */
export function answerOf(question: FormFieldConfig) {
  const { value, otherValue, values, year, month, day, hour, minute } = question;
  return { value, otherValue, values, year, month, day, hour, minute };
}

export const isThere = <T>(value: T | undefined | null | ""): value is T =>
  value !== undefined && value !== null && value !== "";

/** Somebody has begun to answer it. In a grid, rows may still be missing. */
export const isBegun = (question: FormFieldConfig): boolean =>
  Object.values(answerOf(question)).flat().some(isThere);
