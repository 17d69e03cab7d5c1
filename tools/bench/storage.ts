import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { callPart } from "./call-part";

/** The storage of somebody in a large company. The rest of the app must not run beside it. */
export async function measureStorage(page: Page, address: string): Promise<Figure[]> {
  const call = (work: "open" | "fill" | "change") => callPart(page, "storage", work);

  await page.goto(address);
  await call("open");
  const longestTask = await call("fill");
  await page.reload();
  const ready = await call("open");
  const change = await call("change");
  return [
    { name: "large storage read at the start", value: ready, unit: "ms", atMost: 300 },
    { name: "a change in place", value: change, unit: "ms", atMost: 1 },
    { name: "longest task while it is written", value: longestTask, unit: "ms", atMost: 50 },
  ];
}
