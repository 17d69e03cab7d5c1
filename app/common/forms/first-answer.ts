import type { FormFieldType, FormInstance } from "./form";
import { textOf, writeAnswer } from "./questions/question-types";

/** Whether the answer tells one form from another. */
const TELLS_APART: Record<FormFieldType, boolean> = {
  TEXT: true,
  PARAGRAPH_TEXT: true,
  DATE: true,
  NUMBER: true,
  MULTIPLE_CHOICE: false,
  CHECKBOXES: false,
  DROP_DOWN: false,
  UPLOAD_DOCUMENT: false,
  UPLOAD_IMAGE: false,
  SCALE: false,
  GRID: false,
  TIME: false,
};

/** By which people tell the forms of a template from each other. Without an answer, no later one stands in. */
export function prepareInfoForFirstQuestionAndAnswer({
  items,
}: Pick<FormInstance, "items">): { question: string; answer: string } | undefined {
  const first = items.find(({ type }) => TELLS_APART[type]);
  const answer = first && writeAnswer(first);
  return answer ? { question: textOf(first.title), answer } : undefined;
}
