import { dateLanguage } from "./date-locales";
import type { UiLanguage } from "./languages";

/** Two, five and 21 of something need different words there. */
const WITH_MORE_FORMS: readonly UiLanguage[] = ["cs", "pl", "ru", "uk"];

/** Only there do nouns and weekdays keep their capital within a sentence. */
const WITH_CAPITALS: readonly UiLanguage[] = ["de", "en"];

const formats = new Map<string, Intl.NumberFormat>();

/** In Portuguese alone, browsers write as Brazil does: "1.234,5". */
const numberLocale = () => (dateLanguage.value === "pt" ? "pt-PT" : dateLanguage.value);

/** They are kept: making one takes longer than writing a hundred numbers. */
function formatWith(options: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = dateLanguage.value + JSON.stringify(options);
  const format = formats.get(key) ?? new Intl.NumberFormat(numberLocale(), options);
  formats.set(key, format);
  return format;
}

/** As the reader's language writes it: "12,500.5", "12.500,5". */
export function writeNumber(number: number, options?: Intl.NumberFormatOptions): string {
  // All languages write these alike, and a page's first format takes long.
  const isShort = Number.isInteger(number) && number >= 0 && number < 1000;
  return !options && isShort ? String(number) : formatWith(options ?? {}).format(number);
}

/** Whether what stands behind that number is one thing: "0 personne" in French, "0 people" elsewhere. */
export const isSingular = (count: number): boolean =>
  count === 1 || (count === 0 && dateLanguage.value === "fr");

/** A word that stands alone elsewhere: "Lundi, mardi". */
export const withinSentence = (word: string): string =>
  WITH_CAPITALS.includes(dateLanguage.value)
    ? word
    : `${word.charAt(0).toLowerCase()}${word.slice(1)}`;

/** "1 Comment", "8 comentarios"; where one word can't be right for all numbers, "Comments: 8". */
export function counted(count: number, one: string, many: string): string {
  if (WITH_MORE_FORMS.includes(dateLanguage.value)) return `${many}: ${count}`;
  return `${count} ${withinSentence(isSingular(count) ? one : many)}`;
}

type Unit = "minute" | "hour" | "day" | "week" | "month" | "year";

const inUnits = (unit: Unit) =>
  formatWith({ style: "unit", unit, unitDisplay: "long", maximumFractionDigits: 1 });

/** "3 years", "1.5 hours", with the word that each language has for that number. */
export const measured = (count: number, unit: Unit): string => inUnits(unit).format(count);

/** What stands behind that number: "year", "years". */
export const unitWord = (count: number, unit: Unit): string => unitIn(inUnits(unit), count);

/** "km", "км" */
export const kilometerSign = (): string =>
  unitIn(formatWith({ style: "unit", unit: "kilometer" }), 1);

const unitIn = (format: Intl.NumberFormat, count: number) =>
  format.formatToParts(count).find(({ type }) => type === "unit")?.value ?? "";

/** "in 12 days" */
export const inDays = (count: number): string =>
  new Intl.RelativeTimeFormat(dateLanguage.value).format(count, "day");

/** A share from 0 to 1, as the reader's language writes it: "12.5%", "12,5 %". */
export const percent = (share: number, digits = 0): string =>
  writeNumber(share, {
    style: "percent",
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
  });

/** "50 MB" */
export const inMegabytes = (count: number): string =>
  writeNumber(count, { style: "unit", unit: "megabyte" });
