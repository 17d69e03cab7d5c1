/*
 * Times the opening of a channel and of two of its posts, then scrolls the news of all channels in
 * both of its styles and keeps the slower frame. Each step starts on the screen where the one
 * before has ended, so their order matters.
 */
import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { openScreen } from "./open-screen";
import { slowestFrame } from "./slowest-frame";

const CHANNEL = "#/content/c1";

export async function openChannel(page: Page): Promise<number> {
  // The time is taken before the extra second, which only lets the screen settle for what follows.
  const time = await openScreen(page, CHANNEL, ".channel .card");
  await page.waitForTimeout(1000);
  return time;
}

/** Somebody who has read the news yesterday opens a channel, two posts and the news of all channels. */
export async function measureNews(page: Page): Promise<Figure[]> {
  const channel = await openChannel(page);

  // Only the second time becomes a figure, so what just the first post has to load stays out of
  // it.
  const times: number[] = [];
  for (const place of [1, 2]) {
    await page.waitForTimeout(1500);
    const address = await page.locator(".card a.vl-whole").nth(place).getAttribute("href");
    times.push(await openScreen(page, address!, ".post__title"));
    await page.waitForTimeout(1000);
    await page.locator("#cancel").click();
  }

  await openScreen(page, "#/my-articles", ".feed .tile");
  await page.waitForTimeout(2000);
  const frameOfTiles = await slowestFrame(page);
  // `slowestFrame` has scrolled 40 times 100 pixels down; this goes back to the top.
  await page.mouse.wheel(0, -10_000);
  await page.locator(".feed__style").click();
  await page.locator(".feed .card").first().waitFor();
  await page.waitForTimeout(2000);
  const frameOfList = await slowestFrame(page);
  // The app remembers it.
  await page.locator(".feed__style").click();
  return [
    { name: "a channel opens from stored data", value: channel, unit: "ms", atMost: 250 },
    { name: "a post opens", value: times[1]!, unit: "ms", atMost: 200 },
    {
      name: "slowest frame in the news of all channels",
      value: Math.max(frameOfTiles, frameOfList),
      unit: "ms",
      atMost: 50,
    },
  ];
}
