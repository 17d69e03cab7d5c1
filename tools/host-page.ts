import type { Plugin } from "vite";
import type { BuildSettings } from "./build-settings";

interface HostPageOptions {
  settings: BuildSettings;
  appVersion: string;
  isDeviceBuild: boolean;
}

/** Puts the settings of the build into the host page and the files served beside it. */
export function hostPage({ settings, appVersion }: HostPageOptions): Plugin {
  const versionFile = JSON.stringify({
    webapp_version: appVersion,
    ios_version: appVersion,
    android_version: appVersion,
  });
  return {
    name: "host-page",
    transformIndexHtml: (html) =>
      html.replaceAll("%APP_NAME%", settings.BASE_CONFIG.settings.appName),
    generateBundle() {
      this.emitFile({ type: "asset", fileName: "version.json", source: versionFile });
    },
  };
}
