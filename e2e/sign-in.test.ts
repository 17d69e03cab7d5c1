/*
 * Checks the ways into and out of an account: by keyboard, with a mobile number, in two windows,
 * and with a back end that locks, fails or keeps silent. The function place sums up address, title
 * and stored token in one object, which tests compare with OUTSIDE or INSIDE, so a state in which
 * the three disagree fails. It takes one look and does not retry, so a test first waits for
 * something on the screen.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { signIn, signOut, useApp } from "./app";

const app = useApp();

/** Where the visitor is, by all that must agree on it. */
async function place(page: Page) {
  const isSignedIn = await page.evaluate(() => localStorage.getItem("vl-auth_token") !== null);
  // The title also counts what is new.
  const title = (await page.title()).replace(/ \(\d+\)$/, "");
  // Keeps the route without its parameters: "#/dashboard?x=1" gives "#/dashboard".
  return { path: new URL(page.url()).hash.split("?")[0], title, isSignedIn };
}

const OUTSIDE = { path: "#/public/start", title: "Corvane", isSignedIn: false };
const INSIDE = { path: "#/dashboard", title: "Corvane", isSignedIn: true };

test("by keyboard alone: in, still in after a reload, and out", async () => {
  const page = await app.visit();
  const focused = (name: string) => page.locator(":focus", { hasText: name }).waitFor();
  await page.locator(".public-start").waitFor();
  expect(await place(page)).toEqual(OUTSIDE);

  await page.keyboard.press("Tab");
  await focused("To the content");
  await page.keyboard.press("Tab");
  await page.locator("[aria-label='Open menu']:focus").waitFor();
  await page.keyboard.press("Tab");
  await focused("Corvane");
  await page.keyboard.press("Tab");
  await focused("Sign In");
  await page.keyboard.press("Enter");
  await page.getByRole("dialog").waitFor();
  await page.locator("#cancel:focus").waitFor();
  await page.keyboard.press("Tab");
  await focused("Log in");
  await page.keyboard.press("Enter");

  await page.locator("input[data-autofocus]:focus").waitFor();
  await page.keyboard.type("anna@corvane.example");
  await page.keyboard.press("Tab");
  await page.keyboard.type("not the password");
  await page.keyboard.press("Enter");
  await page.getByText("Something seems to be wrong!").waitFor();
  // The wrong password is still in the field; once selected, it is replaced by what is typed next.
  await page.locator("input[type=password]").selectText();
  await page.keyboard.type("welcome-2026");
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  // A closing dialog can outlast the first sight of the page behind it, so the count is asked
  // until it is zero.
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
  expect(await place(page)).toEqual(INSIDE);

  await page.reload();
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  expect(await place(page)).toEqual(INSIDE);

  await page.getByRole("button", { name: "My Space" }).press("Enter");
  await page.getByRole("button", { name: "Sign Out" }).press("Enter");
  await page.locator(".public-start").waitFor();
  expect(await place(page)).toEqual(OUTSIDE);
  await page.reload();
  await page.locator(".public-start").waitFor();
  expect(await place(page)).toEqual(OUTSIDE);
});

test("all windows of a browser are signed in and out together", async () => {
  const page = await app.visitAs("Ada");
  // A page of the same context shares its localStorage, so it is signed in without a form. Nothing
  // is pressed in it before the sign-out reaches it.
  const other = await page.context().newPage();
  await other.goto(app.address());
  await other.getByRole("heading", { name: "Start", exact: true }).waitFor();
  await signOut(page);
  await other.locator(".public-start").waitFor();
  expect(await place(other)).toEqual(OUTSIDE);
});

test("a German visitor types a mobile number as at home, and it goes out in international form", async () => {
  const page = await app.visit("#/switch?showLogin=true", { locale: "de-DE", width: 360 });
  const name = page.getByLabel("E-Mail-Adresse / Handynummer");
  // Sends single keys, as the number is rewritten while it is typed: the leading 0 gives way to
  // +49. The request below carries the same number without spaces.
  await name.pressSequentially("0170 1234567");
  await expect.poll(() => name.inputValue()).toBe("+49 170 1234567");

  const request = page.waitForRequest(/\/login$/);
  await page.getByLabel("Passwort", { exact: true }).fill("welcome-2026");
  await page.keyboard.press("Enter");
  expect((await request).postDataJSON()).toEqual({
    mobilePhoneNumber: "+491701234567",
    password: "welcome-2026",
    rememberMe: true,
  });
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
});

test("after five wrong passwords the account is locked, and says for how long", async () => {
  const page = await app.visit("#/switch?showLogin=true");
  for (let attempt = 1; attempt <= 5; attempt++) {
    // Listening starts before the attempt, and the next attempt waits for the answer, so the five
    // failures reach the back end one after the other.
    const answer = page.waitForResponse(/\/login$/);
    await signIn(page, "tom@corvane.example", `attempt ${attempt}`);
    await answer;
  }
  await page.getByText("locked your account for 15 minutes").waitFor();
  // The sixth attempt uses the default password, with which other accounts here get in, and it is
  // refused as well: the lock counts, not the password.
  await signIn(page, "tom@corvane.example");
  await page.getByText("locked your account for 15 minutes").waitFor();
  expect((await place(page)).isSignedIn).toBe(false);
});

test("a back end that fails or keeps silent is named, nothing typed is lost, and then it works", async () => {
  const page = await app.visit("#/switch?showLogin=true");
  const closeMessage = () =>
    page.getByRole("alertdialog").getByRole("button", { name: "Close" }).click();

  await page.route(/\/login$/, (route) => route.abort());
  await signIn(page, "ada@corvane.example");
  await page.getByRole("heading", { name: "Offline or system malfunction" }).waitFor();
  await closeMessage();

  await page.unroute(/\/login$/);
  // Status 200 with a page of HTML, as a hotel network may answer before one has logged on to it.
  // The status alone must not pass as a sign-in.
  await page.route(/\/login$/, (route) =>
    route.fulfill({ status: 200, contentType: "text/html", body: "<h1>Hotel network</h1>" }),
  );
  // Pressed without typing again, so login and password must have outlived the message.
  await page.getByRole("button", { name: "Log in" }).last().click();
  await page.getByRole("heading", { name: "Uh oh, an error occurred!" }).waitFor();
  await closeMessage();

  await page.unroute(/\/login$/);
  await page.context().setOffline(true);
  await page.getByRole("button", { name: "Log in" }).last().click();
  await page.getByRole("heading", { name: "Offline!" }).waitFor();
  await closeMessage();

  await page.context().setOffline(false);
  let attempts = 0;
  let answer = () => {};
  await page.route(/\/login$/, async (route) => {
    attempts++;
    // Holds the request until answer() is called; before a request is held, answer does nothing.
    // In this gap a second Enter must not send another one.
    await new Promise<void>((resolve) => (answer = resolve));
    await route.continue();
  });
  const password = page.getByLabel("Password", { exact: true });
  await password.press("Enter");
  await page.locator("form .q-spinner").waitFor();
  await password.press("Enter");
  await expect.poll(() => attempts).toBe(1);
  answer();
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  expect(attempts).toBe(1);
  expect(await place(page)).toEqual(INSIDE);
});

test("the frame and the company are there while the back end is down", async () => {
  // To be INSIDE without a back end, the address, title and token have to come from what the
  // browser holds.
  const page = await app.visitAs("Ada");
  await page.route("**/service/**", (route) => route.abort());
  await page.reload();
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  expect(await place(page)).toEqual(INSIDE);
});
