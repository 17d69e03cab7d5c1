import type { FormFieldType, FormInstance } from "./form";
import { textOf, writeAnswer } from "./questions/question-types";

const SAYING: FormFieldType[] = ["TEXT", "PARAGRAPH_TEXT", "DATE", "NUMBER"];

/** By which people tell the forms of a template from each other. Without an answer, no later one stands in. */
export function prepareInfoForFirstQuestionAndAnswer({
  items,
}: Pick<FormInstance, "items">): { question: string; answer: string } | undefined {
  const first = items.find(({ type }) => SAYING.includes(type));
  const answer = first && writeAnswer(first);
  return answer ? { question: textOf(first.title), answer } : undefined;
}
