import type { Page } from "playwright-core";

/** Goes to a screen of the app, and answers how long it takes until what it is about is to be seen. */
export function openScreen(page: Page, hash: string, content: string): Promise<number> {
  return page.evaluate(
    async ({ hash, content }) => {
      const isSeen = () =>
        document.querySelector(content)?.checkVisibility({ opacityProperty: true });
      const start = performance.now();
      location.hash = hash;
      do await new Promise(requestAnimationFrame);
      while (!isSeen());
      // A message comes as soon as this frame is drawn. A timer would wait for the next one, too.
      const { port1, port2 } = new MessageChannel();
      const drawn = new Promise((resolve) => (port2.onmessage = resolve));
      port1.postMessage(undefined);
      await drawn;
      return performance.now() - start;
    },
    { hash, content },
  );
}
