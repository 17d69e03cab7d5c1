import { fileURLToPath } from "node:url";
import { build, type Plugin, type Rolldown } from "vite";

const SCRIPT = /<script built-in src="\/(.+?)"><\/script>/;

/**
 * Puts scripts into the host page itself, so that they run before any file has loaded. They are typed, and
 * share names with the app: what they import comes with them.
 */
export function builtInScripts(): Plugin {
  return {
    name: "built-in-scripts",
    transformIndexHtml: {
      order: "pre",
      async handler(html) {
        const parts = html.split(SCRIPT);
        // Every second part is the name of a file.
        const written = parts.map((part, index) => (index % 2 ? compose(part) : part));
        return (await Promise.all(written)).join("");
      },
    },
  };
}

async function compose(file: string): Promise<string> {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: "warn",
    resolve: { alias: { "@": fileURLToPath(new URL("../app", import.meta.url)) } },
    build: {
      write: false,
      target: "es2022",
      lib: { entry: file, formats: ["iife"], name: "page" },
    },
  })) as [Rolldown.RolldownOutput];
  // The page would take it for the end of the script.
  return `<script>${output[0].code.trim().replaceAll("</script", "<\\/script")}</script>`;
}
