/** The languages of the app's own texts, in the order in which they stand in for one another. */
export const UI_LANGUAGES = ["cs", "de", "en", "es", "fr", "it", "pl", "pt", "ru", "uk"] as const;

export type UiLanguage = (typeof UI_LANGUAGES)[number];

export function isUiLanguage(code: string): code is UiLanguage {
  return (UI_LANGUAGES as readonly string[]).includes(code);
}

/** The language in which a device of this locale starts. */
export function languageOfLocale(locale: string): UiLanguage {
  const [code = ""] = locale.split(/[-_]/);
  return isUiLanguage(code) ? code : "en";
}
