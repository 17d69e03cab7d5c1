/*
 * Opens a mail with a block of facts about the person, the tenant and the device below the text.
 * Both public methods end in one private step, which joins text and facts and adds the app's name
 * to the subject. The facts are read anew for each mail.
 */
import { escapeHtml } from "@/common/language/markup";
import { VlLanguageService } from "@/common/language/vl-language.service";
import { VlOpenUrlService } from "@/common/links/vl-open-url.service";
import { UserService } from "@/common/sign-in/user.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";

/** Opens e-mails to whoever helps with the app, with the facts that they need to help. */
export class SendEmailService {
  /** Opens a mail to those who support the company's people. */
  sendEmail(subject: string, text: string): void {
    // A tenant without a support address gives an empty recipient; the mail is composed all the
    // same.
    const { supportEmail = "" } = inject(TenantConfigurationService).getTenantProperties();
    this.compose(supportEmail, subject, text);
  }

  /** Opens a mail without a text of its own: the person writes it. */
  sendEmailWithUserData(recipient: string, subject: string): void {
    this.compose(recipient, subject);
  }

  private compose(recipient: string, subject: string, text = ""): void {
    // Four line breaks leave three empty lines above the facts. Without a text the body begins
    // with them, which gives the person room to write.
    const plainBody = `${text}\n\n\n\n${this.facts()}`;
    // Escaping comes before the line breaks are replaced. The other way round, the break tags
    // would be escaped themselves and show as text.
    void inject(VlOpenUrlService).sendEmailTo({
      to: recipient,
      subject: `${subject} - ${BASE_CONFIG.settings.appName}`,
      plainBody,
      htmlBody: escapeHtml(plainBody).replaceAll("\n", "<br>"),
    });
  }

  private facts(): string {
    const user = inject(UserService);
    const { appName, serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
    return [
      "-- USER INFO --",
      ...lines({
        "App name": appName,
        "App key": serverAppKey,
        "Tenant key": serverTenantKey,
        "Tenant name": inject(TenantConfigurationService).getTenantProperties().tenantName,
        User: user.getUserAliasFromToken(),
        "User id": user.getUserId(),
      }),
      "",
      "-- DEVICE INFO --",
      ...lines({
        "App version": Config.AppVersion,
        "Device model": Config.deviceModel,
        Browser: navigator.userAgent,
        "App Language": inject(VlLanguageService).getLanguage(),
      }),
    ].join("\n");
  }
}

/**
 * Null, undefined and an empty string become "-", so a missing fact keeps its line, as in "User:
 * -".
 */
function lines(facts: Record<string, string | null | undefined>): string[] {
  return Object.entries(facts).map(([label, value]) => `${label}: ${value || "-"}`);
}
