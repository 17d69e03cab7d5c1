import { readFileSync } from "node:fs";
import { UI_LANGUAGES } from "../app/base/language/languages.ts";
import type { BuildSettings } from "./build-settings";

export interface FirstVisit {
  /** What stands on the way in, by language. */
  signIn: Record<string, string>;
  /** Phones have the app's code at hand, and wait for nothing. */
  news?: { backEnd: string; headers: Record<string, string | undefined> };
}

interface Build {
  settings: BuildSettings;
  appVersion: string;
  isDeviceBuild: boolean;
}

/**
 * What the host page needs to serve visitors before there is any code of the app. Nothing in a build
 * that begins with another screen.
 */
export function firstVisit({ settings, appVersion, isDeviceBuild }: Build): FirstVisit | null {
  const { features, switches, settings: company } = settings.BASE_CONFIG;
  if (features.tenantKeyRequired || !switches.enablePublicArea) return null;
  const headers = {
    "X-APP-KEY": company.serverAppKey,
    "X-TENANT-KEY": company.serverTenantKey ?? undefined,
    "X-OS": "WEB",
    "X-RELEASE": appVersion,
  };
  return {
    signIn: Object.fromEntries(UI_LANGUAGES.map((language) => [language, readLabel(language)])),
    news: isDeviceBuild ? undefined : { backEnd: settings.ENV.baseurl, headers },
  };
}

function readLabel(language: string): string {
  const tables = [language, `${language}_tenant`].map((name) =>
    JSON.parse(readFileSync(`public/i18n/json/ui-${name}.json`, "utf8")),
  );
  return Object.assign({}, ...tables)["common.button.sign_in"];
}
