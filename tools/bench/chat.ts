/*
 * Times three things in one chat: opening it again, typing into it and sending. The opening is the
 * median of five visits from the dashboard, after a first one that is not counted. The order
 * matters, since sending takes the text that the typing left in the composer.
 */
import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { median } from "./median";
import { openScreen } from "./open-screen";
import { watchLetters } from "./watch-letters";

const OPENED = 5;

/** A chat that was open before, for somebody who is signed in. */
export async function measureChat(page: Page): Promise<Figure[]> {
  // What the first visit loads stays.
  await openChat(page);
  await page.getByText("Loading at 6:30").waitFor();
  const times: number[] = [];
  for (let opened = 0; opened < OPENED; opened++) {
    await page.evaluate(() => (location.hash = "#/dashboard"));
    // While old messages are still in the page, the next opening could find them and end too
    // early.
    await page.locator(".message").first().waitFor({ state: "detached" });
    times.push(await openChat(page));
  }
  const opening = median(times);

  await page.locator(".composer").getByRole("textbox").click();
  const letters = await watchLetters(page);
  // The delay gives each letter time to be drawn before the next one comes.
  await page.keyboard.type("On my way", { delay: 200 });
  const slowestLetter = Math.max(...(await letters.jsonValue()));
  const sending = await send(page);
  return [
    { name: "chat opened again", value: opening, unit: "ms", atMost: 250 },
    { name: "slowest letter typed into it", value: slowestLetter, unit: "ms", atMost: 50 },
    { name: "own message in the list", value: sending, unit: "ms", atMost: 50 },
  ];
}

const openChat = (page: Page) => openScreen(page, "#/group/messages?groupId=g1", ".message");

/** Sends what is written, and answers how long it takes until it stands in the list. */
function send(page: Page): Promise<number> {
  // All of this runs inside the page, so Playwright's round trips are not part of the time.
  return page.evaluate(async () => {
    const count = document.querySelectorAll(".message").length;
    const start = performance.now();
    document.querySelector<HTMLElement>(".composer__send")!.click();
    // Any change of the count ends the wait, so no other message may come or go meanwhile.
    while (document.querySelectorAll(".message").length === count) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  });
}
