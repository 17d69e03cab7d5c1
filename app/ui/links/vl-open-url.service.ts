import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { openBesidePage } from "@/base/utils/leave-page";
import { BASE_CONFIG, Config } from "@/config";
import { deviceBrowser } from "@/device/browser";
import { deviceEmail } from "@/device/email";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { isWebAddress, openableAddress } from "./addresses";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Something of the phone's own lies over the app: coming back from it is no return to the app. */
    "external-view:opened": void;
    "external-view:closed": void;
  }
}

interface Email {
  to?: string;
  subject?: string;
  /** For mail programs that are handed no more than an address. */
  plainBody?: string;
  htmlBody?: string;
  /** Addresses of files on the phone. */
  files?: string[];
}

/** Takes people out of the app: to web pages, mail programs, the telephone and the map service. */
export class VlOpenUrlService {
  private readonly notifications = inject(NotificationFactory);

  /** In a new tab, on phones in their browser. An address that is no web, mail or telephone address never opens. */
  openUrl(url: string): void {
    const address = openableAddress(url);
    if (!address) return;
    if (!Config.IsBuildTargetBrowser) void deviceBrowser.openOutside(address);
    else if (isWebAddress(address)) window.open(address, "_blank", "noopener,noreferrer");
    else openBesidePage(address);
  }

  /** The page takes the place of the app. */
  openUrlInCurrentView(url: string): void {
    const address = openableAddress(url);
    if (address) location.href = address;
  }

  /** As `openUrl`, but phones show a page over the app. */
  openUrlInAppBrowser(url: string): void {
    const address = openableAddress(url);
    const isForSystem = Config.OS.isAndroid && url.includes(".pdf");
    if (Config.IsBuildTargetBrowser || isForSystem || !address || !isWebAddress(address)) {
      this.openUrl(url);
    } else {
      void this.openOverApp(address);
    }
  }

  /** Opens a new mail in the person's mail program. */
  async sendEmailTo(email: Email): Promise<void> {
    const { to = "", subject = "", htmlBody = "", files = [] } = email;
    if (Config.IsBuildTargetBrowser) return this.openUrl(toMailAddress(email));
    if (!(await deviceEmail.canSend())) {
      if (await deviceBrowser.openOutside(toMailAddress(email))) return;
      this.notifications.info(
        t("common.notification.device_not_capable_to_send_feedback_email", { emailAddress: to }),
      );
      return;
    }
    try {
      const { isSent } = await deviceEmail.compose({ to, subject, htmlBody, files });
      if (isSent) this.notifications.success(t("common.notification.body.send_email_success"));
    } catch (error) {
      vlRemoteLogger.error("VlOpenUrlService: Error sending email", error);
      void this.notifications.unexpectedError();
    }
  }

  callPhoneNumber(number: string): void {
    this.openUrl(`tel:${number}`);
  }

  generateGoogleMapsUrl(query: string): string {
    return `https://${mapHost()}/maps/search/?api=1&query=${encodeURIComponent(query)}`;
  }

  generateGoogleMapsUrlWithLatLng(latitude: number, longitude: number): string {
    return `http://${mapHost()}/maps/place/${latitude},${longitude}`;
  }

  openGoogleMapsWithLatLng(latitude: number, longitude: number): void {
    this.openUrl(this.generateGoogleMapsUrlWithLatLng(latitude, longitude));
  }

  private async openOverApp(address: string): Promise<void> {
    const tenant = inject(TenantConfigurationService).getTenantProperties();
    appEvents.emit("external-view:opened");
    try {
      await deviceBrowser.openOverApp(address, {
        bar: tenant.topBarBackgroundColor ?? tenant.topBarBackgroundColorDefault,
        button: tenant.topBarButtonPrimaryColor ?? tenant.topBarButtonPrimaryColorDefault,
      });
    } catch (error) {
      vlRemoteLogger.error("VlOpenUrlService: Error showing a page over the app", error);
    } finally {
      appEvents.emit("external-view:closed");
    }
  }
}

const mapHost = () => BASE_CONFIG.settings.mapServiceHostname;

export function toMailAddress({ to = "", subject, plainBody }: Email): string {
  const parts = Object.entries({ subject, body: plainBody?.replace(/\r?\n/g, "\r\n") })
    .filter(([, text]) => text)
    .map(([name, text]) => `${name}=${encodeURIComponent(text ?? "")}`);
  const address = encodeURIComponent(to).replaceAll("%40", "@");
  return `mailto:${address}${parts.length > 0 ? `?${parts.join("&")}` : ""}`;
}
