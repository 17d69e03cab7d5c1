/*
 * Turns the exported answers to forms into rows of cells. The columns are settled first: each
 * definition is joined with its question and given a head, those without a head fall out, and the
 * rest are put in order. Every record is then read in that same order, each cell passing through
 * the format for its type. Words for ids come from the answer or from the question, so what a
 * caller leaves in the questions decides which of the two is used.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import type { Cell } from "@/ui/spreadsheets/write-spreadsheet";
import type {
  FlowState,
  FormExportCell,
  FormExportColumn,
  FormExportData,
  FormExportType,
  FormFieldConfig,
  FormFieldType,
} from "../form";
import { stateText } from "../form-words";
import {
  countFiles,
  countImages,
  isKnown,
  QUESTION_TYPES,
  textOf,
  titleOf,
} from "../questions/question-types";

type AboutForm = Exclude<FormExportType, FormFieldType>;
type Format = (cell: FormExportCell, question?: FormFieldConfig) => Cell;

const submitter = (what: string) => `${t("common.label.submitter")} - ${what}`;
const processor = (what: string) => `${t("common.label.processor")} - ${what}`;

/** What is told of a form beside its answers. Addresses and numbers by which people sign in stay out. */
const HEADS: Record<AboutForm, (() => string) | undefined> = {
  LOGIN: undefined,
  LOGIN_SUBMITTER: undefined,
  LOGIN_PROCESSOR_1: undefined,
  LOGIN_PROCESSOR_2: undefined,
  // The heads are functions so that t runs when a table is made, not when this module loads.
  USERID: () => "User ID",
  USERNAME: () => t("common.label.name"),
  USERID_SUBMITTER: () => submitter("User ID"),
  USERNAME_SUBMITTER: () => submitter(t("common.label.name")),
  SUBMISSION_DATE_SUBMITTER: () => submitter(t("common.label.submission_date")),
  USERID_PROCESSOR_1: () => processor("User ID"),
  USERNAME_PROCESSOR_1: () => processor(t("common.label.name")),
  PROCESS_DATE_PROCESSOR_1: () => processor(t("common.label.processing_date")),
  USERID_PROCESSOR_2: () => `2. ${processor("User ID")}`,
  USERNAME_PROCESSOR_2: () => `2. ${processor(t("common.label.name"))}`,
  PROCESS_DATE_PROCESSOR_2: () => `2. ${processor(t("common.label.processing_date"))}`,
  STATE: () => t("common.label.state"),
  STATE_UNREAD: () => t("form-view-answers.label.statistic.unopened"),
  STATE_READ: () => t("form-view-answers.label.statistic.opened"),
  STATE_INWORK: () => t("form-view-answers.label.statistic.campaign.inWork"),
  STATE_CONFIRM: () => t("form-view-answers.label.statistic.campaign.confirm"),
  STATE_CANCEL: () => t("form-view-answers.label.statistic.canceled"),
};

/**
 * Has to stand above FORMATS, which reads it while the module loads; chosen is a function
 * declaration and may stand below. An empty value is passed on without being formatted.
 */
const moment: Format = ({ value }) =>
  value && inject(VlDateFormatService).formatDateSortable(value);

/**
 * The type demands a format for every type of question. Columns about the form may go without one
 * and are then written by chosen, which without a question gives back the value itself.
 */
