import type { FormFieldConfig, FormInstance } from "../../form";
import type { AnswerCheck } from "../answer-check";

/** The form that a question stands in: its files are kept there. */
export type FormOfQuestion = Pick<FormInstance, "id" | "templateId"> &
  Partial<Pick<FormInstance, "flowState">>;

/** What each control gets of its question, into which it writes the answer. */
export interface ControlProps {
  question: FormFieldConfig;
  language?: string;
  isReadOnly: boolean;
  /** What is missing shows. */
  isWrong: boolean;
  /** Under which this question reports what holds the form up. */
  id: string;
  check: AnswerCheck;
  form?: FormOfQuestion;
}
