import type { Page } from "playwright-core";

/** So many times as long as here, phones take for the same. */
export const SLOWER = 4;

/** From now on the processor takes so many times as long. What measures no time needs no slow one. */
export async function slowDown(page: Page, times = SLOWER): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: times });
}

/** What leads to the part that is measured needs none, either. */
export async function atFullSpeed(page: Page, prepare: () => Promise<unknown>): Promise<void> {
  await slowDown(page, 1);
  await prepare();
  await slowDown(page);
}
