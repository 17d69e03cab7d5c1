import { existsSync, readFileSync } from "node:fs";
import { UI_LANGUAGES } from "../app/base/language/languages.ts";
import type { BuildSettings } from "./build-settings";

/**
 * What the host page writes on the way in before there is any code of the app, by language. Nothing in
 * a build that begins with another screen.
 */
export function signInLabels({ BASE_CONFIG }: BuildSettings): Record<string, string> | null {
  const { features, switches } = BASE_CONFIG;
  if (features.tenantKeyRequired || !switches.enablePublicArea) return null;
  const written = UI_LANGUAGES.filter((language) => existsSync(tableOf(language)));
  return Object.fromEntries(written.map((language) => [language, readLabel(language)]));
}

function readLabel(language: string): string {
  const tables = [language, `${language}_tenant`].map((name) =>
    JSON.parse(readFileSync(tableOf(name), "utf8")),
  );
  return Object.assign({}, ...tables)["common.button.sign_in"];
}

function tableOf(name: string): string {
  return `public/i18n/json/ui-${name}.json`;
}
