import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { HttpClient } from "@/base/requests/http-client";
import { isVersionOutdated } from "@/base/utils/versions";
import { Config } from "@/config";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

const PERIOD = 60_000;

/** Offers to load the app anew when a newer one is served. */
export function checkWebVersion(): void {
  if (!Config.IsBuildTargetBrowser) return;
  let check: Promise<void> | undefined;
  setInterval(() => {
    check ??= offerNewerVersion().finally(() => (check = undefined));
  }, PERIOD);
}

async function offerNewerVersion(): Promise<void> {
  if (!isVersionOutdated(Config.AppVersion, await loadServedVersion())) return;
  const wantsReload = await inject(VlPopupService).confirm(
    t("appconfig.notification.title.browser.app_outdated"),
    t("appconfig.notification.body.browser.app_outdated"),
    t("appconfig.button.ok_reload_app"),
    { cancelText: t("common.button.close") },
  );
  if (wantsReload) location.reload();
}

async function loadServedVersion(): Promise<string | undefined> {
  try {
    const file = await inject(HttpClient).get<{ webapp_version?: string }>(
      new URL("version.json", location.href).href,
      {
        vlRemoveAuthToken: true,
        params: { cb: Date.now() },
        headers: { "Cache-Control": "no-cache", Pragma: "no-cache", "If-Modified-Since": "0" },
      },
    );
    return file.webapp_version;
  } catch (error) {
    vlRemoteLogger.error("AppConfig, _checkWebAppVersion: error loading app version", error);
    return undefined;
  }
}
