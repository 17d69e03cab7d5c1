/*
 * Opens the table with all its rows, then sorts, scrolls and exports it in turn, with one figure
 * for each. The later steps work on the rows as the last sorting has left them.
 */
import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { drawnAfterClick } from "./drawn-after-click";
import { slowestFrame } from "./slowest-frame";

/** The large table of the kit, with all its rows on one page. */
export async function measureTable(page: Page, address: string): Promise<Figure[]> {
  await page.goto(`${address}?only=large-table`);
  await page.getByLabel("Entries per page").selectOption("All");

  // Whoever sorts has looked at the rows first.
  await page.waitForTimeout(1000);

  const sorted: number[] = [];
  // The second click on the same column starts from what the first has left. The slowest of the
  // three counts.
  for (const column of ["User", "File name", "File name"]) {
    sorted.push(await drawnAfterClick(page.getByRole("button", { name: column })));
  }
  const frame = await slowestFrame(page);
  const start = performance.now();
  // The wait starts along with the click, so a quick download is not missed.
  await Promise.all([
    page.waitForEvent("download"),
    page.getByRole("button", { name: "Excel" }).click(),
  ]);
  const file = performance.now() - start;
  return [
    { name: "5,000 rows of a table sorted", value: Math.max(...sorted), unit: "ms", atMost: 100 },
    { name: "longest frame while they are scrolled", value: frame, unit: "ms", atMost: 50 },
    { name: "written into a spreadsheet", value: file, unit: "ms", atMost: 3000 },
  ];
}
