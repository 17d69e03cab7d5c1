/*
 * Puts together small JSON documents from the build settings and the app version and returns their
 * texts by relative path. The contents start as plain objects and become text in one last step, so
 * an entry needs only a path and a value that JSON can hold. Nothing is written to disk here.
 */
import type { BuildSettings } from "./build-settings";

/** The files that stand beside the page of the browser build, by name. */
export function webAppFiles(
  { BASE_CONFIG, ENV }: BuildSettings,
  appVersion: string,
): Record<string, string> {
  const { appName, appleTeamId, appIdentifierIos, appIdentifierAndroid, ...settings } =
    BASE_CONFIG.settings;
  // Apple knows an app by team and bundle identifier with a dot between: "TEAM1" and "org.sample"
  // give "TEAM1.org.sample". App links and shared passwords both need this form.
  const iosApp = `${appleTeamId}.${appIdentifierIos}`;
  const files = {
    // Running apps ask it whether they are outdated.
    "version.json": {
      webapp_version: appVersion,
      ios_version: appVersion,
      android_version: appVersion,
    },
    "app/app.env.config.json": { ENV },
    "site.webmanifest": {
      name: appName,
      short_name: appName,
      start_url: "./",
      icons: [192, 512].map((size) => ({
        src: `web-app-manifest-${size}x${size}.png`,
        sizes: `${size}x${size}`,
        type: "image/png",
        purpose: "any maskable",
      })),
      theme_color: "#ffffff",
      background_color: "#ffffff",
      display: "standalone",
      prefer_related_applications: true,
      related_applications: [{ platform: "play", id: appIdentifierAndroid }],
    },
    // With these two, links to this host open in the phone apps.
    ".well-known/apple-app-site-association": {
      applinks: { apps: [], details: [{ appID: iosApp, paths: ["*"] }] },
      webcredentials: { apps: [iosApp] },
    },
    ".well-known/assetlinks.json": [
      {
        relation: ["delegate_permission/common.handle_all_urls"],
        target: {
          namespace: "android_app",
          package_name: appIdentifierAndroid,
          sha256_cert_fingerprints: settings.androidCertificateFingerprints,
        },
      },
    ],
  };
  // JSON.stringify drops a key whose value is undefined, so an absent setting raises no error
  // here.
  return Object.fromEntries(
    Object.entries(files).map(([name, content]) => [name, JSON.stringify(content, null, 2)]),
  );
}
