import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { median } from "./median";
import { openScreen } from "./open-screen";
import { watchLetters } from "./watch-letters";

const OPENED = 5;

/** The page with the most settings of the company, for an administrator. */
export async function measureSettings(page: Page): Promise<Figure[]> {
  // What the first visit loads stays.
  await openSettings(page);
  const times: number[] = [];
  for (let opened = 0; opened < OPENED; opened++) {
    await page.evaluate(() => (location.hash = "#/app-admin/gateway-api"));
    await page.getByRole("heading", { name: "API Access" }).waitFor();
    await page.waitForTimeout(500);
    times.push(await openSettings(page));
  }
  const opening = median(times);

  const field = page.getByLabel("App Name within App");
  const name = await field.inputValue();
  await field.click();
  const letters = await watchLetters(page);
  await page.keyboard.type(" and more", { delay: 200 });
  const slowestLetter = Math.max(...(await letters.jsonValue()));
  // Changes would be kept, and the next run asked about them.
  await field.fill(name);
  return [
    { name: "page of 47 settings opened again", value: opening, unit: "ms", atMost: 250 },
    { name: "slowest letter in a setting", value: slowestLetter, unit: "ms", atMost: 50 },
  ];
}

const openSettings = (page: Page) =>
  openScreen(page, "#/app-admin/configuration", "form section:last-of-type");
