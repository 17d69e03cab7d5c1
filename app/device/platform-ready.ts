import { Config } from "@/config";

let ready: Promise<void> | undefined;

/** Resolves when the device can be used; in the browser, when the page is there. */
export function vlPlatformReady(): Promise<void> {
  ready ??= new Promise((resolve) => {
    if (!Config.IsBuildTargetBrowser) {
      document.addEventListener("deviceready", () => resolve(), { once: true });
    } else if (document.readyState === "loading") {
      document.addEventListener("DOMContentLoaded", () => resolve(), { once: true });
    } else {
      resolve();
    }
  });
  return ready;
}
