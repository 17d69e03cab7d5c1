import { VlLanguageService } from "@/base/language/vl-language.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** Says where people get the app for their phones. In the browser of a phone, only for that one. */
export class AppInstallationController extends DialogController {
  private readonly settings = BASE_CONFIG.settings;
  private readonly isGerman = inject(VlLanguageService).getLanguage() === "de";

  readonly appName = this.settings.appName;
  readonly isForApple = !Config.OS.isAndroid && !Config.OS.isBrowserAndroid;
  readonly isForAndroid = !Config.OS.isIOS && !Config.OS.isBrowserIOS;
  /** Companies hand the app out themselves. */
  readonly needsAppleCode = this.settings.iosStoreBusinessManager;

  readonly appleAppStoreUrl = this.isGerman
    ? this.settings.appleAppStoreUrlGerman
    : this.settings.appleAppStoreUrlEnglish;
  readonly googlePlayStoreUrl = this.isGerman
    ? this.settings.googlePlayStoreUrlGerman
    : this.settings.googlePlayStoreUrlEnglish;
  readonly apkUrl = new URL(
    `downloads/${this.settings.serverAppKey}_latest.apk`,
    this.settings.apkDownloadBaseUrl,
  ).href;
}
