/*
 * Combines the kind of build, the phone's bridge and the user agent into the platform fields of
 * the shared Config.
 */
import { Config } from "@/config";
import { readUserAgent } from "./user-agent";

const PHONES = { ios: "IOS", android: "ANDROID" } as const;

/** Finds out where the app runs. */
export function detectPlatform(): void {
  const isBrowser = Config.IsBuildTargetBrowser;
  // A browser build never looks at the bridge, so isIOS and isAndroid stay false even in a phone's
  // browser; isBrowserIOS and isBrowserAndroid tell those apart.
  const phone = isBrowser ? undefined : window.deviceBridge?.platform;
  const { browser, os, kind } = readUserAgent(navigator.userAgent, navigator.maxTouchPoints);
  const isMobileOrTablet = kind === "mobile" || kind === "tablet";

  // The whole object is replaced: a reference to Config.OS taken earlier keeps the old values.
  Config.OS = {
    // The device build without its phone: a developer tries it in a browser.
    platformName: isBrowser ? "WEB" : phone ? PHONES[phone] : "LOCAL_DEV",
    isIOS: phone === "ios",
    isAndroid: phone === "android",
    isMobile: kind === "mobile",
    isTablet: kind === "tablet",
    isDesktop: kind === "desktop",
    isBrowserIOS: isBrowser && isMobileOrTablet && os.name === "iOS",
    isBrowserAndroid: isBrowser && isMobileOrTablet && os.name === "Android",
  };
  Config.UA = { browser, os };
  Config.isMobileOrTablet = isMobileOrTablet;
}
