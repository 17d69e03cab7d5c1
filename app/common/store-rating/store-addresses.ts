import { VlLanguageService } from "@/base/language/vl-language.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";

/** Where people get the app for their phones. */
export function storeAddresses(): { apple: string; google: string } {
  const { settings } = BASE_CONFIG;
  const isGerman = inject(VlLanguageService).getLanguage() === "de";
  return isGerman
    ? { apple: settings.appleAppStoreUrlGerman, google: settings.googlePlayStoreUrlGerman }
    : { apple: settings.appleAppStoreUrlEnglish, google: settings.googlePlayStoreUrlEnglish };
}
