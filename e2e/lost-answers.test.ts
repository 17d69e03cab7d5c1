import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

/** The back end does what the next such request asks, and its answer never arrives. */
async function loseAnswer(page: Page, address: string): Promise<void> {
  let isLost = false;
  await page.route(address, async (route) => {
    if (isLost || route.request().method() !== "POST") return route.fallback();
    isLost = true;
    await route.fetch();
    await route.abort("connectionreset");
  });
}

/** Nobody is told that nothing was saved. */
async function closeNotice(page: Page): Promise<void> {
  const notice = page.getByRole("alertdialog");
  await notice.getByText("Offline or system malfunction").waitFor();
  await notice.getByRole("button", { name: "Close" }).click();
}

test("what is sent again because its answer was lost is there once, for everybody", async () => {
  const [anna, tom] = await Promise.all([app.visitAs("Anna"), app.visitAs("Tom")]);
  const post = "#/my-articles?channelId=c1&articleId=a19";
  await go(anna, post);
  await loseAnswer(anna, "**/comment");
  await anna.getByRole("dialog").getByRole("textbox").click();
  await anna.keyboard.type("See you there!");
  await anna.keyboard.press("Enter");
  await closeNotice(anna);
  await anna.getByRole("dialog").getByRole("textbox").click();
  await anna.keyboard.press("Enter");
  const said = (page: Page) => page.getByRole("article").filter({ hasText: "See you there!" });
  await said(anna).first().waitFor();
  await go(tom, post);
  await said(tom).first().waitFor();
  expect([await said(anna).count(), await said(tom).count()]).toEqual([1, 1]);
});
