import { readdirSync, readFileSync } from "node:fs";
import type { Plugin } from "vite";

const PACKAGE = /^.*\/node_modules\/((?:@[^/]+\/)?[^/]+)/;

/**
 * Vite writes down the licences of the packages whose code stands in the build. This adds those that it doesn't see
 * there: of fonts, of icons, and of what workers are made of.
 */
export function moreLicenses(fileName: string): { ofWorkers: Plugin; ofBuild: Plugin } {
  const inWorkers = new Set<string>();
  return {
    ofWorkers: {
      name: "licenses-of-workers",
      transform: {
        filter: { id: PACKAGE },
        handler: (_code, id) => void inWorkers.add(PACKAGE.exec(id)![1]!),
      },
    },
    ofBuild: {
      name: "more-licenses",
      generateBundle: {
        order: "post",
        handler(_options, bundle) {
          const file = bundle[fileName];
          if (file?.type !== "asset") return;
          const fonts = readdirSync("node_modules/@fontsource").map(
            (name) => `@fontsource/${name}`,
          );
          const written = String(file.source);
          const missing = [...fonts, "@quasar/extras/mdi-v7", ...inWorkers]
            .filter((name) => !written.includes(`\n## ${name} - `))
            .sort();
          file.source =
            written + missing.map((name) => `\n## ${name}\n\n${licenseOf(name)}\n`).join("");
        },
      },
    },
  };
}

function licenseOf(name: string): string {
  const folder = `node_modules/${name}`;
  const file = readdirSync(folder).find((one) => /^licen[sc]e/i.test(one));
  return file ? readFileSync(`${folder}/${file}`, "utf8").trim() : "";
}
