import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { callInPage } from "./in-page";

/** The storage of somebody in a large company. The page's part stands in `storage-page.ts`. */
export async function measureStorage(page: Page, address: string): Promise<Figure[]> {
  const inPage = (work: "open" | "fill" | "change") =>
    callInPage<number>(page, "storage-page", work);

  // Any page of the origin will do: the app itself must not run beside the measurement.
  await page.goto(`${address}i18n/json/ui-en_tenant.json`);
  await inPage("open");
  const longestTask = await inPage("fill");
  await page.reload();
  const ready = await inPage("open");
  const change = await inPage("change");
  await page.context().close();
  return [
    { name: "large storage read at the start", value: ready, unit: "ms", atMost: 300 },
    { name: "a change in place", value: change, unit: "ms", atMost: 1 },
    { name: "longest task while it is written", value: longestTask, unit: "ms", atMost: 50 },
  ];
}
