import { dateLanguage } from "./date-locales";
import type { UiLanguage } from "./languages";

/** Two, five and 21 of something need different words there. */
const WITH_MORE_FORMS: readonly UiLanguage[] = ["cs", "pl", "ru", "uk"];

/** "1 Comment", "8 Comments"; where one word can't be right for all numbers, "Comments: 8". */
export function counted(count: number, one: string, many: string): string {
  if (WITH_MORE_FORMS.includes(dateLanguage.value)) return `${many}: ${count}`;
  return count === 1 ? `1 ${one}` : `${count} ${many}`;
}

/** A share from 0 to 1, as the reader's language writes it: "12.5%", "12,5 %". */
export function percent(share: number, digits = 0): string {
  return share.toLocaleString(dateLanguage.value, {
    style: "percent",
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
  });
}

/** "years", in the form that the language has for so many. */
export function unitWord(count: number, unit: "day" | "week" | "month" | "year"): string {
  const format = new Intl.NumberFormat(dateLanguage.value, {
    style: "unit",
    unit,
    unitDisplay: "long",
  });
  return format.formatToParts(count).find(({ type }) => type === "unit")?.value ?? "";
}
