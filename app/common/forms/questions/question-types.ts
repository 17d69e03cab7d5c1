import {
  mdiCalendarBlankOutline,
  mdiCheckboxBlankOutline,
  mdiCheckboxMarkedOutline,
  mdiClockOutline,
  mdiFormDropdown,
  mdiGrid,
  mdiImageOutline,
  mdiNumeric,
  mdiPaperclip,
  mdiRadioboxBlank,
  mdiRadioboxMarked,
  mdiRayStartEnd,
  mdiTextLong,
  mdiTextShort,
} from "@quasar/extras/mdi-v7";
import { counted } from "@/base/language/numbers";
import { t, type TextKey } from "@/base/language/texts";
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { toTypedNumber } from "@/common/profile-fields/decimal-number";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import type { FormChoice, FormFieldConfig, FormFieldType, GridCell } from "../form";
import { isThere } from "./answer";

/** All that is peculiar to a type of question, but for how it is drawn. */
interface QuestionType {
  icon: string;
  /** As its author chooses it. */
  name: TextKey;
  /** What stands in the place of the answer while its author writes it, and has nothing else to set. */
  hint?: TextKey;
  /** What its author sets besides what all questions have. */
  setting?: "choices" | "grid" | "scale";
  /** What stands before each thing to choose. Without it, their numbers do. */
  mark?: string;
  isAnswered: (question: FormFieldConfig) => boolean;
  /** The parts of the answer in words. Nothing for no answer. */
  write: (question: FormFieldConfig, language?: string) => string[];
  /** Its answer is files, by their ids. */
  hasFiles?: true;
  /** What readers see where nobody has answered: before it was sent, and then. */
  none?: { before: TextKey; then: TextKey };
}

const hasOther = ({ otherValue }: FormFieldConfig) =>
  otherValue !== undefined && otherValue !== null;
const given = ({ values }: FormFieldConfig) => values?.filter(isThere) ?? [];

/** In the language that the form is read in, else in that of the person. */
export const textOf = (text: LanguageContainer | undefined, language?: string) =>
  inject(VlLanguageService).getLanguageContentViaContainer(text, language) ?? "";

/** What somebody has chosen, in words. */
export function titleOf(
  entries: readonly FormChoice[] | undefined,
  id: unknown,
  language?: string,
): string | undefined {
  const entry = entries?.find((one) => one.id === id);
  return entry && textOf(entry.title, language);
}

export const countFiles = (count: number) =>
  counted(count, t("common.label.file"), t("common.label.files"));
export const countImages = (count: number) =>
  counted(count, t("common.label.image"), t("common.label.images"));

/** Somebody who has chosen to write another answer has answered, also without a word. */
const withValue: Pick<QuestionType, "isAnswered" | "write"> = {
  isAnswered: (question) => isThere(question.value) || hasOther(question),
  write: ({ value }) => (isThere(value) ? [String(value)] : []),
};

const withChoices: Pick<QuestionType, "setting" | "isAnswered" | "write"> = {
  setting: "choices",
  isAnswered: (question) =>
    isThere(question.value) || given(question).length > 0 || hasOther(question),
  write: (question, language) => {
    const { value, choices, otherValue } = question;
    const chosen = [value, ...given(question)].map((id) => titleOf(choices, id, language));
    return [...chosen, otherValue].filter((text): text is string => isThere(text));
  },
};

const withFiles = (
  inWords: (count: number) => string,
): Pick<QuestionType, "hasFiles" | "isAnswered" | "write"> => ({
  hasFiles: true,
  isAnswered: (question) => given(question).length > 0,
  write: (question) => {
    const { length } = given(question);
    return length > 0 ? [inWords(length)] : [];
  },
});

