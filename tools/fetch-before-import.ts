import type { Plugin } from "vite";

/** Puts code of the app around every `import()`, in the place of Vite's own, which asks for the same files. */
export function fetchBeforeImport(): Plugin {
  return {
    name: "fetch-before-import",
    apply: "build",
    enforce: "pre",
    config: () => ({
      build: {
        modulePreload: {
          // Vite names no file that needs no others.
          resolveDependencies: (file, files) => (files.length > 0 ? files : [file]),
        },
      },
    }),
    load: {
      filter: { id: /^\0vite\/preload-helper/ },
      handler: () =>
        `export { fetchBeforeImport as __vitePreload } from "@/base/scripts/fetch-before-import";`,
    },
  };
}
