/*
 * Checks what popups, dialogs and a full-screen photo do with the keyboard, the focus and the
 * browser's history. Whatever is open takes the first step back for itself, and the address stays;
 * only the next step leaves the page. After each step the tests wait for the overlay to leave the
 * document before they look at the address.
 */
import { expect, test } from "vitest";
import { go, openUserDirectory, useApp } from "./app";

const app = useApp();

test("what lies over the page is used by keyboard alone, and gives the focus back", async () => {
  const page = await app.visit("#/no/such/path");
  const popup = page.getByRole("alertdialog", { name: "URL not found" });
  const logIn = page.getByRole("button", { name: "Log in" }).first();
  // The popup must have taken the focus by itself; the test has pressed nothing yet.
  await popup.locator("button:focus", { hasText: "Close" }).waitFor();
  await page.keyboard.press("Escape");
  await popup.waitFor({ state: "detached" });

  await logIn.focus();
  await page.keyboard.press("Enter");
  await page
    .getByRole("dialog", { name: "Login" })
    .getByRole("button", { name: "Close" })
    .waitFor();
  // While the dialog is open, the page beneath is inert, so neither the keyboard nor a click gets
  // there.
  await page.locator("#vl-nav-view[inert]").waitFor({ state: "attached" });
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // The focus may come back a moment after the dialog has gone, so this is polled.
  await expect.poll(() => logIn.evaluate((button) => button === document.activeElement)).toBe(true);
});

test("going back closes the dialog that is open, and only then leads to the page before", async () => {
  const page = await app.visitAs("Anna");
  await page.getByRole("button", { name: "My Space" }).click();
  const mySpace = page.getByRole("dialog", { name: "My Space" });
  await mySpace.waitFor();
  await page.goBack();
  await mySpace.waitFor({ state: "detached" });
  // The step back was used up by the dialog, and the page is the same as before.
  expect(page.url()).toContain("#/dashboard");
  // Back to where the visitor came from, which was no page of the app, and here again.
  await page.goBack();
  await page.waitForURL(/robots\.txt$/);
  await page.goForward();
  await page.waitForURL(/#\/dashboard/);

  await openUserDirectory(page);
  await page.getByText("Ahmadi, Leila").click();
  const profile = page.getByRole("dialog", { name: "Ahmadi, Leila" });
  await profile.waitFor();
  await page.goBack();
  await profile.waitFor({ state: "detached" });
  // Here too the first step closes only the profile; the one below leaves the directory.
  expect(page.url()).toContain("#/userdirectory");
  await page.goBack();
  await page.waitForURL(/#\/dashboard/);

  await page.getByRole("button", { name: "My Space" }).click();
  await mySpace.waitFor();
  // As a link of a text does.
  await go(page, "#/my-articles");
  // This time the page changes underneath without a step back, and the dialog must not stay behind
  // on the new one.
  await mySpace.waitFor({ state: "detached" });
});

test("what opens from a photo on the full screen lies over it, and going back closes the photo", async () => {
  const page = await app.visitAs("Anna", { width: 390, phone: "ios" });
  await go(page, "#/group/gallery?groupId=g1");
  await page
    .getByRole("button", { name: /^Image, / })
    .first()
    .click();
  const photo = page.locator(".pswp");
  await photo.locator(".uploader > button").click();
  const profile = page.locator(".vl-dialog__panel");
  // The profile lies over the photo and goes first; if it stayed, the step back below would be
  // meant for it.
  await profile.getByRole("button", { name: "Close" }).click();
  await profile.waitFor({ state: "detached" });
  await page.goBack();
  await photo.waitFor({ state: "detached" });
  // Closing the photo must not have left the gallery.
  expect(page.url()).toContain("#/group/gallery");
});
