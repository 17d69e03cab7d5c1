/*
 * Holds the Czech and Ukrainian texts of the emoji picker as plain data, which pickerTexts lays
 * over a language file of the package. The placeholder {skinTone} has to stay as it is in each
 * language, since the picker fills it in. The skin tones go from the default to the darkest, and
 * the picker finds them by their position.
 */
import type { I18n } from "emoji-picker-element/shared";

/**
 * The omitted keys are those that pickerTexts takes from the app's own texts.
 */
type Texts = Omit<I18n, "categories" | "favoritesLabel" | "networkErrorMessage" | "searchLabel">;

/** What the picker's makers have not written, in languages that the app speaks. */
export const MORE_TEXTS: Record<"cs" | "uk", Texts> = {
  cs: {
    categoriesLabel: "Kategorie",
    emojiUnsupportedMessage: "Tento prohlížeč neumí barevná emoji.",
    loadingMessage: "Načítání…",
    regionLabel: "Výběr emoji",
    searchDescription: "Mezi nalezenými vybírej šipkami nahoru a dolů a potvrď klávesou Enter.",
    searchResultsLabel: "Výsledky hledání",
    skinToneDescription:
      "V otevřené nabídce vybírej šipkami nahoru a dolů a potvrď klávesou Enter.",
    skinToneLabel: "Odstín pleti (teď {skinTone})",
    skinTonesLabel: "Odstíny pleti",
    skinTones: ["Výchozí", "Světlý", "Středně světlý", "Střední", "Středně tmavý", "Tmavý"],
  },
  uk: {
    categoriesLabel: "Категорії",
    emojiUnsupportedMessage: "Цей браузер не показує кольорових емодзі.",
    loadingMessage: "Завантаження…",
    regionLabel: "Вибір емодзі",
    searchDescription: "Щоб вибрати зі знайдених, є стрілки вгору та вниз і клавіша Enter.",
    searchResultsLabel: "Результати пошуку",
    skinToneDescription: "Щоб вибрати у відкритому меню, є стрілки вгору та вниз і клавіша Enter.",
    skinToneLabel: "Відтінок шкіри (зараз {skinTone})",
    skinTonesLabel: "Відтінки шкіри",
    skinTones: ["Звичайний", "Світлий", "Світліший", "Середній", "Темніший", "Темний"],
  },
};
