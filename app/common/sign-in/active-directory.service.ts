import { appEvents } from "@/base/events/app-events";
import type { UiLanguage } from "@/base/language/languages";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { vlStorage } from "@/base/storage/vl-storage";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { generateUuid } from "@/base/utils/generate-uuid";
import { wait } from "@/base/utils/wait";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { Config } from "@/config";
import { deviceBrowser } from "@/device/browser";
import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { AuthDataService } from "./auth-data.service";

/** What went out with the last question to the identity provider. */
const question = storedEntry<{ lastUsedState: string; lastUsedNonce: string }>(
  "activeDirectoryData",
  { outlivesSignOut: true },
);

/** Nothing is there: phones catch the address before it loads. */
const DEVICE_RETURN_ADDRESS = "http://localhost/callback";

/** The person's own language arrives with the record, and must not win over the one that is stored now. */
const LANGUAGE_DELAY = 500;

/**
 * Signs people in with their company account: the company's identity provider says who they are, and
 * comes back with a token that our own back end exchanges for one of the app.
 */
export class ActiveDirectoryService {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly user = inject(UserService);
  private readonly notifications = inject(NotificationFactory);
  private readonly urls = inject(VlOpenUrlService);

  constructor() {
    appEvents.on("outbound-authentication-user:sign-out", () => this.signOutAtProvider());
  }

  async startActiveDirectoryOauthFlow(): Promise<void> {
    const sent = { lastUsedState: generateUuid(), lastUsedNonce: generateUuid() };
    question.value = sent;
    const { outboundAuthenticationUrlAuthorize = "" } = this.tenant.getTenantProperties();
    const address = outboundAuthenticationUrlAuthorize
      .replace("{redirect_uri}", returnAddress())
      .replace("{state}", sent.lastUsedState)
      .replace("{nonce}", sent.lastUsedNonce);
    if (!Config.IsBuildTargetBrowser) return this.askOverApp(address);
    // The app starts anew on the way back.
    await vlStorage.flush();
    this.urls.openUrlInCurrentView(address);
  }

  /** Takes the address with which the identity provider has sent somebody back. */
  async handleOauth2Callback(address: string): Promise<void> {
    // Somebody may have signed in meanwhile, in another window.
    if (this.user.signedIn()) return;
    this.notifications.showWithSpinner();
    try {
      const token = acceptedToken(address);
      const answer = await inject(AuthDataService).signInWithOauthAccessToken(token);
      this.notifications.hide();
      this.signIn(answer.token, answer.firstLogin);
    } catch (error) {
      this.refuse(error);
    }
  }

  private async askOverApp(address: string): Promise<void> {
    this.notifications.showWithSpinner();
    try {
      const answer = await deviceBrowser.openForAnswer(address, DEVICE_RETURN_ADDRESS);
      this.notifications.hide();
      if (answer) await this.handleOauth2Callback(answer);
    } catch (error) {
      this.refuse(error);
    }
  }

  private signIn(token: string, isFirstTime: boolean): void {
    const language = inject(VlLanguageService).getLanguage();
    this.user.signIn(token);
    inject(NavigationService).navigateToHome();
    if (isFirstTime) void this.keepLanguage(language);
  }

  /** Whoever is new to the company's app goes on in the language of the sign-in. */
  private async keepLanguage(language: UiLanguage): Promise<void> {
    try {
      await Promise.allSettled([inject(UserCacheService).getCurrentUser()]);
      await inject(UserDataService).updateUserLanguage(language, { isUnasked: true });
      await wait(LANGUAGE_DELAY);
      await inject(VlLanguageService).setLanguageAndNotify(language);
    } catch (error) {
      vlRemoteLogger.error("ActiveDirectoryService: Error storing the language", error);
    }
  }

  private refuse(error: unknown): void {
    vlRemoteLogger.error("ActiveDirectoryService: Error oauth2 active directory sign in", error);
    void this.notifications.error(
      t("active-directory.notification.body.sign-in-error"),
      t("active-directory.notification.title.sign-in-error"),
    );
  }

  /** Otherwise the next person on this machine would be signed in without being asked. */
  private signOutAtProvider(): void {
    const { outboundAuthenticationUrlLogout } = this.tenant.getTenantProperties();
    if (Config.IsBuildTargetBrowser && outboundAuthenticationUrlLogout) {
      this.urls.openUrlInCurrentView(
        outboundAuthenticationUrlLogout.replace("{post_logout_redirect_uri}", returnAddress()),
      );
    } else {
      void this.user.redirectToStartScreen();
    }
  }
}

function returnAddress(): string {
  return Config.IsBuildTargetBrowser ? location.origin : DEVICE_RETURN_ADDRESS;
}

/** The provider's token, if this is the answer to the question that this app has asked last. */
function acceptedToken(address: string): string {
  const [, ...parts] = address.split(/#\/?|\?/);
  const answer = new URLSearchParams(parts.join("&"));
  const token = answer.get("access_token");
  const state = answer.get("state");
  if (!token || !state) {
    throw new Error(`Access token or state missing in oauth url, error: ${answer.get("error")}`);
  }
  if (state !== question.value?.lastUsedState) {
    throw new Error("session_state_invalid");
  }
  question.value = undefined;
  return token;
}
