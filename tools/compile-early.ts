import type { Plugin } from "vite";

/** Nobody waits for it to load, but for the first letter that is typed into it. */
const EDITOR = ["editor-view", "editor-model"];

/**
 * Nearly all of the code that the page loads first runs at the start. The browser compiles it beside the
 * page's own work when this comment stands at the very beginning of a file.
 */
export function compileEarly(): Plugin {
  return {
    name: "compile-early",
    enforce: "post",
    generateBundle: {
      order: "post",
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
        const entries = chunks.filter(({ isEntry }) => isEntry);
        const first = new Set(entries.flatMap(({ fileName, imports }) => [fileName, ...imports]));
        for (const chunk of chunks) {
          if (first.has(chunk.fileName) || EDITOR.includes(chunk.name))
            chunk.code = `//# allFunctionsCalledOnLoad\n${chunk.code}`;
        }
      },
    },
  };
}