export const QUESTION_TYPES: Record<FormFieldType, QuestionType> = {
  TEXT: {
    icon: mdiTextShort,
    name: "add-or-edit-form-template.label.form-field-type.text",
    hint: "add-or-edit-form-template.label.short_text",
    ...withValue,
  },
  PARAGRAPH_TEXT: {
    icon: mdiTextLong,
    name: "add-or-edit-form-template.label.form-field-type.paragraph_text",
    hint: "add-or-edit-form-template.label.long_text",
    ...withValue,
  },
  NUMBER: {
    icon: mdiNumeric,
    name: "add-or-edit-form-template.label.form-field-type.number",
    hint: "add-or-edit-form-template.label.form-field-type.number",
    ...withValue,
    write: (question) => withValue.write(question).map(toTypedNumber),
  },
  MULTIPLE_CHOICE: {
    icon: mdiRadioboxMarked,
    name: "add-or-edit-form-template.label.form-field-type.multiple_choice",
    mark: mdiRadioboxBlank,
    ...withChoices,
  },
  CHECKBOXES: {
    icon: mdiCheckboxMarkedOutline,
    name: "add-or-edit-form-template.label.form-field-type.checkboxes",
    mark: mdiCheckboxBlankOutline,
    ...withChoices,
  },
  DROP_DOWN: {
    icon: mdiFormDropdown,
    name: "add-or-edit-form-template.label.form-field-type.drop_down",
    ...withChoices,
  },
  UPLOAD_DOCUMENT: {
    icon: mdiPaperclip,
    name: "add-or-edit-form-template.label.form-field-type.file_upload",
    hint: "add-or-edit-form-template.label.add_file",
    none: {
      before: "common.link.label.add_documents",
      then: "add-or-edit-form-template.label.no_file_uploaded",
    },
    ...withFiles(countFiles),
  },
  UPLOAD_IMAGE: {
    icon: mdiImageOutline,
    name: "add-or-edit-form-template.label.form-field-type.image_upload",
    hint: "add-or-edit-form-template.label.add_image",
    none: {
      before: "common.label.add-image",
      then: "add-or-edit-form-template.label.no_image_uploaded",
    },
    ...withFiles(countImages),
  },
  SCALE: {
    icon: mdiRayStartEnd,
    name: "add-or-edit-form-template.label.form-field-type.scale",
    setting: "scale",
    ...withValue,
  },
  GRID: {
    icon: mdiGrid,
    name: "add-or-edit-form-template.label.form-field-type.grid",
    setting: "grid",
    mark: mdiRadioboxBlank,
    isAnswered: (question) => (question.rows ?? []).every((row) => cellOf(question, row)),
    write: (question, language) =>
      (given(question) as GridCell[]).map(({ rowId, columnId }) => {
        const row = titleOf(question.rows, rowId, language) ?? "";
        return `[${row}] [${titleOf(question.columns, columnId, language) ?? ""}]`;
      }),
  },
  DATE: {
    icon: mdiCalendarBlankOutline,
    name: "add-or-edit-form-template.label.form-field-type.date",
    hint: "add-or-edit-form-template.label.date",
    none: {
      before: "add-or-edit-form-template.label.select_date",
      then: "add-or-edit-form-template.label.no_date_selected",
    },
    isAnswered: ({ year }) => isThere(year),
    write: ({ year, month, day }) =>
      isThere(year)
        ? [inject(VlDateFormatService).format(new Date(year!, month ?? 0, day ?? 1), "ll")]
        : [],
  },
  TIME: {
    icon: mdiClockOutline,
    name: "add-or-edit-form-template.label.form-field-type.time",
    hint: "add-or-edit-form-template.label.time",
    none: {
      before: "add-or-edit-form-template.label.select_time",
      then: "add-or-edit-form-template.label.no_time_selected",
    },
    isAnswered: ({ hour }) => isThere(hour),
    write: ({ hour, minute }) =>
      isThere(hour)
        ? [inject(VlDateFormatService).formatTime(new Date(2000, 0, 1, hour!, minute ?? 0))]
        : [],
  },
};

/** A newer app may have made questions of other types. */
export const isKnown = ({ type }: Pick<FormFieldConfig, "type">) => type in QUESTION_TYPES;

export const isAnswered = (question: FormFieldConfig) =>
  QUESTION_TYPES[question.type].isAnswered(question);

/** The answer as one text, as lists and documents show it. Empty for no answer. */
export const writeAnswer = (question: FormFieldConfig, language?: string) =>
  QUESTION_TYPES[question.type].write(question, language).join(", ");

/** What was chosen in a row of a grid. */
export function cellOf({ values }: FormFieldConfig, { id }: FormChoice): GridCell | undefined {
  return (
    (values as (GridCell | null)[] | undefined)?.find((cell) => cell?.rowId === id) ?? undefined
  );
}

/**
 * Ticks and cells stand at the places of their choices and rows, wherever the back end has put them. What
 * the template no longer has goes.
 */
export function arrangeAnswer(question: FormFieldConfig): FormFieldConfig {
  const { type, values, choices = [], rows = [] } = question;
  if (!values) return question;
  if (type === "CHECKBOXES") {
    return { ...question, values: choices.map(({ id }) => (values.includes(id!) ? id! : null)) };
  }
  if (type === "GRID") {
    return { ...question, values: rows.map((row) => cellOf(question, row) ?? null) };
  }
  return question;
}
