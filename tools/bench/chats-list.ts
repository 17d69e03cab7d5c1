import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { openScreen } from "./open-screen";
import { slowestFrame } from "./slowest-frame";

const ROW = ".chats [role=listitem]";

/** The chats and groups of somebody who is in 300 and has opened them before. */
export async function measureChatsList(page: Page): Promise<Figure[]> {
  const first = await openScreen(page, "#/chats", ROW);
  await page.waitForTimeout(2000);
  const frame = await slowestFrame(page);
  return [
    { name: "list of 300 groups opened", value: first, unit: "ms", atMost: 200 },
    { name: "longest frame while it is scrolled", value: frame, unit: "ms", atMost: 50 },
  ];
}
