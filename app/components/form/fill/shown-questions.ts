import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { waitsForMe } from "@/common/forms/form-history";
import { isAnswered, isKnown, QUESTION_TYPES } from "@/common/forms/questions/question-types";

/** The person can send it on. Otherwise somebody else has it, or it is done. */
export const isInHand = (form: FormInstance) => form.flowState === "INIT" || waitsForMe(form);

/**
 * Those that whoever has the form may see, and this app knows. Who reads a campaign isn't told which files
 * it lacks.
 */
export function shownQuestions({ items, flowState, type }: FormInstance): FormFieldConfig[] {
  const isRead = type === "campaign" && flowState === "L1";
  const isLackingFiles = (question: FormFieldConfig) =>
    isRead && QUESTION_TYPES[question.type].hasFiles && !isAnswered(question);
  return items.filter(
    (question) =>
      isKnown(question) && question.readable.includes(flowState) && !isLackingFiles(question),
  );
}

export function isReadOnly(
  { flowState, assignedToMe }: FormInstance,
  { writable }: FormFieldConfig,
): boolean {
  // Other clients may leave it out.
  const isClosed = Boolean(writable) && !writable.includes(flowState);
  return isClosed || (flowState !== "INIT" && !assignedToMe);
}
