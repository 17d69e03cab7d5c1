import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, signIn, useApp } from "./app";

const app = useApp();

const appName = (page: Page) => page.getByRole("textbox", { name: "App Name within App" });

/** Ends the sign-in with the next request to such an address. */
const refuse = (page: Page, address: RegExp) =>
  page.route(address, (route) => route.fulfill({ status: 401 }));

async function signInAgain(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Log in" }).first().waitFor();
  await page.unrouteAll();
  await page.getByRole("button", { name: "Log in" }).first().click();
  await page.getByRole("dialog").getByRole("button", { name: "Log in" }).click();
  await signIn(page, "ada@corvane.example");
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
}

test("whoever was signed out while he wrote finds his words again", async () => {
  const page = await app.visitAs("Ada");
  await go(page, "#/app-admin/configuration");
  await appName(page).fill("Harbour");
  await refuse(page, /\/config\/app$/);
  await page.getByRole("button", { name: "Save" }).click();
  await signInAgain(page);
  await go(page, "#/app-admin/configuration");
  await page.getByText("Your unsaved changes are here again.").waitFor();
  expect(await appName(page).inputValue()).toBe("Harbour");

  // Another window hears of the end while somebody types there.
  await appName(page).fill("Harbour lights");
  const other = await page.context().newPage();
  await other.goto(app.address());
  await other.waitForURL(/#\/dashboard/);
  await page.bringToFront();
  await appName(page).pressSequentially(" at night");
  await refuse(other, /\/service\//);
  await go(other, "#/tasks");
  await page.getByRole("button", { name: "Log in" }).first().waitFor();
  // It would be refused in the next sign-in, too, and end that.
  await other.close();
  await signInAgain(page);
  await go(page, "#/app-admin/configuration");
  await page.getByText("Your unsaved changes are here again.").waitFor();
  expect(await appName(page).inputValue()).toBe("Harbour lights at night");
  await page.getByRole("button", { name: "Dismiss Changes" }).click();
  expect(await appName(page).inputValue()).toBe("Corvane");
});
