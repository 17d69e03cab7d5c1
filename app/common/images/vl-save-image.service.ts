/*
 * Loads a picture as a blob, gives it to the phone's photos and tells the person how that went. In
 * a browser it ends before any request.
 */
import { t } from "@/base/language/texts";
import { HttpClient } from "@/base/requests/http-client";
import { BASE_CONFIG, Config } from "@/config";
import { saveToPhotos } from "@/device/photos";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Keeps pictures among the photos of the phone. In a browser people save them by themselves. */
export class VlSaveImageService {
  private readonly notifications = inject(NotificationFactory);

  async saveImage(address: string): Promise<void> {
    if (Config.IsBuildTargetBrowser) return;
    // Spans both loading and saving: a failure of either is reported here and does not reach the
    // caller, so a button can call this without a catch.
    try {
      const picture = await inject(HttpClient).get<Blob>(address, { responseType: "blob" });
      // A false answer is no error: it leads to the text about the missing permission, while
      // exceptions go to the report below.
      if (await saveToPhotos(picture)) {
        this.notifications.success(t("common.notification.save_success"));
      } else {
        this.explainPermission();
      }
    } catch (error) {
      inject(ServerErrorService).report(error, "VlSaveImageService: Error saving a picture");
    }
  }

  private explainPermission(): void {
    const { appName } = BASE_CONFIG.settings;
    // Only the text for iOS takes the app's name.
    void this.notifications.error(
      Config.OS.isIOS
        ? t("messages.notification.body.no_permission_save_image_ios", { appName })
        : t("messages.notification.body.no_permission_save_image_not_ios"),
      t("messages.notification.title.no_permission_save_image"),
    );
  }
}
