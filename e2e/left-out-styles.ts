/*
 * Compares the Quasar styles that a build keeps with the classes that really appeared in the
 * browser. watch feeds one set from the contexts it is given, and expectNone judges by what that
 * set holds when it is called, so it belongs after the tests.
 */
import { readdirSync, readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import type { BrowserContext } from "playwright-core";
import { expect } from "vitest";
import { classesIn, keepUsed, selectorsIn } from "../tools/lean-styles";

interface Listener {
  noteClasses(names: string[]): void;
}

/** Notes every class that the tests see on the screen, and finds those whose styles the build has left out. */
export class LeftOutStyles {
  private readonly seen = new Set<string>();

  constructor(private readonly root: string) {}

  async watch(context: BrowserContext): Promise<void> {
    await context.exposeFunction("noteClasses", (names: string[]) => {
      for (const name of names) this.seen.add(name);
    });
    // Runs in each new document before the page's own scripts. The inner set belongs to that
    // document and only spares repeated calls.
    await context.addInitScript(() => {
      const seen = new Set<string>();
      new MutationObserver((changes) => {
        const fresh = new Set<string>();
        for (const { target, addedNodes } of changes) {
          const added = [...addedNodes].filter((node) => node instanceof Element);
          // An inserted tree is reported by its root alone, so the classes below it have to be
          // searched for.
          const inside = added.flatMap((element) => [...element.querySelectorAll("[class]")]);
          for (const element of [target as Element, ...added, ...inside]) {
            for (const name of element.classList ?? []) if (!seen.has(name)) fresh.add(name);
          }
        }
        if (fresh.size === 0) return;
        for (const name of fresh) seen.add(name);
        (globalThis as unknown as Listener).noteClasses([...fresh]);
      }).observe(document, { subtree: true, childList: true, attributeFilter: ["class"] });
    });
  }

  expectNone(): void {
    const assets = join(this.root, "assets");
    const scripts = readdirSync(assets).filter((name) => name.endsWith(".js"));
    const code = scripts.map((name) => readFileSync(join(assets, name), "utf8")).join();
    const quasar = createRequire(import.meta.url).resolve("quasar/dist/quasar.css");
    const all = readFileSync(quasar, "utf8");
    const kept = new Set(selectorsIn(keepUsed(all, code)));
    // A dropped selector counts only if all its classes were seen: ".a .b" is ignored while only
    // "a" has appeared.
    const leftOut = selectorsIn(all).filter(
      (selector) => !kept.has(selector) && classesIn(selector).every((name) => this.seen.has(name)),
    );
    expect(leftOut, "styles that are used, and that the build left out").toEqual([]);
  }
}
