/*
 * Reloads the start page several times on a slowed processor, takes the median of the times at
 * which two selectors were seen, then reads the layout shift and times the first answer of the
 * search. All steps share one page, so the shift is that of the last reload and has to be read
 * before the search dialog opens.
 */
import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { median } from "./median";
import { atFullSpeed } from "./slow-down";
import { noteWhenSeen, seen } from "./visit";

const RELOADS = 3;

/** The start page of somebody who comes back in the morning, and a search from there. */
export async function measureHome(page: Page): Promise<Figure[]> {
  await atFullSpeed(page, async () => {
    await page.reload();
    await page.waitForTimeout(2000);
  });
  await noteWhenSeen(page, ["#home-main", ".recent li"]);
  const times: number[][] = [];
  while (times.length < RELOADS) {
    await page.reload();
    // Meanwhile its answers have come. Whoever asks a page that still starts slows it.
    await page.waitForTimeout(2000);
    times.push(await seen(page));
  }
  // `times` has one row per reload and one column per selector, so medians go by column: [300,
  // 900], [320, 1000], [310, 950] give 310 and 950.
  const [frame, content] = [0, 1].map((place) => median(times.map((seen) => seen[place]!)));
  // Pictures come later than the rest.
  await page.waitForTimeout(2000);
  const shift = await page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        new PerformanceObserver((list) => {
          const shifts = list.getEntries() as unknown as { value: number }[];
          resolve(shifts.reduce((sum, { value }) => sum + value, 0));
        }).observe({ type: "layout-shift", buffered: true });
        // Without any shift the observer is never called, and this answers 0. After an earlier
        // answer it changes nothing, since a promise settles once.
        setTimeout(() => resolve(0), 500);
      }),
  );

  await page.locator("#header-search-button").click();
  await page.locator("[role=dialog] input[type=search]").waitFor();
  await page.waitForTimeout(500);
  const found = await page.evaluate(async () => {
    const field = document.querySelector<HTMLInputElement>("[role=dialog] input[type=search]")!;
    field.value = "an";
    const start = performance.now();
    // Setting `value` from code fires no event, so the field is told by hand.
    field.dispatchEvent(new Event("input", { bubbles: true }));
    while (!document.querySelector("[role=tabpanel]")) await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });
  return [
    { name: "reload until the signed-in frame", value: frame!, unit: "ms", atMost: 350 },
    {
      name: "reload until the start page has its content",
      value: content!,
      unit: "ms",
      atMost: 1200,
    },
    { name: "its layout shift", value: 100 * shift, unit: "%", atMost: 5 },
    { name: "first answer of the search", value: found, unit: "ms", atMost: 100 },
  ];
}
