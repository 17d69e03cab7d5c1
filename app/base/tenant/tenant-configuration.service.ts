import { markRaw } from "vue";
import { appEvents } from "@/base/events/app-events";
import { CallbackList } from "@/base/events/callback-list";
import { FontService } from "@/base/fonts/font.service";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient, NO_ANSWER, RequestFailure, TIMED_OUT } from "@/base/requests/http-client";
import { pageTitle } from "@/base/screen/page-title";
import { onSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { isEqual } from "@/base/utils/is-equal";
import { BASE_CONFIG } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import { AppReviewTenant } from "./app-review-tenant";
import { type Oauth2Settings, TenantDataService } from "./tenant-data.service";
import type { CustomFieldConfig, TenantProperties } from "./tenant-properties";
import { TenantTheme } from "./tenant-theme";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The company's app is suspended: only the screen that says so is left. */
    "tenant-suspended": void;
    "navigate-request:home": void;
  }
}

const REFRESH_PERIOD = 900_000;
/** Statuses of a failed load that say nothing about the app. 521 is maintenance. */
const GONE = 410;
const EXPECTED_FAILURES = [NO_ANSWER, TIMED_OUT, 521, 404, GONE];

/**
 * The configuration of the company whose app is shown. It is loaded, applied to the running app,
 * handed to whoever listens, and remembered for the next start.
 */
