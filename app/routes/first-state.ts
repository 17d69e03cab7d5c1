import type { RouteLocationRaw } from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { CacheService } from "@/common/cache/cache.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";

const cacheVersion = storedEntry<string>("currentCacheVersion", { outlivesSignOut: true });
const browserCacheVersion = storedEntry<string>("currentBrowserCacheVersion", {
  outlivesSignOut: true,
});

/** What an earlier version has stored is of no use to this one. */
const NECESSARY_CACHE_VERSION = "3.0";
const NECESSARY_BROWSER_CACHE_VERSION = "1.0";

/** Where the app begins when the address names no screen. */
export function firstState(): RouteLocationRaw {
  if (!inject(UserService).signedIn()) return signedOutHome();
  const isOutdated =
    cacheVersion.value !== NECESSARY_CACHE_VERSION ||
    (Config.IsBuildTargetBrowser && browserCacheVersion.value !== NECESSARY_BROWSER_CACHE_VERSION);
  if (isOutdated) void renewCaches();
  return inject(NavigationService).enterHome();
}

/** The first screen of everybody who is not signed in. */
export function signedOutHome(): RouteLocationRaw {
  if (BASE_CONFIG.features.tenantKeyRequired) return { name: "start" };
  return { name: BASE_CONFIG.switches.enablePublicArea ? "public.main.start" : "switch" };
}

/** The new versions count only when the old data is gone. */
async function renewCaches(): Promise<void> {
  if (await inject(CacheService).clearCache()) storeCacheVersions();
}

/** Whoever has just signed in has nothing of an earlier version. */
export function watchSignIns(): void {
  appEvents.on("user:signin", storeCacheVersions);
}

function storeCacheVersions(): void {
  cacheVersion.value = NECESSARY_CACHE_VERSION;
  browserCacheVersion.value = NECESSARY_BROWSER_CACHE_VERSION;
}
