/*
 * Turns the export of a survey's answers into results by question, ready to be drawn. toResults
 * joins the cells to the questions through the column definitions, gathers them in one list per
 * question and hands each list to the function that SUMMARIES holds for the question's type.
 * Choices are counted in countChoices and become bars, a pie or shares; grids are counted by row
 * and column; written answers and files are gathered into flat lists. How a written answer reads
 * is left to write, which whoever shows it has to call.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { inOrder } from "@/base/utils/in-order";
import type {
  FormExportCell,
  FormExportData,
  FormFieldConfig,
  FormFieldType,
} from "@/common/forms/form";
import { isKnown, textOf } from "@/common/forms/questions/question-types";
import { toTypedNumber } from "@/common/profile-fields/decimal-number";
import { inject } from "@/registry";
import { type ChartContent, type Share, withShare } from "@/ui/charts/chart";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";

/** What has come of one question. Which parts there are hangs on its type. */
export interface QuestionResult {
  /** Of people who have answered it; of files, all. */
  count: number;
  chart?: ChartContent;
  shares?: Share[];
  /** As people have written them. */
  answers?: string[];
  /** Turns one of them into what is to be read. Many of them nobody will see. */
  write?: (answer: string) => string;
  files?: FileOfAnswer[];
}

export interface FileOfAnswer {
  formId: string;
  galleryId: string;
}

interface Given extends FormExportCell {
  /** The row of a grid. */
  rowId?: string;
  /** Which of the forms it stands in. */
  form: number;
}

type Summarize = (question: FormFieldConfig, given: Given[]) => QuestionResult;

/** By the ids of the questions. */
export function toResults(
  { definitions, records }: FormExportData,
  questions: readonly FormFieldConfig[],
): Map<string, QuestionResult> {
  // Each question has a list from the start, so that one without any answers still gets a result,
  // with a count of 0.
  const given = new Map(questions.map(({ id }) => [id!, [] as Given[]]));
  const columns = new Map(definitions.map((definition) => [definition.column, definition]));
  // A column whose question is not in the list is logged and does not stop the others. This is
  // done per definition, so a missing grid is logged once for each of its rows.
  for (const { itemId } of definitions) {
    if (itemId && !given.has(itemId)) {
      vlRemoteLogger.error(`SurveyAnswerDetailsController: Item with id ${itemId} not found!`);
    }
  }
  // The index of the record goes along as form: it is how inGrid later tells which cells belong to
  // one person.
  for (const [form, { data }] of records.entries()) {
    for (const cell of data) {
      // Cells whose column has no definition, or whose question is not in the list, find no list
      // to go to and are left out.
      const { itemId = "", rowId } = columns.get(cell.column) ?? {};
      given.get(itemId)?.push({ ...cell, rowId, form });
    }
  }
  return new Map(
    questions
      .filter(isKnown)
      .map((question) => [
        question.id!,
        SUMMARIES[question.type](question, given.get(question.id!)!),
      ]),
  );
}

/** Things to choose in their order, then what people have written in their place. */
function countChoices(question: FormFieldConfig, given: Given[]) {
  const entries = new Map(choicesOf(question).map(([key, label]) => [key, { label, count: 0 }]));
  let count = 0;
  for (const { value, values = [], otherValue } of given) {
    const keys = [value, ...values].filter(Boolean).map(String);
    if (otherValue != null) {
      // What people have written is no id, whatever it looks like.
      const key = `other ${otherValue}`;
      const label = otherValue || t("form-template-view.label.other_option");
      if (!entries.has(key)) entries.set(key, { label, count: 0 });
      keys.push(key);
    }
    // Counted once per person, however many keys there are: ticking x and y adds 1 here, and 1 to
    // each of the two entries.
    if (keys.length > 0) count++;
    for (const key of keys) {
      // The id of a choice that the question no longer has finds no entry. The person still
      // counts, so the entries may add up to less than count.
      const entry = entries.get(key);
      if (entry) entry.count++;
    }
  }
  return { count, entries: [...entries.values()] };
}