export class TenantConfigurationService extends Live {
  private readonly data = inject(TenantDataService);
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);
  private readonly update = inject(VlUpdateService);
  private readonly settings = inject(VlLocalSettings);
  private readonly language = inject(VlLanguageService);
  private readonly fonts = inject(FontService);
  private readonly reviewTenant = new AppReviewTenant();

  private properties = markRaw({} as TenantProperties);
  private readonly listeners = markRaw(new CallbackList<TenantProperties>());
  private questionCount = 0;
  private latestAnswered = 0;

  readonly theme = new TenantTheme();
  /** The look that somebody tries. */
  private triedLook?: TenantProperties;

  constructor() {
    super();
    this.update.onInterval(() => this.refreshInBackground(), REFRESH_PERIOD);
    this.update.onResumeOrOnline(() => this.refreshInBackground());
    appEvents.on("language:changed", () => this.applyFormalAddress(this.properties));
    onSignOut(() => this.leaveReviewTenant());
    // Other windows follow this sign-in. One of them may have stored the company of the former one since.
    appEvents.on("user:signin", () => this.remember());
    // Whoever stands in that module is led home once the record is there.
    appEvents.on("error:module-deactivated", () => this.refreshInBackground());
    if (!this.user.signedIn()) this.leaveReviewTenant();
    if (BASE_CONFIG.features.tenantKeyRequired) this.applyFonts(this.properties);
  }

  /** The current record, an empty one before the first is known. Nobody but this service changes it. */
  getTenantProperties(): TenantProperties {
    return this.properties;
  }

  /** What the company calls its app. */
  getTitle(): string {
    return this.properties.title || BASE_CONFIG.settings.appName;
  }

  /** The app becomes that of the company which is found. */
  async getTenantPropertiesFromServerViaTenantName(name: string): Promise<TenantProperties> {
    return this.ask(() => this.data.getTenantPropertiesFromServerViaTenantName(name));
  }

  /** The same by the key. With `setAsCurrent`, requests go to that company already while its record is loading. */
  async getTenantPropertiesFromServerViaTenantKey(
    key: string,
    setAsCurrent = false,
  ): Promise<TenantProperties> {
    const formerKey = BASE_CONFIG.settings.serverTenantKey;
    if (setAsCurrent) this.setCurrentKey(key);
    try {
      return await this.ask(() => this.data.getTenantPropertiesFromServerViaTenantKey(key));
    } catch (error) {
      // A company that does not exist must not get the requests that follow.
      if (setAsCurrent && BASE_CONFIG.settings.serverTenantKey === key)
        this.setCurrentKey(formerKey);
      if (error instanceof RequestFailure && error.status === GONE) {
        // The screen that says so leaves when the company is there again.
        this.properties = markRaw({ ...this.properties, suspendedEnabled: true });
        void this.showSuspended();
      }
      if (this.update.isOnline() && !isExpected(error)) {
        vlRemoteLogger.error(
          `TenantConfigurationService: Error loading tenant properties for tenant key ${key}`,
          error,
        );
      }
      throw error;
    }
  }

  refreshTenantProperties(): Promise<TenantProperties> {
    return this.getTenantPropertiesFromServerViaTenantKey(this.properties.tenantKey);
  }

  async saveTenantProperties(properties: TenantProperties): Promise<TenantProperties> {
    return this.ask(() => this.data.saveTenantProperties(properties));
  }

  /** Puts the fields that a change of one of them has answered into the record. What was asked before is older. */
  async takeProfileFields(fields: CustomFieldConfig[]): Promise<void> {
    this.latestAnswered = ++this.questionCount;
    await this.apply({ ...this.properties, tenantConfigProfileFieldResponseList: fields });
  }

  async saveTenantOauth2Properties(settings: Oauth2Settings): Promise<unknown> {
    const answer = await this.data.saveTenantOauth2Properties(settings);
    this.refreshInBackground();
    return answer;
  }

  async saveTenantGatewayProperties(settings: { gatewayPassword: string }): Promise<unknown> {
    const answer = await this.data.saveTenantGatewayProperties(settings);
    this.refreshInBackground();
    return answer;
  }

  async resetAppIconImage(): Promise<TenantProperties> {
    await this.http.delete(`${BaseUrl.image}app/icon`);
    return this.refreshTenantProperties();
  }

  /** Shows a company as it was last seen. What was asked before changes nothing any more. */
  overwriteTenantPropertiesWithCachedTenantProperties(properties: TenantProperties): void {
    this.latestAnswered = ++this.questionCount;
    void this.apply(properties);
  }

  /**
   * Shows the app in colours and fonts that are not saved, also when the record is loaded anew meanwhile.
   * Without any, it takes them back. The colours that follow from others are added to what is handed in.
   */
  tryLook(look?: TenantProperties): void {
    this.triedLook = look && markRaw(look);
    this.applyFonts(look ?? this.properties);
    if (look) this.theme.updateColorTenantProperties(look);
    else this.theme.apply(this.properties);
  }

  /** Calls at once with the record that is there, and again whenever it changes. */
  getAndNotifyTenantProperties(listener: (properties: TenantProperties) => void): () => void {
    const end = this.listeners.add(listener);
    if (this.isKnown()) listener(this.properties);
    return end;
  }

  /** On a first start, nobody can say what the company has before its record is there. */
  async untilKnown(): Promise<void> {
    if (this.isKnown()) return;
    await new Promise<void>((resolve) => {
      const end = this.listeners.add(() => {
        end();
        resolve();
      });
    });
  }

  /** Signs out of a suspended company, too. */
  isTenantSuspended(): boolean {
    return this.checkSuspended(this.properties);
  }

  /** Shows the app as the reviewers of the app stores see it: every module on, in their own company. */
  overwriteWithAppReviewTenantProperties(): void {
    if (this.isKnown()) {
      this.hold(this.reviewTenant.enter(this.properties));
    } else {
      const keys = this.reviewTenant.keys;
      this.setCurrentKeys(keys);
      this.getTenantPropertiesFromServerViaTenantKey(keys.tenantKey).catch(() => undefined);
    }
  }

  isAppReviewTenantActive(properties: TenantProperties = this.properties): boolean {
    return this.reviewTenant.isReviewTenant(properties);
  }

  private isKnown(): boolean {
    return Boolean(this.properties.tenantKey);
  }

  /** When questions overtake each other, an answer that is older than the record changes nothing. */
  private async ask(question: () => Promise<TenantProperties>): Promise<TenantProperties> {
    const number = ++this.questionCount;
    const answer = await question();
    if (number < this.latestAnswered) return this.properties;
    this.latestAnswered = number;
    return this.apply(answer);
  }

  private async apply(loaded: TenantProperties): Promise<TenantProperties> {
    try {
      if (!loaded?.tenantKey) throw new Error("The answer is no tenant record");
      this.checkSuspended(loaded);
      const shown = this.reviewTenant.isActive() ? this.reviewTenant.enter(loaded) : loaded;
      const properties = { ...shown, frontendProperties: shown.frontendProperties ?? {} };
      this.applyFonts(properties);
      this.applyFormalAddress(properties);
      this.hold(properties);
      return this.properties;
    } catch (error) {
      vlRemoteLogger.error("TenantConfigurationService: Error handling tenant properties", error);
      throw error;
    }
  }

  /** Listeners hear changes only. The colours that the theme adds are the same for the same record. */
  private hold(properties: TenantProperties): void {
    this.theme.apply(properties);
    if (this.triedLook) this.tryLook(this.triedLook);
    const before = this.properties;
    const hasChanged = !isEqual(before, properties);
    this.properties = markRaw(properties);
    this.setCurrentKeys(properties);
    BASE_CONFIG.settings.serverTenantName = properties.tenantName ?? null;
    pageTitle.setName(this.getTitle());
    if (!hasChanged) return;
    if (before.tenantKey && !hasSameColors(before, properties)) {
      appEvents.emit("tenant:dark-mode-changed");
    }
    this.listeners.call(this.properties);
    this.remember();
  }

  /** For the next start. What is stored follows other windows: the record here is another object. */
  private remember(): void {
    if (!this.isKnown() || this.reviewTenant.isActive()) return;
    this.settings.setLastUsedTenantProperties(JSON.parse(JSON.stringify(this.properties)));
  }

  private checkSuspended({ suspendedEnabled }: TenantProperties): boolean {
    if (suspendedEnabled) void this.showSuspended();
    return Boolean(suspendedEnabled);
  }

  /** A sign-out opens the start screen: the screen that says why comes after it. */
  private async showSuspended(): Promise<void> {
    if (this.user.signedIn()) {
      appEvents.emit("close-all-modals");
      await this.user.signOut();
    }
    appEvents.emit("tenant-suspended");
  }

  private applyFonts({ frontendProperties }: TenantProperties): void {
    this.fonts.applyDefaultFont(frontendProperties?.defaultFont);
    this.fonts.applyHeadingFont(frontendProperties?.headingFont);
    this.fonts.applyHeadingFontVariant(frontendProperties?.headingFontVariant);
  }

  private applyFormalAddress({ addressUserFormally }: TenantProperties): void {
    if (addressUserFormally) void this.language.activateFormallyLanguage();
    else void this.language.deactivateAdditionalFallbackLanguage();
  }

  private refreshInBackground(): void {
    // The load has logged what was worth it; the record that is there stays.
    if (this.isKnown()) this.refreshTenantProperties().catch(() => undefined);
  }

  private leaveReviewTenant(): void {
    const original = this.reviewTenant.leave();
    if (original) void this.apply(original);
  }

  private setCurrentKeys({ appKey, tenantKey }: { appKey: string; tenantKey: string }): void {
    BASE_CONFIG.settings.serverAppKey = appKey;
    this.http.defaultHeaders["X-APP-KEY"] = appKey;
    this.setCurrentKey(tenantKey);
  }

  private setCurrentKey(tenantKey: string | null): void {
    BASE_CONFIG.settings.serverTenantKey = tenantKey;
    this.http.defaultHeaders["X-TENANT-KEY"] = tenantKey ?? undefined;
  }
}

/** Those that groups, channels and the like take from it. */
function hasSameColors(one: TenantProperties, other: TenantProperties): boolean {
  return (["backgroundColorSchemeMerge", "backgroundColorSchemeLightMerge"] as const).every(
    (colors) => isEqual(one[colors], other[colors]),
  );
}

function isExpected(error: unknown): boolean {
  return error instanceof RequestFailure && EXPECTED_FAILURES.includes(error.status);
}
