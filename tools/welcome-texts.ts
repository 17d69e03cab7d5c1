import { existsSync, readFileSync } from "node:fs";
import { UI_LANGUAGES } from "../app/base/language/languages.ts";
import type { BuildSettings } from "./build-settings";

interface WelcomeTexts {
  help?: string;
  button?: string;
}

/**
 * What the host page says to visitors before there is any code of the app, by language. Nothing in a
 * build that begins with another screen.
 */
export function welcomeTexts({ BASE_CONFIG }: BuildSettings): Record<string, WelcomeTexts> | null {
  const { features, switches } = BASE_CONFIG;
  if (features.tenantKeyRequired || !switches.enablePublicArea) return null;
  const written = UI_LANGUAGES.filter((language) => existsSync(tableOf(language)));
  return Object.fromEntries(written.map((language) => [language, readTexts(language)]));
}

function readTexts(language: string): WelcomeTexts {
  const tables = [language, `${language}_tenant`].map((name) =>
    JSON.parse(readFileSync(tableOf(name), "utf8")),
  );
  const texts = Object.assign({}, ...tables);
  return { help: texts["public-area.helptext.sign_in"], button: texts["common.button.log_in"] };
}

function tableOf(name: string): string {
  return `public/i18n/json/ui-${name}.json`;
}
