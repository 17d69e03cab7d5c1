import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { appRouter } from "@/base/router/app-router";
import { Config } from "@/config";
import { scanQrCode } from "@/device/scanner";
import { VlAndroidPermissionService } from "@/device/vl-android-permission.service";
import { inject } from "@/registry";
import { sayCameraRefused } from "@/ui/notification/camera-refused";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { getWebBaseUrl } from "./app-links";

/** Reads printed codes with the camera of the phone. */
export class QrCodeService {
  private readonly permissions = inject(VlAndroidPermissionService);
  private readonly notifications = inject(NotificationFactory);

  /** Opens the place in the app that a code names. Answers the code's text if it did. Never fails. */
  async scanQrCodeInPublicArea(): Promise<string | undefined> {
    try {
      const text = await this.scanQrCode();
      if (!text) return undefined;
      const webBaseUrl = getWebBaseUrl();
      if (text.startsWith(`${webBaseUrl}/`)) {
        await appRouter.push(text.slice(webBaseUrl.length));
        return text;
      }
      void this.notifications.error(
        t("common.popup.popup.body.not_valid"),
        t("common.popup.title.not_valid"),
      );
    } catch (error) {
      vlRemoteLogger.error("QrCodeService: Unexpected error scanning QR code", error);
      void this.notifications.unexpectedError();
    }
    return undefined;
  }

  /** Answers nothing when the person leaves before, or does not let the app use the camera. */
  async scanQrCode(): Promise<string | undefined> {
    if (Config.OS.isAndroid) await this.permissions.requestPermissionForAndroid6AndAbove("CAMERA");
    try {
      return await scanQrCode();
    } catch (error) {
      if (await sayCameraRefused()) return undefined;
      throw error;
    }
  }
}
