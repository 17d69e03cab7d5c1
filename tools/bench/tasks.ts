import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { drawnAfterClick } from "./drawn-after-click";
import { median } from "./median";
import { openScreen } from "./open-screen";
import { watchLetters } from "./watch-letters";

const OPENED = 5;

/** A list of 500 tasks, for somebody who is signed in. */
export async function measureTasks(page: Page): Promise<Figure[]> {
  // What the first visit loads stays.
  await openTasks(page);
  await page.getByRole("button", { name: "All", exact: true }).click();
  await page.locator(".task").nth(15).waitFor();
  const times: number[] = [];
  for (let opened = 0; opened < OPENED; opened++) {
    await page.evaluate(() => (location.hash = "#/dashboard"));
    await page.locator(".task").first().waitFor({ state: "detached" });
    // The other screen has work of its own at first.
    await page.waitForTimeout(500);
    times.push(await openTasks(page));
  }
  const opening = median(times);

  const tick = await drawnAfterClick(page.locator(".task input").first());
  await page.getByRole("button", { name: "Upcoming", exact: true }).click();
  await page.locator(".day__make > button").first().click();
  await page.locator(".task-editor").getByRole("textbox").click();
  const letters = await watchLetters(page);
  await page.keyboard.type("Buy milk", { delay: 200 });
  const slowestLetter = Math.max(...(await letters.jsonValue()));
  // What is left there stands open again in the next run.
  await page.keyboard.press("ControlOrMeta+A");
  await page.keyboard.press("Delete");
  return [
    { name: "list of 500 tasks opened again", value: opening, unit: "ms", atMost: 250 },
    { name: "slowest letter in a task's line", value: slowestLetter, unit: "ms", atMost: 50 },
    { name: "tick of a task", value: tick, unit: "ms", atMost: 50 },
  ];
}

const openTasks = (page: Page) => openScreen(page, "#/tasks/all", ".task");
