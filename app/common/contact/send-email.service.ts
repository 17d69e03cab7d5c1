import { VlLanguageService } from "@/common/language/vl-language.service";
import { UserService } from "@/common/sign-in/user.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";

/** Opens e-mails to whoever helps with the app, with the facts that they need to help. */
export class SendEmailService {
  /** Without an own text: the person writes it. */
  sendEmailWithUserData(recipient: string, subject: string): void {
    const { appName } = BASE_CONFIG.settings;
    const query = new URLSearchParams({ subject: `${subject} - ${appName}`, body: this.facts() });
    // Mail programs read "+" as it stands.
    location.href = `mailto:${recipient}?${String(query).replaceAll("+", "%20")}`;
  }

  private facts(): string {
    const user = inject(UserService);
    const { appName, serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
    return [
      "\r\n\r\n\r\n\r\n-- USER INFO --",
      ...lines({
        "App name": appName,
        "App key": serverAppKey,
        "Tenant key": serverTenantKey,
        "Tenant name": inject(TenantConfigurationService).getTenantProperties().tenantName,
        User: user.getUserAliasFromToken(),
        "User id": user.getUserId(),
      }),
      "\r\n-- BROWSER INFO --",
      ...lines({
        "App version": Config.AppVersion,
        "Device model": Config.deviceModel,
        Browser: navigator.userAgent,
        "App Language": inject(VlLanguageService).getLanguage(),
      }),
    ].join("\r\n");
  }
}

function lines(facts: Record<string, string | null | undefined>): string[] {
  return Object.entries(facts).map(([label, value]) => `${label}: ${value || "-"}`);
}
