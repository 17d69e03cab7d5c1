import type { Locator } from "playwright-core";

/** Answers how long it takes until the page is drawn as a click wants it, with what is to come. */
export function drawnAfterClick(button: Locator, content = "body"): Promise<number> {
  return button.evaluate(async (element: HTMLElement, selector) => {
    const start = performance.now();
    element.click();
    do await new Promise(requestAnimationFrame);
    while (!document.querySelector(selector));
    // A message comes as soon as the frame is drawn. A timer may wait for one more.
    const { port1, port2 } = new MessageChannel();
    const drawn = new Promise((resolve) => (port2.onmessage = resolve));
    port1.postMessage(undefined);
    await drawn;
    return performance.now() - start;
  }, content);
}
