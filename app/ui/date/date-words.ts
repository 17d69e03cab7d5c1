import { dateLanguage } from "@/base/language/date-locales";

const formats = new Map<string, Intl.DateTimeFormat>();

/** A date in words. The formats are kept: making one takes longer than writing a hundred dates. */
export function write(date: Date, options: Intl.DateTimeFormatOptions): string {
  const key = dateLanguage.value + JSON.stringify(options);
  let format = formats.get(key);
  if (!format) formats.set(key, (format = new Intl.DateTimeFormat(dateLanguage.value, options)));
  return format.format(date);
}

export const writeTime = (date: Date) => write(date, { hour: "numeric", minute: "2-digit" });
export const writeDay = (date: Date) => write(date, { dateStyle: "full" });
