import { dateLanguage } from "@/base/language/date-locales";
import type { UiLanguage } from "@/base/language/languages";

const WITH_SHORT_HOURS: readonly UiLanguage[] = ["en", "es", "cs", "ru"];

const formats = new Map<string, Intl.DateTimeFormat>();

/**
 * A date in words, by what they are to say. `VlDateFormatService` knows those by name that many screens share. The
 * formats are kept: making one takes longer than writing a hundred dates.
 */
export function write(date: Date, options: Intl.DateTimeFormatOptions): string {
  const key = dateLanguage.value + JSON.stringify(options);
  let format = formats.get(key);
  if (!format) formats.set(key, (format = new Intl.DateTimeFormat(dateLanguage.value, options)));
  return format.format(date);
}

/** "6:30", or "06:30" where a time has four digits. */
export const hourAndMinute = (): Intl.DateTimeFormatOptions => ({
  hour: WITH_SHORT_HOURS.includes(dateLanguage.value) ? "numeric" : "2-digit",
  minute: "2-digit",
});

export const writeTime = (date: Date) => write(date, hourAndMinute());
export const writeDay = (date: Date) => write(date, { dateStyle: "full" });
