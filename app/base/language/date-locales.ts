import dayjs from "dayjs";
import { shallowRef } from "vue";
import type { UiLanguage } from "./languages";

/** The language in which dates are written: that of the app, as soon as its names are there. */
export const dateLanguage = shallowRef<UiLanguage>("en");

/** On which day weeks begin, 0 being Sunday. */
export const firstWeekday = () => (dateLanguage.value === "en" ? 0 : 1);

const LOCALES: Record<Exclude<UiLanguage, "en">, () => Promise<unknown>> = {
  cs: () => import("dayjs/locale/cs"),
  de: loadGerman,
  es: () => import("dayjs/locale/es"),
  fr: () => import("dayjs/locale/fr"),
  it: () => import("dayjs/locale/it"),
  pl: () => import("dayjs/locale/pl"),
  pt: () => import("dayjs/locale/pt"),
  ru: async () => shortenWeekdays(await import("dayjs/locale/ru")),
  uk: async () => shortenWeekdays(await import("dayjs/locale/uk")),
};

/** Brings the names of months and days in a language. English ones are always there. */
export async function loadDateLocale(language: UiLanguage): Promise<void> {
  if (language !== "en") await LOCALES[language]();
}

export function setDateLanguage(language: UiLanguage): void {
  dayjs.locale(language);
  dateLanguage.value = language;
}

/** Months short enough for every list: three letters, without a point. */
async function loadGerman(): Promise<void> {
  const { default: german } = await import("dayjs/locale/de");
  german.monthsShort = "Jan Feb Mär Apr Mai Jun Jul Aug Sep Okt Nov Dez".split(" ");
}

/** Two letters, as calendars there have them. */
function shortenWeekdays({ default: locale }: { default: ILocale }): void {
  locale.weekdaysShort = locale.weekdaysMin;
}