const FORMATS: Record<FormFieldType, Format> & Partial<Record<AboutForm, Format>> = {
  TEXT: chosen,
  PARAGRAPH_TEXT: chosen,
  MULTIPLE_CHOICE: chosen,
  CHECKBOXES: chosen,
  DROP_DOWN: chosen,
  DATE: chosen,
  TIME: chosen,
  SUBMISSION_DATE_SUBMITTER: moment,
  PROCESS_DATE_PROCESSOR_1: moment,
  PROCESS_DATE_PROCESSOR_2: moment,
  STATE_UNREAD: moment,
  STATE_READ: moment,
  STATE_INWORK: moment,
  STATE_CONFIRM: moment,
  STATE_CANCEL: moment,
  STATE: ({ value = "" }) => stateText({ flowState: value as FlowState }) || value,
  // Text that is no number gives NaN. toExportTable replaces that with the raw value, and a 0 too,
  // so "0" stays the text "0".
  SCALE: ({ value = "" }) => parseInt(value, 10),
  NUMBER({ value }) {
    if (value == null) return undefined;
    // Commas only group the digits: "1,234.5" becomes 1234.5, where parseFloat alone would stop at
    // the comma and give 1.
    if (typeof value === "string") return parseFloat(value.replaceAll(",", ""));
    vlRemoteLogger.error("FormExportService: Number but not an number value");
    return "error no number";
  },
  UPLOAD_DOCUMENT: ({ value }) => value && countFiles(Number(value)),
  UPLOAD_IMAGE: ({ value }) => value && countImages(Number(value)),
  GRID({ value, columnTitle }, question) {
    // Without columns to look in, the title that came with the answer is used, and failing that
    // the id. With columns, an id they don't contain is marked as unknown.
    if (!value || !question?.columns) return value && (textOf(columnTitle) || value);
    return titleOf(question.columns, value) ?? `unknown column ${value}`;
  },
};

/** One row a form; the first names the columns. Answers have their words with them, or in the questions. */
export function toExportTable(
  { definitions, records }: FormExportData,
  questions: readonly FormFieldConfig[],
): Cell[][] {
  const columns = inOrder(
    definitions.flatMap((definition) => {
      const question = questions.find(({ id }) => id === definition.itemId);
      const head = headOf(definition, question);
      // Only undefined drops a column. An answer whose question isn't found keeps its column,
      // under "unknown item".
      return head === undefined ? [] : [{ ...definition, question, head }];
    }),
  );
  const rows = records.map(({ data }) => {
    // Cells are found by the name of their column, not by position, so a record may leave some out
    // or order them differently.
    const cells = new Map(data.map((cell) => [cell.column, cell]));
    return columns.map(({ column, type, question }) => {
      const cell = cells.get(column);
      // A missing cell stays undefined. Where a format gives something empty, 0 or NaN, the raw
      // value is written.
      return cell && ((FORMATS[type] ?? chosen)(cell, question) || cell.value);
    });
  });
  return [columns.map(({ head }) => head), ...rows];
}

/** Other clients write those whose names are whole numbers first. */
function inOrder<T extends FormExportColumn>(columns: T[]): T[] {
  // Numbers with leading zeros don't count: "7" goes before "10" and both go to the front, while
  // "07" stays among the others, which keep the order they came in.
  const isNumber = ({ column }: T) => /^(0|[1-9]\d*)$/.test(column);
  const numbers = columns.filter(isNumber).sort((a, b) => Number(a.column) - Number(b.column));
  return [...numbers, ...columns.filter((column) => !isNumber(column))];
}

function headOf(
  { type, itemId, rowId }: FormExportColumn,
  question?: FormFieldConfig,
): string | undefined {
  if (!itemId) return HEADS[type as AboutForm]?.();
  if (!question) return "unknown item";
  const title = textOf(question.title) || t("common.label.no_title");
  // A row that the question no longer has leaves the brackets empty, as in "GRID []".
  return rowId ? `${title} [${titleOf(question.rows, rowId) ?? ""}]` : title;
}

/** Of several choices, and of an answer in own words beside them. */
function chosen(cell: FormExportCell, question?: FormFieldConfig): string {
  const { value, values = [], otherValue, title, titles } = cell;
  // Also a question for a text may have choices, from before its author changed his mind.
  const hasChoices =
    question && isKnown(question) && QUESTION_TYPES[question.type].setting === "choices";
  // Words handed in or found in titles win over the question's choices. "unknown choice" appears
  // only where the question has choices and none matches; without any, the id itself is shown.
  const wordsOf = (id: string, words = titles?.[id]) => {
    if (words) return textOf(words) || id;
    if (!hasChoices || !question.choices?.length) return id;
    return titleOf(question.choices, id) ?? `unknown choice ${id}`;
  };
  if (value && !title) return wordsOf(value);
  // The values "x" and "gone" with the other value "=1+1" become "X, unknown choice gone, =1+1"
  // where only x is among the choices. Empty parts are filtered out, so no stray commas remain.
  const all = value ? [wordsOf(value, title)] : (values as string[]).map((id) => wordsOf(id));
  return [...all, otherValue].filter(Boolean).join(", ");
}
