/*
 * Puts together what the emoji picker says in one language, from three layers: a file of the
 * package that is loaded on demand, then MORE_TEXTS, then the app's own texts. Where two layers
 * have the same key, the later one wins.
 */
import type { I18n } from "emoji-picker-element/shared";
import { t } from "@/base/language/texts";
import { MORE_TEXTS } from "./more-picker-texts";

/**
 * Vite resolves the pattern while building, so it has to be a literal. Each match becomes a
 * function that loads its file.
 */
const ofPackage = import.meta.glob<I18n>(
  "/node_modules/emoji-picker-element/i18n/{en,de,es,fr,it,pl,pt_PT,ru_RU}.js",
  { import: "default" },
);
const FILES: Record<string, string> = { pt: "pt_PT", ru: "ru_RU" };

/** What the picker says: in the words of the app, and the rest as its makers say it in that language. */
export async function pickerTexts(language: string): Promise<I18n> {
  const load = (name: string) =>
    ofPackage[`/node_modules/emoji-picker-element/i18n/${FILES[name] ?? name}.js`];
  const own = (MORE_TEXTS as Record<string, Partial<I18n>>)[language];
  // For "cs" there is no file: English is loaded, and own covers it key by key.
  const texts = { ...(await (load(language) ?? load("en"))!()), ...own };
  return {
    ...texts,
    favoritesLabel: t("emoji-picker.label.recents"),
    networkErrorMessage: t("emoji-picker.label.error.load"),
    searchLabel: t("emoji-picker.label.search_emojis"),
    categories: {
      ...texts.categories,
      "smileys-emotion": t("emoji-picker.label.smileys_and_emotion"),
      "people-body": t("emoji-picker.label.people_and_body"),
      "animals-nature": t("emoji-picker.label.animals_and_nature"),
      "food-drink": t("emoji-picker.label.food_and_drink"),
      "travel-places": t("emoji-picker.label.travel_and_places"),
      activities: t("emoji-picker.label.activities"),
      objects: t("emoji-picker.label.objects"),
      symbols: t("emoji-picker.label.symbols"),
      flags: t("emoji-picker.label.flags"),
    },
  };
}
