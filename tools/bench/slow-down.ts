import type { Page } from "playwright-core";

/** From now on the processor takes so many times as long. What measures no time needs no slow one. */
export async function slowDown(page: Page, times: number): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: times });
}
