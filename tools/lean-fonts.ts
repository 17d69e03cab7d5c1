import type { Plugin } from "vite";

/** Leaves out the second, larger file that font packages name for browsers which the app does not run in. */
export function leanFonts(): Plugin {
  return {
    name: "lean-fonts",
    enforce: "pre",
    transform: {
      filter: { id: /@fontsource\/.*\.css/ },
      handler: (code) => code.replaceAll(/, url\([^)]*\.woff\) format\('woff'\)/g, ""),
    },
  };
}
