import { Lang } from "quasar";
import english from "quasar/lang/en-US";
import { watch } from "vue";
import { dateLanguage } from "./date-locales";
import type { UiLanguage } from "./languages";

const LANGUAGES: Record<UiLanguage, () => Promise<{ default: object }>> = {
  cs: () => import("quasar/lang/cs"),
  de: () => import("quasar/lang/de"),
  // Quasar brings it along.
  en: async () => ({ default: english }),
  es: () => import("quasar/lang/es"),
  fr: () => import("quasar/lang/fr"),
  it: () => import("quasar/lang/it"),
  pl: () => import("quasar/lang/pl"),
  pt: () => import("quasar/lang/pt"),
  ru: () => import("quasar/lang/ru"),
  uk: () => import("quasar/lang/uk"),
};

/** Gives Quasar's own texts, such as those of its calendar, the language of the app. */
export function followLanguage(): void {
  watch(
    dateLanguage,
    async (language) => {
      const { default: texts } = await LANGUAGES[language]();
      if (dateLanguage.value === language) Lang.set(texts as typeof Lang.props);
    },
    { immediate: true },
  );
}
