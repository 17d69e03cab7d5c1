/*
 * Checks the lock of the app on a phone: what it hides after a reload, how the password opens it,
 * and that signing out is possible without the password. The single test turns the lock on in
 * localStorage, then calls passOn so that the biometric check fails and the password is asked for.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

/** From now on the phone does not know whoever holds it. */
async function passOn(page: Page): Promise<void> {
  const forget = () => {
    window.deviceBridge!.biometrics.check = async () => false;
  };
  // A reload undoes what evaluate changed, so the init script repeats it on every later load,
  // while evaluate changes the page that is open now.
  await page.addInitScript(forget);
  await page.evaluate(forget);
}

test("a locked phone shows nothing of the app until the password is right", async () => {
  const page = await app.visitAs("Anna", { width: 360, phone: "ios" });
  const content = page.getByRole("heading", { name: "Start", exact: true });
  await content.waitFor();
  await page.evaluate(() => localStorage.setItem("vl-screenLockEnabled", "true"));
  await passOn(page);
  await page.reload();

  const question = page.getByRole("alertdialog", { name: "Unlock with app password" });
  await question.waitFor();
  // What lies on top of the greeting, below the question.
  const cover = content.evaluate((element) => {
    const { x, y } = element.getBoundingClientRect();
    // The list runs from the top down. Without a cover the greeting itself would be found, and its
    // text has no "Unlock".
    return document.elementsFromPoint(x, y).find((top) => !top.closest(".vl-popup"))?.textContent;
  });
  expect(await cover).toContain("Unlock");
  // What a link opens meanwhile waits beneath.
  await go(page, "#/user-profile?userId=u1");
  await page.getByRole("dialog", { includeHidden: true }).waitFor({ state: "attached" });
  await question.getByLabel("Password").fill("welcome-2026");
  await page.keyboard.press("Enter");
  await question.waitFor({ state: "detached" });
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  // Playwright clicks only what nothing covers, so this shows that the cover is gone.
  await content.click();

  await page.evaluate(() => {
    document.dispatchEvent(new Event("pause"));
    document.dispatchEvent(new Event("resume"));
  });
  await question.getByRole("link", { name: "Sign Out" }).click();
  await page.getByRole("button", { name: "Sign In" }).waitFor();
  expect(await page.evaluate(() => localStorage.getItem("vl-auth_token"))).toBeNull();
});
