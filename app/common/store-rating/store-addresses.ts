import { VlLanguageService } from "@/base/language/vl-language.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";

/** Where people get the app for their phones. */
export function storeAddresses(): { apple: string; google: string } {
  const { settings } = BASE_CONFIG;
  const isGerman = inject(VlLanguageService).getLanguage() === "de";
  return isGerman
    ? { apple: settings.appleAppStoreUrlGerman, google: settings.googlePlayStoreUrlGerman }
    : { apple: settings.appleAppStoreUrlEnglish, google: settings.googlePlayStoreUrlEnglish };
}

/** The picture with which a store is offered. */
export const storeBadge = (store: "app_store" | "google_play") =>
  `${Config.imagePath}store/button_${store}_405x120.png`;
