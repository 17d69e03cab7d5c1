import { storeAddresses } from "@/common/store-rating/store-addresses";
import { BASE_CONFIG, Config } from "@/config";
import { DialogController } from "@/ui/modal/dialog";

/** Says where people get the app for their phones. In the browser of a phone, only for that one. */
export class AppInstallationController extends DialogController {
  private readonly settings = BASE_CONFIG.settings;

  readonly appName = this.settings.appName;
  readonly isForApple = !Config.OS.isAndroid && !Config.OS.isBrowserAndroid;
  readonly isForAndroid = !Config.OS.isIOS && !Config.OS.isBrowserIOS;
  /** Companies hand the app out themselves. */
  readonly needsAppleCode = this.settings.iosStoreBusinessManager;

  readonly stores = storeAddresses();
  readonly apkUrl = new URL(
    `downloads/${this.settings.serverAppKey}_latest.apk`,
    this.settings.apkDownloadBaseUrl,
  ).href;
}
