/*
 * Walks through registration and the reset of a forgotten password in a browser. A code typed into
 * a page is either fixed in the test or read by codeFor from the demo mailbox. The helpers follow
 * one another: openProfile ends at the welcome dialog, and choosePassword starts there by saving
 * it. Neither saveProfile nor choosePassword waits for what its last step sets off, so a test
 * waits for the next screen itself.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

/** The code that was sent last to somebody. */
async function codeFor(name: string): Promise<string> {
  const page = await (await fetch(`${app.address()}/demo/mailbox`)).text();
  // Takes the first message to that name and, from there, the nearest code, across line breaks:
  // [^] also matches them. The newest message therefore has to stand first on the page. There is
  // no second try: without a match exec gives null and the test fails here, so call this only
  // after a screen that follows the sending.
  return new RegExp(`to ${name}<[^]*?<code>(\\w+)`).exec(page)![1]!;
}

/** Goes with a code from the start page to the names of the new member. */
async function openProfile(page: Page, code: string): Promise<void> {
  await page.getByRole("button", { name: "Create Account" }).click();
  await page.getByRole("button", { name: "You have an invitation code?" }).click();
  await page.getByLabel("Invitation code").fill(code);
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Welcome", exact: true }).waitFor();
}

/**
 * More than one Next can be in the dialog, and Playwright refuses to click when several match,
 * hence last(). The click waits for the button, but not for its effect.
 */
const saveProfile = (page: Page) =>
  page
    .getByRole("dialog", { name: "Welcome" })
    .getByRole("button", { name: "Next" })
    .last()
    .click();

async function choosePassword(page: Page, password: string): Promise<void> {
  await saveProfile(page);
  await page.getByRole("textbox", { name: "Password" }).fill(password);
  await page.keyboard.press("Enter");
}

test("with a thumb: from an invitation on paper to the dashboard, with a picture", async () => {
  const page = await app.visit("#/switch", { width: 360 });
  const requests: string[] = [];
  page.on("request", (request) => {
    const path = request.url().split("/registration/v1/")[1];
    // An address ending in /registration/v1/ leaves an empty rest, which is recorded as "POST "
    // with nothing behind it. Other addresses give undefined, so an empty string must not be
    // filtered out here.
    if (path !== undefined) requests.push(`${request.method()} ${path}`);
  });

  await page.getByRole("button", { name: "Create Account" }).click();
  await page.getByRole("button", { name: "You have an invitation code?" }).click();
  await page.getByLabel("Invitation code").fill("ABC123");
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByLabel("Login email / mobile number").fill("ann@corp.example");
  expect(await page.getByText("You've already been invited?").count()).toBe(0);
  await page.getByRole("button", { name: "Next" }).click();

  // Labels match by part and regardless of case, so without exact the field for the invitation
  // code would fit too.
  const code = page.getByLabel("Code", { exact: true });
  await code.fill("ABC123");
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByRole("heading", { name: "Old code used" }).waitFor();
  await page.getByRole("alertdialog").getByRole("button", { name: "Close" }).click();
  await code.fill(await codeFor("ann@corp.example"));
  await page.getByRole("button", { name: "Next" }).click();

  const picture = page.waitForResponse(/\/image\/v1\/user\/.*\/avatar/);
  await choosePassword(page, "welcome-2026");
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
  // Three codes are entered, yet confirmation/code is asked twice: one entry is answered without
  // that request. The order counts too: the picture goes before the password.
  expect(requests).toEqual([
    "POST confirmation/code",
    "POST ",
    "POST confirmation/code",
    "PUT confirmation/r1",
    "POST confirmation/r1/image",
    "POST confirmation/r1/password",
  ]);
  expect((await picture).status()).toBe(200);
  const stored = await page.evaluate(() => JSON.stringify(localStorage));
  for (const secret of ["welcome-2026", "ABC123"]) expect(stored).not.toContain(secret);
});

test("a newcomer is led to what is missing, and told that the picture did not arrive", async () => {
  const page = await app.visit("#/switch", { width: 360 });
  // Hits the upload, whose address ends in image. Status 413 means that the content is too large;
  // the step to the password has to follow all the same.
  await page.route("**/image", (route) => route.fulfill({ status: 413, json: {} }));
  await page.getByRole("button", { name: "Create Account" }).click();
  await page.getByRole("button", { name: "Sign up with email or mobile number" }).click();
  await page.getByLabel("Login email / mobile number").fill("mo@corp.example");
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Check your email" }).waitFor();
  await page.getByLabel("Code", { exact: true }).fill(await codeFor("mo@corp.example"));
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Welcome", exact: true }).waitFor();

  await saveProfile(page);
  // Saving without a name moves the focus to this field. The wait is needed because keyboard.type
  // writes to whatever has the focus.
  await page.getByLabel("Given name").and(page.locator(":focus")).waitFor();
  await page.keyboard.type("Mo");
  await page.getByLabel("Surname").fill("Berg");
  await saveProfile(page);
  const refusal = page.getByRole("alertdialog", { name: "File or files too big!" });
  await page.getByRole("dialog", { name: "Password" }).waitFor();
  await refusal.getByRole("button", { name: "Close" }).click();
  await page.locator("input[type=password]:focus").waitFor();
});

test("who finishes on one device is sent to the sign-in by the other", async () => {
  const [phone, desk] = [await app.visit("#/switch", { width: 360 }), await app.visit("#/switch")];
  for (const page of [phone, desk]) await openProfile(page, "NEW456");
  await choosePassword(phone, "welcome-2026");
  // His account is in Czech, which the app follows as soon as it knows.
  await phone.getByRole("heading", { name: /^(Start|Úvod)$/ }).waitFor();

  // This device still shows the dialog it opened before, and learns at this save that the
  // registration is over.
  await saveProfile(desk);
  await desk.getByRole("heading", { name: "Registration already completed!" }).waitFor();
});

test("by keyboard alone: a forgotten password, a new one, and in again", async () => {
  const page = await app.visit("#/switch?showLogin=true", { width: 1440 });
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  const focused = (name: string) => page.locator("button:focus", { hasText: name }).waitFor();
  await page.locator("input[data-autofocus]:focus").waitFor();
  await page.keyboard.type("tom@corvane.example");
  await press("Tab", "Tab", "Tab");
  await focused("Forgot Password?");
  await press("Enter");
  await page.getByRole("heading", { name: "New Password" }).waitFor();
  await page.locator("input[data-autofocus]:focus").waitFor();
  // Nothing is typed: the login from the sign-in form is taken along, as the code sent to it
  // further down shows.
  await press("Enter");

  await page.getByRole("heading", { name: "Check your email" }).waitFor();
  await page.getByLabel("Code", { exact: true }).and(page.locator(":focus")).waitFor();
  await page.keyboard.type("KEY246");
  await press("Enter");
  await page.getByRole("heading", { name: "Wrong code!" }).waitFor();
  await focused("Close");
  await press("Enter");
  await focused("Next");
  // Tabbing back into a field selects its content, so the right code replaces the wrong one
  // instead of being added to it.
  await press("Shift+Tab");
  await page.keyboard.type(await codeFor("tom@corvane.example"));
  await press("Enter");

  await page.getByRole("heading", { name: "Choose new Password" }).waitFor();
  await page.locator("input[type=password]:focus").waitFor();
  await page.keyboard.type("brand-new-26");
  await press("Enter");
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
});
