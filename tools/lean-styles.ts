import { type AtRule, parse, type Root, type Rule } from "postcss";
import type { Plugin } from "vite";

/**
 * Quasar brings styles for all that it has. In the build stay those that its code can need; every
 * browser test notices when one is missing.
 */
export function leanStyles(): Plugin {
  return {
    name: "lean-styles",
    enforce: "post",
    generateBundle: {
      order: "pre",
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
        const code = chunks.map((chunk) => chunk.code).join();
        const libraries = chunks.find(({ name }) => name === "libraries");
        for (const fileName of libraries?.viteMetadata?.importedCss ?? []) {
          const full = bundle[fileName];
          if (full?.type !== "asset") continue;
          // Its name has to change with what is left, not with what there was.
          const source = keepUsed(String(full.source), code);
          const lean = this.emitFile({ type: "asset", name: "libraries.css", source });
          delete bundle[fileName];
          for (const { viteMetadata } of chunks) {
            if (viteMetadata?.importedCss.delete(fileName)) {
              viteMetadata.importedCss.add(this.getFileName(lean));
            }
          }
        }
      },
    },
  };
}

/** Leaves out the rules whose classes this code can't give to anything. */
export function keepUsed(styles: string, code: string): string {
  const words = new Set(code.match(/\w[\w-]*/g));
  const parts = new Set([...words].map(partOf));
  const has = (word: string) => words.has(word) || words.has(`${word}-`);
  // Some are put together from two words, as in "text-" + color.
  const isPutTogether = (name: string) =>
    [...name.matchAll(/-/g)].some(
      ({ index }) => has(name.slice(0, index)) && has(name.slice(index + 1)),
    );
  const isUsed = (name: string) => parts.has(partOf(name)) || isPutTogether(name);
  const root = parse(styles);
  eachRule(root, (rule) => {
    rule.selectors = rule.selectors.filter((selector) => classesIn(selector).every(isUsed));
    if (!rule.selector) rule.remove();
  });
  root.walkAtRules((rule) => void (rule.nodes?.length === 0 && rule.remove()));
  return root.toString();
}

/** Every selector of these styles. */
export function selectorsIn(styles: string): string[] {
  const selectors: string[] = [];
  eachRule(parse(styles), (rule) => selectors.push(...rule.selectors));
  return selectors;
}

/** The classes that an element and what it stands in must have. In brackets stand others, or a choice. */
export function classesIn(selector: string): string[] {
  const present = selector.replace(/\(.*\)/g, "");
  return [...present.matchAll(/\.([a-z][\w-]*)/gi)].map(([, name]) => name!);
}

/** The steps of an animation look like rules, too. */
function eachRule(root: Root, work: (rule: Rule) => void): void {
  root.walkRules((rule) => {
    const isStep =
      rule.parent?.type === "atrule" && /keyframes$/.test((rule.parent as AtRule).name);
    if (!isStep) work(rule);
  });
}

/** The part of the screen to which a class belongs: "q-btn" for "q-btn__content" and "q-btn--flat". */
function partOf(name: string): string {
  return name.split(/__|--/)[0]!;
}
