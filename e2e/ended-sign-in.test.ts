/*
 * Forces refusals from the server by routes and checks when the app ends the sign-in and what
 * becomes of unsaved words. A 403 to background requests must leave the user signed in, while one
 * to a deliberate action, or a 401, leads back to the login button. After signing in again, the
 * configuration form has to offer the typed words. The later part needs two windows of one browser
 * context, since the end in one must reach the other.
 */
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
  // The refusing routes must go before the new sign-in, which would otherwise be ended by the next
  // 401.
  await page.unrouteAll();
  await page.getByRole("button", { name: "Log in" }).first().click();
  await page.getByRole("dialog").getByRole("button", { name: "Log in" }).click();
  await signIn(page, "ada@corvane.example");
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
}

test("a 403 to what the app asks by itself signs nobody out, and one to what somebody does ends the sign-in", async () => {
  const page = await app.visitAs("Ada");
  const asked = new Set<string>();
  // Installed before the reload, so that the timers the app sets while starting already run on the
  // controlled clock.
  await page.clock.install();
  // Whoever is refused even his own record is signed out.
  await page.route(/\/service\/(?!user\/v1\/u1$)/, (route) => {
    asked.add(new URL(route.request().url()).pathname);
    return route.fulfill({ status: 403, json: {} });
  });
  await page.reload();
  const createTask = page.getByRole("button", { name: "Create task" });
  await createTask.waitFor();
  // Its longest intervals have come round, and what they begin has had its delay.
  await page.clock.fastForward("02:01:00");
  await page.clock.fastForward("00:30");
  // A set counts every path once, however often it is repeated. More than 15 different ones show
  // that the background work really ran and was refused before the test goes on.
  await expect.poll(() => asked.size).toBeGreaterThan(15);

  await createTask.click();
  await page.getByRole("textbox", { name: "Title" }).fill("Buy milk");
  // Looks for the button in its enabled state, as Enter would do nothing on a disabled one.
  await page.getByRole("button", { name: "Add", exact: true, disabled: false }).press("Enter");
  await page.getByRole("button", { name: "Log in" }).first().waitFor();
});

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
  // Opened in the same context, so it shares the sign-in and the storage with the first window.
  const other = await page.context().newPage();
  await other.goto(app.address());
  await other.waitForURL(/#\/dashboard/);
  await page.bringToFront();
  // Typed key by key after the text that is there, and not yet saved when the other window ends
  // the sign-in.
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
  // Back to the name on the server, which also shows that none of the refused words had been
  // saved.
  expect(await appName(page).inputValue()).toBe("Corvane");
});
