import { t, tMarkup } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { wait } from "@/base/utils/wait";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AuthDataService } from "./auth-data.service";
import { sayPasswordRefused } from "./password-refusal";

/** A company that this device has been signed in to, with the last token for it. */
export interface TenantTokenRecord {
  tenantKey: string;
  tenantName: string;
  token: string;
}

const storedTokens = storedEntry<TenantTokenRecord[]>("switchTenantTokens");

/** By then every cache, and every other window, has let go of the former sign-in. */
const SIGN_OUT_TIME = 1000;

/**
 * Takes a person from one company to another. The sign-in of the one ends before that of the other
 * begins, so that nothing of the one is stored with the other; the tokens of both stay on the device.
 */
export class SwitchTenantService {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly user = inject(UserService);
  private readonly popups = inject(VlPopupService);
  private readonly notifications = inject(NotificationFactory);

  /** The companies that open without a password, the current one with its latest token. */
  collectTokens(): TenantTokenRecord[] {
    storedTokens.value ??= [];
    const tokens = storedTokens.value;
    const { tenantKey, tenantName = tenantKey } = this.tenant.getTenantProperties();
    const current = { tenantKey, tenantName, token: this.user.getToken() ?? "" };
    const known = tokens.find((record) => record.tenantKey === tenantKey);
    if (known) Object.assign(known, current);
    else tokens.push(current);
    return tokens;
  }

  forget(tenantKey: string): void {
    const tokens = this.collectTokens();
    const index = tokens.findIndex((record) => record.tenantKey === tenantKey);
    if (index >= 0) tokens.splice(index, 1);
  }

  async switchTo(company: TenantProperties): Promise<void> {
    const tokens = [...plain(this.collectTokens())];
    const previous = this.tenant.getTenantProperties();
    const tokenOf = ({ tenantKey }: TenantProperties) =>
      tokens.find((record) => record.tenantKey === tenantKey)?.token;

    this.notifications.showWithSpinner();
    await this.user.signOut({ keepsCompanyAccount: true });
    // The first one has gone with the sign-in.
    this.notifications.showWithSpinner();
    this.tenant.overwriteTenantPropertiesWithCachedTenantProperties(company);
    await wait(SIGN_OUT_TIME);
    this.notifications.hide();
    // The screen that says so is there.
    if (company.suspendedEnabled) return;

    const token = tokenOf(company);
    if (token) {
      this.user.signIn(token);
    } else {
      const outcome = await this.signInWithPassword(company);
      if (outcome === "cancelled") return;
      if (outcome === "failed") {
        this.tenant.overwriteTenantPropertiesWithCachedTenantProperties(previous);
        this.user.signIn(tokenOf(previous)!);
      }
    }
    storedTokens.value = tokens;
    inject(NavigationService).navigateToHome();
  }

  private async signInWithPassword({
    tenantName: company_name,
  }: TenantProperties): Promise<"signed in" | "cancelled" | "failed"> {
    const username = await this.popups.showWithInputField(
      t("switch-tenant.popup.title.username_for_company", { company_name }),
      t("switch-tenant.popup.body.username_for_company"),
      t("common.button.next"),
      {
        type: "text",
        label: t("common.label.login_email_or_login_mobile_number"),
        value: inject(VlLocalSettings).getLastUsedUseremail(),
      },
    );
    if (!username) return "cancelled";
    const password = await this.popups.showWithInputField(
      t("switch-tenant.popup.title.password_for_company", { company_name }),
      tMarkup("switch-tenant.popup.body.password_for_company", { username }),
      t("common.button.yes_change"),
      { type: "password", label: t("common.label.password") },
    );
    if (!password) return "cancelled";
    const refusal: unknown = await inject(AuthDataService)
      .signIn({ username, password, rememberMe: true })
      .then(
        () => undefined,
        (error) => error,
      );
    // The token comes with the answer. A foreign network may answer without one.
    if (this.user.signedIn()) return "signed in";
    await sayPasswordRefused(refusal);
    return "failed";
  }
}
