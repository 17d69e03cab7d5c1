import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { callInPage } from "./in-page";
import { slowestFrame } from "./slowest-frame";

/** A table of thousands of rows, all on one page. The page's part stands in `table-page.ts`. */
export async function measureTable(page: Page, address: string): Promise<Figure[]> {
  await page.goto(`${address}i18n/json/ui-en_tenant.json`);
  await callInPage(page, "table-page", "showTable");
  await page.getByRole("combobox").first().selectOption("common.text.all");

  const sorted: number[] = [];
  for (const column of ["User", "File name", "File name"]) sorted.push(await sortBy(page, column));
  const frame = await slowestFrame(page);
  const start = performance.now();
  await Promise.all([
    page.waitForEvent("download"),
    page.getByRole("button", { name: "Excel" }).click(),
  ]);
  const file = performance.now() - start;
  await page.context().close();
  return [
    { name: "5,000 rows of a table sorted", value: Math.max(...sorted), unit: "ms", atMost: 100 },
    { name: "longest frame while they are scrolled", value: frame, unit: "ms", atMost: 50 },
    { name: "written into a spreadsheet", value: file, unit: "ms", atMost: 3000 },
  ];
}

/** Answers how long it takes until the rows are drawn in their new order. */
function sortBy(page: Page, column: string): Promise<number> {
  return page.getByRole("button", { name: column }).evaluate(async (button: HTMLElement) => {
    const start = performance.now();
    button.click();
    await new Promise(requestAnimationFrame);
    // A message comes as soon as the frame is drawn. A timer may wait for one more.
    const { port1, port2 } = new MessageChannel();
    const drawn = new Promise((resolve) => (port2.onmessage = resolve));
    port1.postMessage(undefined);
    await drawn;
    return performance.now() - start;
  });
}
