/*
 * Once a minute, in browser builds only, fetches version.json relative to the page's address and
 * offers a reload when the version in it is newer than the running one. A failed request is logged
 * and counts as no version, so the next tick simply tries again.
 */
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { HttpClient } from "@/base/requests/http-client";
import { isVersionOutdated } from "@/base/utils/versions";
import { Config } from "@/config";
import { inject } from "@/registry";
import { offerReload, watchMissingCode } from "@/ui/notification/replaced-app";

const PERIOD = 60_000;

/** Offers to load the app anew when a newer one is served. */
export function checkWebVersion(): void {
  if (!Config.IsBuildTargetBrowser) return;
  watchMissingCode();
  let check: Promise<void> | undefined;
  setInterval(() => {
    // A check lasts until its offer is settled. Ticks in the meantime start neither a request nor
    // a second offer.
    check ??= offerNewerVersion().finally(() => (check = undefined));
  }, PERIOD);
}

async function offerNewerVersion(): Promise<void> {
  if (isVersionOutdated(Config.AppVersion, await loadServedVersion())) await offerReload();
}

async function loadServedVersion(): Promise<string | undefined> {
  try {
    // The changing `cb` parameter and the headers keep caches from answering with an old file.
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
