import { quasar } from "@quasar/vite-plugin";
import vue from "@vitejs/plugin-vue";
import { fileURLToPath } from "node:url";
import { defineConfig } from "vitest/config";
import packageJson from "./package.json" with { type: "json" };
import { readBuildSettings } from "./tools/build-settings.ts";
import { builtInScripts } from "./tools/built-in-scripts.ts";
import { compileEarly } from "./tools/compile-early.ts";
import { fetchBeforeImport } from "./tools/fetch-before-import.ts";
import { hostPage } from "./tools/host-page.ts";
import { leanFonts } from "./tools/lean-fonts.ts";
import { leanIcons } from "./tools/lean-icons.ts";
import { leanStyles } from "./tools/lean-styles.ts";
import { moreLicenses } from "./tools/more-licenses.ts";
import { quasarStyles } from "./tools/quasar-styles.ts";
import { widthsWithText } from "./tools/widths-with-text.ts";

/** All code that runs before the first screen: two files load sooner than fifty, and are compiled at once. */
const START_CHUNKS = [
  { name: "libraries", test: /node_modules/, tags: ["$initial" as const] },
  { name: "app", tags: ["$initial" as const] },
];

/** What visitors find below the news and in the menu. Members need most of it, too, but not the other way round. */
const VISITORS_CHUNK = {
  name: "visitors",
  test: /components\/public\/(start\/visitor-offers|sidemenu\/public-menu)\.vue$/,
};

/** What everybody who is signed in sees first, with all that it needs. */
const FRAME_CHUNK = {
  name: "frame",
  test: /(home\/home\.vue|dashboard\/dashboard\.vue|notifications\/(start-news\.ts|notices\.vue))$/,
};

/** The way in. What it shows of the app's other code comes with it, but not all of that code. */
const SIGN_IN_CHUNK = {
  name: "sign-in",
  test: /components\/(switch\/switch|signin\/signin)\.modal\.vue$/,
};

/** Those that neither visitors nor the signed-in frame need. */
const ICONS_CHUNK = { name: "icons", test: /^icon:/ };

/**
 * This part of the editor looks at a stack trace when it starts, for which browsers read its whole file once
 * more. Alone, that is a short one.
 */
const EDITOR_MODEL_CHUNK = { name: "editor-model", test: /node_modules\/prosemirror-model/ };

/** What shows people's texts. The way in needs it, too, and nothing else that screens share. */
const TEXTS_CHUNK = {
  name: "rich-text",
  test: /\/app\/(ui\/links\/vl-linkify|common\/rich-text\/)/,
};

/** What several screens share. In files of its own, each screen would ask for up to ninety, which takes long. */
const COMMON_CHUNK = { name: "common", test: /\/app\//, minShareCount: 4 };

/** Lies beside the page, and nothing loads it: the packages want their notices to go with the app. */
const LICENSES = "licenses.md";

/** A busy machine never reaches these. */
const ONLY_REAL_HANGS = {
  testTimeout: 120_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 30_000 } },
};

/** `--mode device` builds the app for the web view of phones; every other mode builds it for browsers. */
export default defineConfig(({ mode }) => {
  const isDeviceBuild = mode === "device";
  const settings = readBuildSettings();
  const licenses = moreLicenses(LICENSES);
  return {
    base: "./",
    resolve: { alias: { "@": fileURLToPath(new URL("./app", import.meta.url)) } },
    define: {
      __BUILD__: JSON.stringify({
        isBrowser: !isDeviceBuild,
        appVersion: packageJson.version,
        settings,
      }),
      __VUE_PROD_DEVTOOLS__: settings.ENV.frameworkDebugInfoEnabled,
    },
    plugins: [
      // No component of the app or of its libraries is written the old way.
      vue({ features: { optionsAPI: false } }),
      // Else the tests that belong to a change are not found: some templates get their imports twice.
      quasar({ astAutoImport: !process.env.VITEST }),
      leanFonts(),
      leanIcons(),
      quasarStyles(),
      leanStyles(),
      compileEarly(),
      // On phones all files are there.
      !isDeviceBuild && fetchBeforeImport(),
      builtInScripts(),
      hostPage({ settings, appVersion: packageJson.version, isDeviceBuild }),
      licenses.ofBuild,
    ],
    worker: { plugins: () => [licenses.ofWorkers] },
    css: { postcss: { plugins: [widthsWithText()] } },
    build: {
      outDir: isDeviceBuild ? "dist-device" : "dist",
      license: { fileName: LICENSES },
      target: "es2022",
      chunkSizeWarningLimit: 900,
      // The smallest fonts hold signs that few texts have.
      assetsInlineLimit: (file) => (file.endsWith(".woff2") ? false : undefined),
      rolldownOptions: {
        // Several builds at once, or a slow machine, would be told that they take long.
        checks: { pluginTimings: false },
        output: {
          codeSplitting: {
            groups: [
              ...START_CHUNKS,
              VISITORS_CHUNK,
              SIGN_IN_CHUNK,
              FRAME_CHUNK,
              EDITOR_MODEL_CHUNK,
              TEXTS_CHUNK,
              COMMON_CHUNK,
              ICONS_CHUNK,
            ],
          },
        },
      },
    },
    test: {
      projects: [
        {
          extends: true,
          // Vitest compiles for a server to find the tests of a changed file. Quasar's plugin cannot do that.
          environments: { ssr: { consumer: "client" } },
          test: {
            name: "unit",
            environment: "happy-dom",
            // A link that is clicked leads nowhere.
            environmentOptions: {
              happyDOM: { settings: { navigation: { disableFallbackToSetURL: true } } },
            },
            include: ["{app,demo,tools}/**/*.test.ts"],
            setupFiles: ["tools/test-setup.ts"],
            isolate: false,
            restoreMocks: true,
            unstubGlobals: true,
            ...ONLY_REAL_HANGS,
          },
        },
        {
          test: {
            name: "browser",
            include: ["e2e/**/*.test.ts"],
            ...ONLY_REAL_HANGS,
          },
        },
      ],
    },
  };
});
