import { dateLanguage } from "@/base/language/date-locales";

/** The sign between whole and fraction, as numbers are shown. */
const decimalMark = () =>
  Number(0.5).toLocaleString(dateLanguage.value).includes(",") ? "," : ".";

/** A stored number as it is typed here. */
export function toTypedNumber(stored: string): string {
  return stored.replace(".", decimalMark());
}

/** Nothing for what is no number. Marks between thousands are refused: elsewhere they mean another number. */
export function readNumber(typed: string): number | undefined {
  const text = typed.trim().replace(decimalMark(), "#");
  return /^[-+]?(\d*#)?\d+$/.test(text) ? Number(text.replace("#", ".")) : undefined;
}

/** The shortest text for a number, with a point and without an exponent. */
export function toStoredNumber(typed: string): string {
  const plain = { useGrouping: false, maximumFractionDigits: 20 };
  return readNumber(typed)?.toLocaleString("en-US", plain) ?? "";
}
