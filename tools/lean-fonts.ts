import type { Plugin } from "vite";

/**
 * Leaves out the second, larger file that font packages name for browsers which the app does not run in.
 * With "?latin" a style sheet names only the files of Latin letters, with "?foreign" only the others: even
 * files that no text needs take time from a start.
 */
export function leanFonts(): Plugin {
  return {
    name: "lean-fonts",
    enforce: "pre",
    transform: {
      filter: { id: /@fontsource\/.*\.css/ },
      handler(code, id) {
        const rules = code
          .replaceAll(/, url\([^)]*\.woff\) format\('woff'\)/g, "")
          .match(/@font-face {[^}]*}/g)!;
        const [, part] = id.split("?");
        const isWanted = (rule: string) => /-latin(-ext)?-\d/.test(rule) === (part === "latin");
        return (part ? rules.filter(isWanted) : rules).join("\n");
      },
    },
  };
}
