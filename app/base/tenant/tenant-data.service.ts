/*
 * Fetches and saves a company's configuration, legal texts and profile fields as HTTP requests
 * below one config URL. Nothing is cached here: a caller's data goes out as the body, and the
 * answer comes back as a promise. Both lookups of a company end in one shared search. Most writes
 * add the app's and the company's keys from the current settings.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient, type RequestOptions } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import type {
  CustomFieldConfig,
  EditedProfileField,
  LoginLabels,
  TenantProperties,
} from "./tenant-properties";

/** A legal text in each of its languages. */
export type LegalTexts = Record<string, { value: string; lastModified: string }>;

/** A company may not have written it yet. */
export type PossibleTexts = LegalTexts | null;

export interface Oauth2Settings {
  appKey: string;
  tenantKey: string;
  cloud: string;
  tenantId: string;
  clientId: string;
  clientSecret?: string; // missing: as it was
  mappingAdmin: string;
  mappingSuperior: string;
  languages?: Record<string, LoginLabels>;
}

const CONFIG = `${BaseUrl.tenant}config/`;

/** The calls of the tenant service. */
export class TenantDataService {
  private readonly http = inject(HttpClient);

  /**
   * Looks a company up by the name that people type; phones add a blank to what they complete. The
   * search is not bound to any company.
   */
  getTenantPropertiesFromServerViaTenantName(name: string): Promise<TenantProperties> {
    return this.search({ tenantName: name.trim() }, { "X-TENANT-KEY": undefined });
  }

  /**
   * Being async, it turns an empty key into a rejected promise instead of an exception at the
   * call, and no request goes out.
   */
  async getTenantPropertiesFromServerViaTenantKey(tenantKey: string): Promise<TenantProperties> {
    if (!tenantKey) throw new Error(`TenantDataService: Tenant key is empty: ${tenantKey}`);
    return this.search({ tenantKey });
  }

  /**
   * Adds no keys, because TenantProperties requires both of them.
   */
  saveTenantProperties(properties: TenantProperties): Promise<TenantProperties> {
    return this.http.put(`${CONFIG}app`, properties);
  }

  saveTenantOauth2Properties(settings: Oauth2Settings): Promise<unknown> {
    return this.http.put(`${CONFIG}outbound/authentication`, settings);
  }

  saveTenantGatewayProperties({ gatewayPassword }: { gatewayPassword: string }): Promise<unknown> {
    const body = { rawPassword: gatewayPassword, ...keys() };
    return this.http.put(`${CONFIG}gateway/credentials`, body);
  }

  /**
   * Takes the texts out of the answer's envelope, so a caller has to deal with null but not with
   * the wrapper.
   */
  async getLegalNotice(): Promise<PossibleTexts> {
    const url = `${CONFIG}legal/notice/public`;
    return (await this.http.get<{ notices: PossibleTexts }>(url)).notices;
  }

  async getLegalTerm(): Promise<PossibleTexts> {
    return (await this.http.get<{ terms: PossibleTexts }>(`${CONFIG}legal/term/public`)).terms;
  }

  getLegalPrivacy(): Promise<{ defaultPrivacy: LegalTexts; extraPrivacy: PossibleTexts }> {
    return this.http.get(`${CONFIG}legal/privacy/public`);
  }

  /**
   * Sends one plain text for each language, whereas getLegalNotice answers value and lastModified;
   * what was read can't be sent back unchanged.
   */
  updateLegalNotice(notices: Record<string, string>): Promise<unknown> {
    return this.http.put(`${CONFIG}legal/notice`, { notices, ...keys() });
  }

  updateLegalTerm(terms: Record<string, string>): Promise<unknown> {
    return this.http.put(`${CONFIG}legal/term`, { terms, ...keys() });
  }

  updateLegalPrivacy(extraPrivacies: Record<string, string>): Promise<unknown> {
    return this.http.put(`${CONFIG}legal/privacy`, { extraPrivacies, ...keys() });
  }

  // Each change of a profile field answers the whole list of them.

  createUserProfileCustomField(
    field: EditedProfileField & { position: number },
  ): Promise<CustomFieldConfig[]> {
    // The keys are spread last, so they win over properties of the same name in the field.
    return this.http.post(`${CONFIG}field`, { ...field, ...keys() });
  }

  updateUserProfileCustomField(
    field: EditedProfileField & { customFieldId: string },
  ): Promise<CustomFieldConfig[]> {
    return this.http.put(path`${CONFIG}field/${field.customFieldId}`, { ...field, ...keys() });
  }

  /**
   * Sends the id alone and no keys. By its type the answer may be undefined, so callers need a
   * case for a missing list.
   */
  deleteUserProfileCustomField(field: CustomFieldConfig): Promise<CustomFieldConfig[] | undefined> {
    return this.http.delete(path`${CONFIG}field/${field.customFieldId}`);
  }

  reorderUserProfileCustomFields(
    profileFieldOrders: Pick<CustomFieldConfig, "customFieldId" | "position">[],
  ): Promise<CustomFieldConfig[]> {
    return this.http.put(`${CONFIG}field/order`, { ...keys(), profileFieldOrders });
  }

  /**
   * Only the app key comes from the settings. The caller names the company, so a lookup can be for
   * another one than the settings hold.
   */
  private search(
    by: { tenantName: string } | { tenantKey: string },
    headers?: RequestOptions["headers"],
  ): Promise<TenantProperties> {
    const { serverAppKey: appKey } = BASE_CONFIG.settings;
    return this.http.get(`${CONFIG}app/search`, { params: { appKey, ...by }, headers });
  }
}

/**
 * Reads the settings at each call and not once at import, so a write carries the keys that are set
 * at that moment.
 */
function keys() {
  const { serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  return { appKey: serverAppKey, tenantKey: serverTenantKey };
}
