import type { Page } from "playwright-core";

/** Goes to a screen of the app, and answers how long it takes until what it is about is to be seen. */
export function openScreen(page: Page, hash: string, content: string): Promise<number> {
  return page.evaluate(
    async ({ hash, content }) => {
      const start = performance.now();
      location.hash = hash;
      while (!document.querySelector(content)) await new Promise(requestAnimationFrame);
      await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
      return performance.now() - start;
    },
    { hash, content },
  );
}
