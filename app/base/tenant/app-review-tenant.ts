import { vlStorage } from "@/base/storage/vl-storage";
import { BASE_CONFIG } from "@/config";
import type { TenantProperties } from "./tenant-properties";

declare module "@/base/storage/vl-storage" {
  interface StoredEntries {
    appReviewTenantProperties: { origTenantProperties?: TenantProperties };
  }
}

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
    return Boolean(vlStorage.p.appReviewTenantProperties);
  }

  isReviewTenant({ appKey, tenantKey }: TenantProperties): boolean {
    return appKey === KEYS.appKey && tenantKey === KEYS.tenantKey;
  }

  /** The record of the review company, made from that of the one it was first entered from. */
  enter(current: TenantProperties): TenantProperties {
    vlStorage.p.appReviewTenantProperties ??= { origTenantProperties: { ...current } };
    const { origTenantProperties } = vlStorage.p.appReviewTenantProperties;
    const switches = Object.fromEntries(SWITCHED_ON.map((name) => [name, true]));
    const { appName: title } = BASE_CONFIG.settings;
    return { ...origTenantProperties, ...switches, ...KEYS, title };
  }

  /** Answers the record to go back to, if the review company was entered. */
  leave(): TenantProperties | undefined {
    const original = vlStorage.p.appReviewTenantProperties?.origTenantProperties;
    delete vlStorage.p.appReviewTenantProperties;
    return original && { ...original };
  }
}
