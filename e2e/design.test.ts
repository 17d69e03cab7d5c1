/*
 * Tries out colours and a font on the design screen and reads the computed styles to see what the
 * app really shows. The first round changes the colour and discards it, so the bar must return to
 * the colour noted at the beginning. The second round saves, and a colleague's page, opened before
 * the change, must show the new look after a reload.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

/** The bar over every screen has the company's colour. */
const barOf = (page: Page) =>
  page.locator(".vl-masthead > .bar").evaluate((bar) => getComputedStyle(bar).backgroundColor);

test("a look is tried on the running app, taken back, and there for all once it is saved", async () => {
  const colleague = await app.visitAs("Anna", { width: 390 });
  const page = await app.visitAs("Ada");
  const click = (name: string) => page.getByRole("button", { name, exact: true }).first().click();
  // An input of type color with the same label is left out, so that the locator means the text
  // field alone.
  const primary = page.locator("input:not([type=color])[aria-label='Primary Color']");
  const before = await barOf(page);

  /** The menu of the administration opens by itself. */
  async function openDesign(): Promise<void> {
    await click("Open menu");
    await click("Administration");
    await click("Design");
  }

  await openDesign();
  await primary.fill("#123456");
  // The browser answers in decimal what was typed in hex: 12, 34 and 56 are 18, 52 and 86.
  expect(await barOf(page)).toBe("rgb(18, 52, 86)");
  await click("Exit Administration");
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  expect(await primary.inputValue()).toBe("#123456");
  await click("Exit Administration");
  await click("Yes, leave page");
  await page.waitForURL(/#\/dashboard/);
  expect(await barOf(page)).toBe(before);

  await openDesign();
  await primary.fill("#654321");
  await page.getByLabel("Font for headings").selectOption("Kreon");
  await click("Save");
  await page.getByRole("button", { name: "Save" }).waitFor({ state: "detached" });
  await colleague.reload();
  // Reading the colour doesn't wait for anything, so the new font has to have arrived first. After
  // that #654321 must read as 101, 67, 33.
  await colleague.waitForFunction(() =>
    getComputedStyle(document.documentElement).getPropertyValue("--headingFont").includes("Kreon"),
  );
  expect(await barOf(colleague)).toBe("rgb(101, 67, 33)");
});
