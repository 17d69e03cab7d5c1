/*
 * Takes two separate figures from the page at the given address: how long a list of 500 files
 * takes to be drawn after a click, and the longest task while a photo is shrunk.
 */
import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { callPart } from "./call-part";
import { drawnAfterClick } from "./drawn-after-click";

/** The files of a group that has sent many. */
export async function measureFiles(page: Page, address: string): Promise<Figure[]> {
  // The address must come without a query of its own.
  await page.goto(`${address}?only=many-files`);
  const open = await drawnAfterClick(page.getByRole("button", { name: "Open 500 files" }));
  return [{ name: "500 files listed", value: open, unit: "ms", atMost: 200 }];
}

export async function measurePhoto(page: Page, address: string): Promise<Figure[]> {
  await page.goto(address);
  // The figure is the number that the function in the page answers, not the time this call takes.
  const task = await callPart(page, "photo", "shrinkPhoto");
  const name = "longest task while a photo is made small";
  return [{ name, value: task, unit: "ms", atMost: 50 }];
}
