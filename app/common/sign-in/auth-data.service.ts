import { BaseUrl } from "@/base/requests/base-url";
import { type Answer, HttpClient } from "@/base/requests/http-client";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";

export interface SignInData {
  username?: string;
  /** In international form, instead of the name. */
  mobilePhoneNumber?: string;
  password: string;
  rememberMe: boolean;
}

/** The calls of the authentication service. The token comes with the answer and is taken before it. */
export class AuthDataService {
  private readonly http = inject(HttpClient);

  signIn(data: SignInData): Promise<Answer> {
    if (data.username && data.username === BASE_CONFIG.settings.appReviewUserName) {
      inject(TenantConfigurationService).overwriteWithAppReviewTenantProperties();
    }
    return this.http.send({ method: "POST", url: `${BaseUrl.authentication}login`, data });
  }

  signInWithOauthAccessToken(token: string): Promise<{ token: string; firstLogin: boolean }> {
    const { serverAppKey: appKey, serverTenantKey: tenantKey } = BASE_CONFIG.settings;
    const url = `${BaseUrl.authentication}login/outbound/authentication`;
    return this.http.post(url, { token, appKey, tenantKey });
  }
}
