import { reactive } from "vue";
import { classifyScreen } from "@/base/screen/screen-dimensions";
import type { BuildSettings } from "../tools/build-settings";

declare const __BUILD__: {
  isBrowser: boolean;
  appVersion: string;
  settings: BuildSettings;
};
/** Once: wherever the name stands, all of it is written. */
const BUILD = __BUILD__;

/** What is known about this build and the machine it runs on. Start-up completes it. */
export const Config = {
  IsBuildTargetBrowser: BUILD.isBrowser,
  AppVersion: BUILD.appVersion,
  AppVersionCode: undefined as string | undefined,
  imagePath: "images/",
  OS: {
    platformName: "UNKNOWN_OS" as "UNKNOWN_OS" | "WEB" | "IOS" | "ANDROID" | "LOCAL_DEV",
    isIOS: false,
    isAndroid: false,
    isMobile: false,
    isTablet: false,
    isDesktop: false,
    isBrowserIOS: false,
    isBrowserAndroid: false,
  },
  UA: {
    browser: { name: "", version: "" },
    os: { name: "", version: "" },
  },
  isMobileOrTablet: false,
  deviceModel: undefined as string | undefined,
  /** Follows the window. */
  ScreenDimensions: reactive(classifyScreen(0, 0)),
  errorReportInitialized: false,
  /** Settles once, with the outcome of the start. */
  successfullyCompleted: undefined as Promise<true> | undefined,
  startupCompleted: false,
  doNotOpenSideMenuAutomatically: false,
};

/** The version as people and support know it. */
export function describeVersion(): string {
  const { IsBuildTargetBrowser, AppVersion, AppVersionCode } = Config;
  return IsBuildTargetBrowser ? AppVersion : `${AppVersion} (build ${AppVersionCode})`;
}

/**
 * The settings of this build. The key and name of the company change while the app runs: they are
 * those of the company that is shown.
 */
export const BASE_CONFIG = BUILD.settings.BASE_CONFIG;

/** Where the back end is. Without an address of its own it stands behind the app's own host. */
export const ENV = {
  ...BUILD.settings.ENV,
  baseurl: BUILD.settings.ENV.baseurl || location.origin,
  baseurlMessagesWebsocket:
    BUILD.settings.ENV.baseurlMessagesWebsocket || location.origin.replace(/^http/, "ws"),
};
