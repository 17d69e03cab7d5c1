/*
 * Gives typed access to single values in liveData, the shared data that is kept across restarts.
 * The named pairs only fix a key and a type, while getProperty and setProperty do the reading and
 * writing. The object holds no state of its own, so two instances see the same values.
 */
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { isEqual } from "@/base/utils/is-equal";
import { liveData, plain } from "./stored-entry";
import { LAST_COMPANY } from "./stored-names";

/** A flag that is kept as text, so that a stored "no" is told from nothing stored. */
export type StoredFlag = "true_as_string" | "false_as_string";

/** Empty for whatever the company has chosen. */
export type AppTheme = "" | "personal_automatic" | "LIGHT" | "DARK";

/** What a person has chosen on this device. Without a choice, the company's or the app's default holds. */
export class VlLocalSettings {
  /**
   * The pairs are arrow functions, so they can be handed on without their object. A value is found
   * again by its key alone: under a changed key, what somebody chose before reads as undefined.
   */
  getLastUsedTenantProperties = () => this.getProperty<TenantProperties>(LAST_COMPANY);
  setLastUsedTenantProperties = (value: TenantProperties) => this.setProperty(LAST_COMPANY, value);

  getLastUsedUseremail = () => this.getProperty<string>("lastUsedUseremail");
  setLastUsedUseremail = (value: string) => this.setProperty("lastUsedUseremail", value);

  getFeatureIntroWalkthroughAlreadySeen = () =>
    this.getProperty<boolean>("featureIntroWalkthroughAlreadySeen");
  setFeatureIntroWalkthroughAlreadySeen = (value: boolean) =>
    this.setProperty("featureIntroWalkthroughAlreadySeen", value);

  getDashboardHideArticles = () => this.getProperty<StoredFlag>("dashboardHideArticles");
  setDashboardHideArticles = (value: StoredFlag) =>
    this.setProperty("dashboardHideArticles", value);

  getDashboardHideCalendar = () => this.getProperty<StoredFlag>("dashboardHideCalendar");
  setDashboardHideCalendar = (value: StoredFlag) =>
    this.setProperty("dashboardHideCalendar", value);

  getDashboardShowArticlesOnlyIfThereAreNewArticles = () =>
    this.getProperty<boolean>("dashboardShowArticlesOnlyIfThereAreNewArticles");
  setDashboardShowArticlesOnlyIfThereAreNewArticles = (value: boolean) =>
    this.setProperty("dashboardShowArticlesOnlyIfThereAreNewArticles", value);

  getDashboardHideChannels = () => this.getProperty<boolean>("dashboardHideChannels");
  setDashboardHideChannels = (value: boolean) => this.setProperty("dashboardHideChannels", value);

  getDashboardArticleCount = () => this.getProperty<number>("dashboardArticleCount");
  /**
   * Without a value the stored number is removed and the getter answers undefined again, whereas 0
   * is stored like other numbers.
   */
  setDashboardArticleCount = (value?: number) => this.setProperty("dashboardArticleCount", value);

  getAppTheme = () => this.getProperty<AppTheme>("appTheme");
  setAppTheme = (value?: AppTheme) => this.setProperty("appTheme", value);

  getScreenLockEnabled = () => this.getProperty<boolean>("screenLockEnabled");
  setScreenLockEnabled = (value: boolean) => this.setProperty("screenLockEnabled", value);

  getScreenLockDuration = () => this.getProperty<number>("screenLockDuration");
  setScreenLockDuration = (seconds: number) => this.setProperty("screenLockDuration", seconds);

  getScreenLockLastCheckTimestamp = () => this.getProperty<number>("screenLockLastCheckTimestamp");
  setScreenLockLastCheckTimestamp = (time: number) =>
    this.setProperty("screenLockLastCheckTimestamp", time);

  /** For settings that their owner names, such as that a dialog is not to show again. */
  getProperty<T>(key: string): T | undefined {
    // The cast checks nothing at run time: a value that was stored with another type comes back as
    // it is, whatever T says.
    return liveData[key] as T | undefined;
  }

  setProperty(key: string, value: unknown): void {
    // Only undefined removes an entry; false, 0 and an empty text are stored. A value that equals
    // the present one is not assigned, so the object or list that is already there stays in place
    // for whoever holds it.
    if (value === undefined) delete liveData[key];
    else if (!isEqual(plain(liveData[key]), value)) liveData[key] = value;
  }
}