function choicesOf(question: FormFieldConfig): [key: string, label: string][] {
  const { type, choices = [], lowerBound = 1, upperBound = 5 } = question;
  if (type !== "SCALE") return choices.map(({ id, title }) => [id!, textOf(title)]);
  // Both bounds belong to the scale: 1 to 5 gives 5 - 1 + 1 = 5 values.
  const values = Array.from({ length: upperBound - lowerBound + 1 }, (_, i) => lowerBound + i);
  return values.map((value) => [String(value), String(value)]);
}

const asChart =
  (kind: ChartContent["kind"]): Summarize =>
  (question, given) => {
    const { count, entries } = countChoices(question, given);
    const values = entries.map((entry) => entry.count);
    const series = [{ label: t("form-view-answers.label.n_answers", { count }), values }];
    const labels = entries.map(({ label }) => label);
    return { count, chart: { kind, labels, series, total: count } };
  };

/** Of several choices: the names of the bars have room above them. */
const asShares: Summarize = (question, given) => {
  const { count, entries } = countChoices(question, given);
  // When nobody has answered, share is 0 instead of the NaN that 0 / 0 would give.
  const shares = entries.map((entry) => ({
    label: entry.label,
    text: withShare(entry.count, count),
    share: count && entry.count / count,
  }));
  return { count, shares };
};

const inGrid: Summarize = ({ rows = [], columns = [] }, given) => {
  const cells = given.filter(({ value }) => value);
  const counts = new Map<string, number>();
  for (const { rowId, value } of cells) {
    // One counter for each pair of row and column, such as "r1 good".
    const key = `${rowId} ${value}`;
    counts.set(key, (counts.get(key) ?? 0) + 1);
  }
  // A series is a column, and its values follow the order of the rows, with 0 for pairs nobody
  // chose.
  const series = columns.map((column) => ({
    label: textOf(column.title),
    values: rows.map((row) => counts.get(`${row.id} ${column.id}`) ?? 0),
  }));
  // Somebody who fills in two rows has two cells but one form, so distinct forms are counted, not
  // cells.
  return {
    count: new Set(cells.map(({ form }) => form)).size,
    chart: { kind: "bars", labels: rows.map(({ title }) => textOf(title)), series },
  };
};

const written =
  (compare?: (one: string, other: string) => number, write?: QuestionResult["write"]): Summarize =>
  (_, given) => {
    // An empty answer becomes an empty list, which flatMap drops. The array it returns is new, so
    // sorting it in place leaves given as it was.
    const answers = given.flatMap(({ value }) => value || []);
    return { count: answers.length, answers: compare ? answers.sort(compare) : answers, write };
  };

const uploaded: Summarize = (_, given) => {
  const files = given.flatMap(({ values = [] }) => values as FileOfAnswer[]);
  return { count: files.length, files };
};

/**
 * The commas have to go first: parseFloat would stop at the one in "1,100" and give 1.
 */
const numberOf = (text: string) => parseFloat(text.replaceAll(",", ""));
const writeNumber = (text: string) => toTypedNumber(text.replaceAll(",", ""));
const writeDate = (date: string) =>
  inject(VlDateFormatService).formatDateLong(date, { withYear: true });

const writeTime = (time: string) => {
  // Takes hours and minutes, with seconds allowed but not used. Anything else, such as "2:15 PM",
  // is returned as written. hour is still text here, so midnight as "0" passes the check below.
  const [, hour, minute] = /^(\d+):(\d+)(:\d+)?$/.exec(time) ?? [];
  if (!hour) return time;
  return inject(VlDateFormatService).formatTime(new Date(2000, 0, 1, Number(hour), Number(minute)));
};

const SUMMARIES: Record<FormFieldType, Summarize> = {
  SCALE: asChart("bars"),
  CHECKBOXES: asShares,
  MULTIPLE_CHOICE: asChart("pie"),
  DROP_DOWN: asChart("pie"),
  GRID: inGrid,
  TEXT: written(),
  PARAGRAPH_TEXT: written(),
  NUMBER: written((one, other) => numberOf(one) - numberOf(other), writeNumber),
  DATE: written(inOrder, writeDate),
  TIME: written(inOrder, writeTime),
  UPLOAD_DOCUMENT: uploaded,
  UPLOAD_IMAGE: uploaded,
};
