import { layOver } from "@/base/records/lay-over";
import { isEqual } from "@/base/utils/is-equal";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";

/** They make up one answer: nobody wants the day of one person and the month of another. */
const ONE_ANSWER = ["value", "otherValue", "year", "month", "day", "hour", "minute"] as const;

/**
 * Lays what somebody has written into a form over what others have written meanwhile, answer by answer: in
 * grids row by row, of things to tick one by one.
 */
export function layFormOver<F extends Pick<FormInstance, "items">>(
  present: F,
  before: Partial<FormInstance>,
  after: Partial<FormInstance>,
): F {
  const merged = layOver(present, before, after);
  const [theirs, old, own] = [present, before, after].map(({ items }) => byId(items));
  const answers = (question: FormFieldConfig) => {
    const [there, then, now] = [theirs, old, own].map((items) => items!.get(question.id));
    return now && then && there ? answerOf(there, then, now) : {};
  };
  return {
    ...merged,
    items: merged.items.map((question) => ({ ...question, ...answers(question) })),
  };
}

function answerOf(
  there: FormFieldConfig,
  then: FormFieldConfig,
  now: FormFieldConfig,
): Partial<FormFieldConfig> {
  const isChanged = ONE_ANSWER.some((field) => !isEqual(now[field], then[field]));
  const answer = Object.fromEntries(ONE_ANSWER.map((field) => [field, now[field]]));
  const hasPlaces = now.type === "CHECKBOXES" || now.type === "GRID";
  const values = now.values?.map((value, place) =>
    isEqual(value, then.values?.[place] ?? null) ? (there.values?.[place] ?? null) : value,
  );
  return { ...(isChanged && answer), ...(hasPlaces && values && { values }) };
}

const byId = (items: FormFieldConfig[] = []) => new Map(items.map((item) => [item.id, item]));
