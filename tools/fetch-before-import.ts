import type { Plugin } from "vite";

/** Puts code of the app around every `import()`, in the place of Vite's own, which asks for the same files. */
export function fetchBeforeImport(): Plugin {
  let built: object;
  return {
    name: "fetch-before-import",
    apply: "build",
    enforce: "post",
    config: () => ({
      build: {
        modulePreload: {
          // Vite names no file that needs no others, and keeps none that has only styles.
          resolveDependencies: (file, files, { hostType }) =>
            files.length > 0 || hostType === "html" || !(file in built) ? files : [file],
        },
      },
    }),
    generateBundle(_options, bundle) {
      built = bundle;
    },
    load: {
      order: "pre",
      filter: { id: /^\0vite\/preload-helper/ },
      handler: () =>
        `export { fetchBeforeImport as __vitePreload } from "@/base/scripts/fetch-before-import";`,
    },
  };
}
