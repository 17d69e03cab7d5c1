import { appEvents } from "@/base/events/app-events";
import { storedEntry } from "@/base/storage/stored-entry";
import { Live } from "@/live";
import { loadDateLocale, setDateLanguage } from "./date-locales";
import { languageOfLocale, UI_LANGUAGES, type UiLanguage } from "./languages";
import { sortedByName } from "./sort-names";
import { needTable, t, type TextKey, textsFrom, useTables } from "./texts";

/** Of the signed-in person, so that the next start shows it from the first moment. */
const ofPerson = storedEntry<UiLanguage>("language");

/** A value in several languages, by language code. */
export type LanguageContainer<T = string> = Record<string, T>;

export interface LanguageOption {
  key: UiLanguage;
  description: string;
}

/** The language of the app, and the choice of the best language of what people wrote in several. */
export class VlLanguageService extends Live {
  private language: UiLanguage = ofPerson.value ?? languageOfLocale(navigator.language);
  private preferredTables: readonly string[] = [];

  getLanguage(): UiLanguage {
    return this.language;
  }

  /** Resolves when the texts of the language are there. */
  async setLanguage(language = this.language): Promise<void> {
    this.language = language;
    this.preferredTables = [];
    document.documentElement.lang = language;
    document.body.lang = language;
    await Promise.all([this.applyTables(), loadDateLocale(language)]);
    if (this.language === language) setDateLanguage(language);
  }

  /** Rejects, and changes nothing on the screen, when the new language can't be loaded. */
  async setLanguageAndNotify(language: UiLanguage): Promise<void> {
    ofPerson.value = language;
    if (language === this.language) return;
    await Promise.all([needTable(language), loadDateLocale(language)]);
    // Meanwhile another one may have been chosen, or the person has signed out.
    if (ofPerson.value !== language) return;
    await this.setLanguage(language);
    appEvents.emit("language:changed", { lang: language });
  }

  /** Addresses the person formally, until the next change of language. */
  activateFormallyLanguage(): Promise<void> {
    return this.activateFallbackLanguageForce([`${this.language}_formally`]);
  }

  /** Prefers these tables, until the next change of language. */
  activateFallbackLanguageForce(tables: readonly string[]): Promise<void> {
    this.preferredTables = tables;
    return this.applyTables();
  }

  deactivateAdditionalFallbackLanguage(): Promise<void> {
    return this.activateFallbackLanguageForce([]);
  }

  /** Texts in the language of somebody else; where that lacks one, in the present one. */
  textsFor(language: string, isFormal = false): Promise<typeof t> {
    const formal = isFormal ? [`${language}_formally`] : [];
    return textsFrom([...new Set([...formal, language, this.language, "en"])]);
  }

  is24Hour(): boolean {
    return this.language !== "en";
  }

  getAvailableLanguages(sorted = false): LanguageOption[] {
    const options = UI_LANGUAGES.map((key) => ({
      key,
      description: t(`common.language.${key}` satisfies TextKey),
    }));
    return sorted ? sortedByName(options, ({ description }) => description) : options;
  }

  /** The first text, or list, that is not empty. */
  getLanguageContentViaContainer<T extends string | unknown[]>(
    container?: LanguageContainer<T>,
    language?: string,
  ): T | undefined {
    return this.firstValue(container, language, (value) => value.length > 0);
  }

  /** That part of the first value which has it. */
  getLanguageContentViaContainerAndSubElement<T extends object, K extends keyof T>(
    container: LanguageContainer<T> | undefined,
    language: string | undefined,
    part: K,
  ): T[K] | undefined {
    return this.firstValue(container, language, (value) => Boolean(value[part]))?.[part];
  }

  /** The code of the first language whose value is there and passes the test. */
  getFirstLanguageWithContentForContainerGeneric<T>(
    container?: LanguageContainer<T>,
    language?: string,
    test: (value: T) => boolean = () => true,
  ): string | undefined {
    const isThere = (code: string) => {
      const value = container?.[code];
      return Boolean(value) && test(value as T);
    };
    // Lists ask for thousands of texts, and nearly all of them are there in the first language.
    const first = language || this.language;
    return isThere(first) ? first : this.lookupOrder(language).find(isThere);
  }

  /** The first answer that is there; without one, the last. */
  getLanguageContentViaCallback<T>(callback: (language: string) => T): T | undefined {
    let answer: T | undefined;
    for (const language of this.lookupOrder()) {
      answer = callback(language);
      if (answer) break;
    }
    return answer;
  }

  private firstValue<T>(
    container?: LanguageContainer<T>,
    language?: string,
    test?: (value: T) => boolean,
  ): T | undefined {
    const code = this.getFirstLanguageWithContentForContainerGeneric(container, language, test);
    return code === undefined ? undefined : container?.[code];
  }

  private lookupOrder(language?: string): string[] {
    const second = this.language === "en" ? "de" : "en";
    return [...(language ? [language] : []), this.language, second, ...UI_LANGUAGES];
  }

  /** English stands behind every other language; nobody has to wait for it. */
  private applyTables(): Promise<void> {
    const own = [`${this.language}_tenant`, ...this.preferredTables, this.language];
    return useTables(this.language === "en" ? own : [...own, "en"], own.length);
  }
}
