/*
 * Completes the host page at the end of Vite's HTML transforms, and supplies the files that belong
 * beside it. The handler first moves style sheets and fills in names and script data, then derives
 * the security policy from the result, and finally hands Vite the tags for the head. The extra
 * files are worked out once, when the plugin is created; a build emits them as assets, and the
 * development server answers requests for them from memory.
 */
import type { HtmlTagDescriptor, Plugin, Rolldown } from "vite";
import type { BuildSettings } from "./build-settings";
import { contentSecurityPolicy } from "./content-security-policy.ts";
import { firstVisit } from "./first-visit.ts";
import { webAppFiles } from "./web-app-files.ts";

interface HostPageOptions {
  settings: BuildSettings;
  appVersion: string;
  /**
   * When true, the files beside the page, the browser tags and the news of the first visit are
   * left out.
   */
  isDeviceBuild: boolean;
}

/** Puts the settings of the build into the host page and the files that are served beside it. */
export function hostPage({ settings, appVersion, isDeviceBuild }: HostPageOptions): Plugin {
  // An empty record makes both hooks below do nothing for a device build.
  const files = isDeviceBuild ? {} : webAppFiles(settings, appVersion);
  const { appName, appleId, browserUpgradeUrl } = settings.BASE_CONFIG.settings;
  return {
    name: "host-page",
    transformIndexHtml: {
      order: "post",
      handler(html, { bundle }) {
        // The two script values are given as functions, because in a plain replacement string a
        // "$" within the JSON could be read as a pattern.
        const page = letPaintFirst(html)
          .replaceAll("%APP_NAME%", appName)
          .replaceAll("%BROWSER_UPGRADE_URL%", browserUpgradeUrl)
          .replace("__VISIT__", () => write(firstVisit({ settings, appVersion, isDeviceBuild })))
          .replace("__START__", () => write({ appVersion, ...frameOf(bundle) }));
        // The policy holds a hash of the exact text of each inline script. Whatever changes a
        // script must therefore happen before this step, or the browser refuses to run it.
        return {
          html: page.replace("%CONTENT_SECURITY_POLICY%", contentSecurityPolicy(page, settings)),
          tags: [
            meta("apple-itunes-app", `app-id=${appleId}`),
            ...(isDeviceBuild ? [] : browserTags(settings)),
          ].map((tag) => ({ ...tag, injectTo: "head" })),
        };
      },
    },
    generateBundle() {
      for (const [fileName, source] of Object.entries(files)) {
        this.emitFile({ type: "asset", fileName, source });
      }
    },
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        // The request holds just a path, so URL needs a base. "/a/b.json?v=2" looks up "a/b.json".
        const file = files[new URL(request.url ?? "", "http://localhost").pathname.slice(1)];
        if (file === undefined) next();
        else response.end(file);
      });
    },
  };
}

/** For a script of the page. */
const write = (value: unknown) => `(${JSON.stringify(value)})`;

/** What the signed-in frame needs beside the code and styles of every start. */
function frameOf(bundle: Rolldown.OutputBundle = {}): { frame: string[]; styles: string[] } {
  // The development server passes no bundle; both lists are then empty.
  const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
  // Takes a chunk's own file and its direct static imports, its own file first. The order of
  // styles below relies on that.
  const filesOf = (wanted: Rolldown.OutputChunk[]) =>
    wanted.flatMap(({ fileName, imports }) => [fileName, ...imports]);
  const first = filesOf(chunks.filter(({ isEntry }) => isEntry));
  // If the entry loads "index" and "vendor", and "frame" imports "vendor" and "list", this leaves
  // "frame" and "list". The styles are then gathered from "list" before "frame".
  const frame = filesOf(chunks.filter(({ name }) => name === "frame")).filter(
    (file) => !first.includes(file),
  );
  // Its own styles may change those of what it imports.
  const styles = [...frame.slice(1), ...frame.slice(0, 1)].flatMap((file) => {
    const chunk = chunks.find(({ fileName }) => fileName === file);
    return [...(chunk?.viteMetadata?.importedCss ?? [])];
  });
  return { frame, styles };
}

/** A page is not painted before the style sheets in its head are there. What stands above them is. */
function letPaintFirst(html: string): string {
  // A global match without a hit is null, not an empty list. Tags count only if rel is their first
  // attribute.
  const styleSheets = html.match(/<link rel="stylesheet"[^>]*>/g) ?? [];
  // The sheets keep their order on the way to the end of the body, since later rules win over
  // earlier ones of equal weight.
  return styleSheets
    .reduce((rest, styleSheet) => rest.replace(styleSheet, ""), html)
    .replace("</body>", `${styleSheets.join("")}</body>`);
}

/** What other pages and the phone's own screens show of the web app. */
function browserTags({ BASE_CONFIG }: BuildSettings): HtmlTagDescriptor[] {
  const { settings, switches } = BASE_CONFIG;
  const { appName, appDescription, appIdentifierAndroid, appleId, customUrlScheme } = settings;
  // Other sites fetch this picture, so it needs a full address, unlike the icons below.
  const logo = `https://${settings.webappHostname}/images/logo.png`;
  const tags = [
    meta("author", settings.makerName),
    meta("description", appDescription),
    meta("keywords", settings.appKeywords),
    meta("application-name", appName),
    meta("apple-mobile-web-app-title", appName),
    meta("msapplication-TileColor", "#03bd5a"),
    meta("msapplication-TileImage", "mstile-144x144.png"),
    link("icon", "favicon.ico", { sizes: "32x32" }),
    link("icon", "favicon.svg", { type: "image/svg+xml" }),
    link("apple-touch-icon", "apple-touch-icon.png", { sizes: "180x180" }),
  ];
  if (switches.useFacebookMetaData) {
    tags.push(
      property("og:title", appName),
      property("og:site_name", appName),
      property("og:description", appDescription),
      property("og:image", logo),
      property("og:type", "website"),
      property("og:locale", "de_DE"),
      property("fb:app_id", ""),
    );
  }
  if (switches.useTwitterMetaData) {
    // Adds fourteen tags: five general ones, and three for each of the three stores. Google Play
    // gets the Android identifier, the other two the Apple one.
    tags.push(
      meta("twitter:card", "summary_large_image"),
      meta("twitter:title", appName),
      meta("twitter:description", appDescription),
      meta("twitter:site", settings.twitterSite),
      meta("twitter:image", logo),
      ...["iphone", "ipad", "googleplay"].flatMap((store) => [
        meta(`twitter:app:name:${store}`, appName),
        meta(`twitter:app:id:${store}`, store === "googleplay" ? appIdentifierAndroid : appleId),
        meta(`twitter:app:url:${store}`, `${customUrlScheme}://`),
      ]),
    );
  }
  return tags;
}

function meta(name: string, content: string): HtmlTagDescriptor {
  return { tag: "meta", attrs: { name, content } };
}

/**
 * Open Graph tags carry their name in "property", where ordinary ones use "name".
 */
function property(name: string, content: string): HtmlTagDescriptor {
  return { tag: "meta", attrs: { property: name, content } };
}

/**
 * The extra attributes are spread last, so one called "rel" or "href" would replace the argument.
 */
function link(rel: string, href: string, attributes = {}): HtmlTagDescriptor {
  return { tag: "link", attrs: { rel, href, ...attributes } };
}
