import { Config } from "@/config";

/** Finds out where the app runs. */
export function detectPlatform(): void {
  Config.OS.platformName = Config.IsBuildTargetBrowser ? "WEB" : "LOCAL_DEV";
}
