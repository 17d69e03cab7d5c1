import { storedEntry } from "@/base/storage/stored-entry";
import { BASE_CONFIG } from "@/config";
import type { TenantProperties } from "./tenant-properties";

/** Is there as long as the review company is shown. */
const entered = storedEntry<{ origTenantProperties?: TenantProperties }>(
  "appReviewTenantProperties",
  { outlivesSignOut: true },
);
export const isAppReviewActive = () => entered.value !== undefined;

const KEYS = { appKey: "appreview", tenantKey: "appreview" };

/** What a reviewer of an app store is to see, whatever the company has switched off. */
const SWITCHED_ON = [
  "reportUserEnabled",
  "blockingUserEnabled",
  "formEnabled",
  "campaignEnabled",
  "surveyEnabled",
  "userDirectoryEnabled",
  "rapidGroupEnabled",
  "groupEnabled",
  "taskEnabled",
  "mapEnabled",
  "calendarEnabled",
  "languageTranslationEnabled",
  "documentDispatchEnabled",
] as const satisfies (keyof TenantProperties)[];

/**
 * The company in which the app stores review the app: it looks like the one from which it was
 * entered, which comes back when it is left.
 */
export class AppReviewTenant {
  readonly keys = KEYS;

  isActive(): boolean {
    return isAppReviewActive();
  }

  isReviewTenant({ appKey, tenantKey }: TenantProperties): boolean {
    return appKey === KEYS.appKey && tenantKey === KEYS.tenantKey;
  }

  /** The record of the review company, made from that of the one it was first entered from. */
  enter(current: TenantProperties): TenantProperties {
    entered.value ??= { origTenantProperties: { ...current } };
    const { origTenantProperties } = entered.value;
    const switches = Object.fromEntries(SWITCHED_ON.map((name) => [name, true]));
    const { appName: title } = BASE_CONFIG.settings;
    return { ...origTenantProperties, ...switches, ...KEYS, title };
  }

  /** Answers the record to go back to, if the review company was entered. */
  leave(): TenantProperties | undefined {
    const original = entered.value?.origTenantProperties;
    entered.value = undefined;
    return original && { ...original };
  }
}
