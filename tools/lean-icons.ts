import * as icons from "@quasar/extras/mdi-v7";
import type { Plugin } from "vite";

const PACKAGE = "@quasar/extras/mdi-v7";
const ICON = "icon:";

/**
 * Makes each icon a module of its own. All of them in one file, as their package has them, load with the first
 * screen, which shows a dozen of the hundreds.
 */
export function leanIcons(): Plugin {
  return {
    name: "lean-icons",
    apply: "build",
    enforce: "post",
    resolveId: {
      filter: { id: /^icon:/ },
      handler: (id) => id,
    },
    load: {
      filter: { id: /^icon:/ },
      handler(id) {
        const name = id.slice(ICON.length);
        const path = icons[name as keyof typeof icons];
        return `export const ${name} = ${JSON.stringify(path)};`;
      },
    },
    transform: {
      filter: { code: PACKAGE, id: { exclude: /node_modules/ } },
      handler: (code) =>
        code.replace(/import\s*{([^}]+)}\s*from\s*["']@quasar\/extras\/mdi-v7["'];?/g, (_, names) =>
          (names as string)
            .split(",")
            .map((name) => name.trim())
            .filter(Boolean)
            .map((name) => `import { ${name} } from "${ICON}${name.split(" ")[0]}";`)
            .join(""),
        ),
    },
  };
}
