import { escapeHtml } from "@/base/language/markup";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";

/** Who writes, as far as the recipient may know. */
interface Sender {
  name?: string;
  email?: string;
  phone?: string;
  id?: string;
}

interface Email {
  to?: string;
  subject?: string;
  text?: string;
  /** Addresses of files on the phone. */
  files?: string[];
  sender?: Sender;
}

/** Opens e-mails to whoever helps with the app, with the facts that they need to help. */
export class SendEmailService {
  /** Whether the company can be written to. */
  get hasRecipient(): boolean {
    return Boolean(inject(TenantConfigurationService).getTenantProperties().supportEmail);
  }

  /** Opens a mail to those who support the company's people. */
  sendEmail(subject: string, text: string, sender?: Sender): void {
    this.compose({ subject, text, sender });
  }

  sendEmailWithFiles(subject: string, text: string, files: string[], sender?: Sender): void {
    this.compose({ subject, text, files, sender });
  }

  /** Opens a mail without a text of its own: the person writes it. */
  async sendEmailWithUserData(to: string, subject: string): Promise<void> {
    this.compose({ to, subject, sender: await currentSender() });
  }

  /** Without a recipient, it goes to those who support the company's people. */
  async sendFeedback(to?: string): Promise<void> {
    const phone = Config.OS.isIOS ? "iOS" : "Android";
    const os = Config.IsBuildTargetBrowser ? "Web" : phone;
    const subject = t("mysettings.send_feedback.email_subject", { os });
    this.compose({ to, subject, sender: await currentSender() });
  }

  private compose({ to, subject, text = "", files, sender = {} }: Email): void {
    const { supportEmail } = inject(TenantConfigurationService).getTenantProperties();
    const { appName } = BASE_CONFIG.settings;
    const bodyFrom = (system: string) =>
      [
        `${text}\n\n\n`,
        "-- USER INFO --",
        ...linesOf(userFacts(sender)),
        "",
        `-- ${system} INFO --`,
        ...linesOf(deviceFacts()),
      ].join("\n");
    void inject(VlOpenUrlService).sendEmailTo({
      to: to ?? supportEmail,
      subject: subject ? `${subject} - ${appName}` : appName,
      files,
      plainBody: bodyFrom("BROWSER"),
      htmlBody: escapeHtml(bodyFrom("DEVICE"))
        .replace(/^-- \w+ INFO --$/gm, "<strong>$&</strong>")
        .replaceAll("\n", "<br>"),
    });
  }
}

/** What the person hides from others stays out of the mail too. */
async function currentSender(): Promise<Sender> {
  if (!inject(UserService).signedIn()) return {};
  try {
    const { user, smallProfile } = await inject(UserCacheService).getCurrentUser();
    return {
      name: smallProfile.userDisplayName,
      email: smallProfile.userEmailAddressIsKnown ? user.email : undefined,
      phone: smallProfile.userPhoneNumberIsKnown ? user.mobilePhoneNumber : undefined,
      id: user.id,
    };
  } catch {
    return {};
  }
}

function userFacts({ name, email, phone, id }: Sender) {
  const { appName, serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  return {
    "App name": appName,
    "App key": serverAppKey,
    "Tenant key": serverTenantKey,
    "Tenant name": inject(TenantConfigurationService).getTenantProperties().tenantName,
    User: name,
    Email: email,
    Phone: phone,
    "User id": id,
  };
}

function deviceFacts() {
  const { browser, os } = Config.UA;
  return {
    "App version": `${Config.AppVersion} (build ${Config.AppVersionCode ?? "-"})`,
    "Device model": Config.deviceModel,
    OS: `${os.name} ${os.version}`,
    Browser: `${browser.name} ${browser.version}`,
    "App Language": inject(VlLanguageService).getLanguage(),
  };
}

function linesOf(facts: Record<string, string | null | undefined>): string[] {
  return Object.entries(facts).map(([label, value]) => `${label}: ${value?.trim() || "-"}`);
}
