import type { JSHandle, Page } from "playwright-core";

/** Collects for each letter that is typed from now on how long it takes until the page is drawn with it. */
export function watchLetters(page: Page): Promise<JSHandle<number[]>> {
  return page.evaluateHandle(() => {
    const times: number[] = [];
    // A message comes as soon as the frame is drawn. A timer may wait for one more.
    const { port1: drawing, port2: drawn } = new MessageChannel();
    drawn.onmessage = ({ data: typed }) => times.push(performance.now() - typed);
    document.addEventListener(
      "input",
      ({ timeStamp }) => requestAnimationFrame(() => drawing.postMessage(timeStamp)),
      { capture: true },
    );
    return times;
  });
}
