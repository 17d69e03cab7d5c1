import type { Page } from "playwright-core";

/** Answers how long the slowest frame takes while something moves. */
export async function slowestFrameOf(page: Page, move: () => Promise<void>): Promise<number> {
  await page.waitForTimeout(1000);
  const frames = await page.evaluateHandle(() => {
    const frames: number[] = [];
    void (async () => {
      for (let last = performance.now(); ;) {
        const now = await new Promise<number>(requestAnimationFrame);
        frames.push(now - last);
        last = now;
      }
    })();
    return frames;
  });
  await move();
  return Math.max(...(await frames.jsonValue()));
}

/** As `slowestFrameOf`, while somebody scrolls what lies under the mouse. */
export function slowestFrame(page: Page): Promise<number> {
  return slowestFrameOf(page, async () => {
    await page.mouse.move(600, 500);
    for (let turn = 0; turn < 40; turn++) {
      await page.mouse.wheel(0, 100);
      await page.waitForTimeout(30);
    }
  });
}
