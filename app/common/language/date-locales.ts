import dayjs from "dayjs";
import { shallowRef } from "vue";
import type { UiLanguage } from "./languages";

/** The language in which dates are written: that of the app, as soon as its names are there. */
export const dateLanguage = shallowRef<UiLanguage>("en");

const LOCALES: Record<Exclude<UiLanguage, "en">, () => Promise<unknown>> = {
  cs: () => import("dayjs/locale/cs"),
  de: () => import("dayjs/locale/de"),
  es: () => import("dayjs/locale/es"),
  fr: () => import("dayjs/locale/fr"),
  it: () => import("dayjs/locale/it"),
  pl: () => import("dayjs/locale/pl"),
  pt: () => import("dayjs/locale/pt"),
  ru: () => import("dayjs/locale/ru"),
  uk: () => import("dayjs/locale/uk"),
};

/** Brings the names of months and days in a language. English ones are always there. */
export async function loadDateLocale(language: UiLanguage): Promise<void> {
  if (language !== "en") await LOCALES[language]();
}

export function setDateLanguage(language: UiLanguage): void {
  dayjs.locale(language);
  dateLanguage.value = language;
}
