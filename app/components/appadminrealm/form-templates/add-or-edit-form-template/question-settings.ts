/*
 * Changes a question of a form template in place: its type with the values this type needs, and
 * the states in which it can be read or written. setType goes through completeQuestion, which
 * fills in what is absent and deletes nothing, so a question can carry choices, rows and bounds at
 * once. Readers and writers travel as options of a multiselect: readersOf and writersOf build them
 * from the question, setReaders and setWriters turn the ticked ones back into states.
 */
import { t, type TextKey } from "@/base/language/texts";
import type {
  DesignedTemplate,
  FlowState,
  FormChoice,
  FormFieldConfig,
  FormFieldType,
} from "@/common/forms/form";
import { newClientId } from "@/common/forms/new-template";
import { QUESTION_TYPES } from "@/common/forms/questions/question-types";
import type { SelectOption } from "@/ui/multiselect/multiselect.controller";

export type ChoiceWord = "option" | "row" | "column";

/** What something to choose is called until its author names it. */
export const usualName = (word: ChoiceWord, index: number) =>
  `${t(`add-or-edit-form-template.label.${word}`)} ${index + 1}`;

export function newChoice(word: ChoiceWord, index: number, language: string): FormChoice {
  // The title exists in one language at first. The index counts from 0 and the name from 1, so
  // index 0 is called 1.
  const title = { [language]: usualName(word, index) };
  return { notPersistedClientId: newClientId(), index, title };
}

/** What the former type had stays: whoever changes it back finds it again. */
export function setType(question: FormFieldConfig, type: FormFieldType, language: string): void {
  question.type = type;
  completeQuestion(question, language);
}

/** Gives a question what its type needs to begin with. */
export function completeQuestion(question: FormFieldConfig, language: string): void {
  const { setting } = QUESTION_TYPES[question.type];
  // hasOtherOption is reset only together with the first choices, so a change between two types
  // with choices keeps it.
  if (setting === "choices" && !question.choices) {
    question.hasOtherOption = false;
    question.choices = [newChoice("option", 0, language)];
  }
  if (setting === "grid" && !question.rows) {
    question.rows = [newChoice("row", 0, language)];
    question.columns = [newChoice("column", 0, language)];
  }
  // A lower bound of 0 is a valid setting, hence the test for a number instead of a truthy value.
  if (setting === "scale" && typeof question.lowerBound !== "number") {
    Object.assign(question, { leftLabel: {}, rightLabel: {} });
    setBounds(question, 1, 5);
  }
}

/** Other apps read the bounds as texts, too. */
export function setBounds(question: FormFieldConfig, lower: number, upper: number): void {
  question.lowerBound = lower;
  // The lower bound wins: 1 and 1 become 1 and 2, and a lower bound raised above the upper one
  // pushes that along.
  question.upperBound = Math.max(upper, lower + 1);
  question.lowerBoundString = String(question.lowerBound);
  question.upperBoundString = String(question.upperBound);
}

// Who sees and fills in a question

const STATES: Partial<Record<FlowState, TextKey>> = {
  INIT: "add-or-edit-form-template.label.state.INIT",
  L1: "add-or-edit-form-template.label.state.L1",
  L2: "add-or-edit-form-template.label.state.L2",
};
/**
 * Stands among the values of the options but is no FlowState, so chosenIn has to drop it before
 * states are stored.
 */
const AFTERWARDS = "afterwards";

type Way = Pick<DesignedTemplate, "type" | "flowType">;

function optionsFor(chosen: FlowState[], { flowType }: Way): SelectOption[] {
  return Object.entries(STATES)
    .filter(([state]) => state !== "L2" || flowType === "LEVEL_TWO")
    .map(([value, text]) => ({
      value,
      description: t(text),
      isChecked: chosen.includes(value as FlowState),
    }));
}

export function readersOf(question: FormFieldConfig, way: Way): SelectOption[] {
  const options = optionsFor(question.readable, way);
  if (way.type !== "form") return options;
  const description = t("add-or-edit-form-template.label.visible-to-all-users-after-completion");
  // The option is the reverse of the stored flag: it is ticked while filterReadableEnabled is off
  // or not set.
  return [
    ...options,
    { value: AFTERWARDS, description, isChecked: !question.filterReadableEnabled },
  ];
}

export const writersOf = (question: FormFieldConfig, way: Way) =>
  optionsFor(question.writable, way);

/** What is done can be read by whoever has seen it before, at least. */
export function setReaders(question: FormFieldConfig, options: SelectOption[]): void {
  const afterwards = options.find(({ value }) => value === AFTERWARDS);
  // Where the option was not offered, as with a survey, the flag stays as it was.
  if (afterwards) question.filterReadableEnabled = !afterwards.isChecked;
  // The list is built anew from the options, so a state that was not offered drops out, such as L2
  // outside LEVEL_TWO.
  question.readable = [...chosenIn(options), "CONFIRM", "CANCEL"];
}

export function setWriters(question: FormFieldConfig, options: SelectOption[]): void {
  // No state is added here, unlike for readers: with nothing ticked the list is empty.
  question.writable = chosenIn(options);
}

const chosenIn = (options: SelectOption[]) =>
  options
    .filter(({ value, isChecked }) => isChecked && value !== AFTERWARDS)
    .map(({ value }) => value as FlowState);
