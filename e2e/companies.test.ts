/*
 * Tests the build in which a visitor has to name the company first: by its id, by a link, or by
 * switching while signed in. It follows the ways in and out of each company, with a password or
 * through an identity provider, and what must not happen without consent. The demo companies
 * differ in what they offer, so each test picks the one that has what it needs. Where a sign-in
 * leads away from the app, requests are watched from before the click that causes them.
 */
import { expect, test } from "vitest";
import { go, signIn, signOut, useApp } from "./app";

/**
 * With a file of settings, useApp makes a build into a temporary folder before the tests and
 * removes it after them.
 */
const app = useApp("settings/any-company.json");

test("a visitor names the company, and finds it again after a reload and a sign-out", async () => {
  const page = await app.visit();
  const companyId = page.getByLabel("Company-ID");
  await companyId.fill("nowhere");
  await companyId.press("Enter");
  await page.getByText("You've entered a wrong Company-ID").waitFor();
  // The wrong id stays in the field, so that it can be corrected.
  expect(await companyId.inputValue()).toBe("nowhere");

  await companyId.fill("lindqvist");
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByRole("heading", { name: "Lindqvist Bakery" }).waitFor();
  // The address now carries the company in the same form as the links that the tests below open.
  expect(page.url()).toContain("#/switch?tenantKey=lindqvist");
  await page.reload();
  await page.getByRole("heading", { name: "Lindqvist Bakery" }).waitFor();
  expect(await page.title()).toBe("Lindqvist Bakery");

  await page.getByRole("button", { name: "Log in" }).click();
  await signIn(page, "maja@lindqvist.example");
  await page.getByRole("heading", { name: "Welcome Maja!" }).waitFor();
  await signOut(page);
  // The field may be there before its value is, so it is polled. The sign-out forgets the person
  // but not the company.
  await expect.poll(() => companyId.inputValue()).toBe("lindqvist");
});

test("a link to a company opens it, with its own ways in", async () => {
  const page = await app.visit("#/switch?tenantKey=northgate");
  await page.getByRole("button", { name: "Northgate account" }).waitFor();
  await page.getByRole("button", { name: "Sign in as a guest" }).click();
  await page.getByRole("button", { name: "Accept invitation" }).waitFor();
});

test("a link to another company signs nobody out who has not said so, and then opens that one", async () => {
  const page = await app.visit("#/switch?tenantKey=lindqvist&showLogin=true");
  await signIn(page, "maja@lindqvist.example");
  await page.getByRole("heading", { name: "Welcome Maja!" }).waitFor();
  // Only the hash changes, so the app keeps running with Maja signed in. A page loaded afresh
  // would test something else.
  await go(page, "#/switch?tenantKey=northgate");
  await page.getByRole("alertdialog", { name: "Sign out for this link?" }).waitFor();
  await page.getByRole("button", { name: "Sign Out" }).click();
  await page.getByRole("button", { name: "Northgate account" }).waitFor();
});

test.each(["#/delete-account", "#/legal/terms"])(
  "%s opens before a company is named",
  async (page) => {
    const visitor = await app.visit(page);
    // An app that sent the visitor off to name a company would do so while it starts. The address
    // is compared once that has had its time.
    await visitor.waitForLoadState("networkidle");
    await visitor.getByRole("heading").first().waitFor();
    expect(visitor.url()).toContain(page);
  },
);

test("people sign in with their company account, and out of it", async () => {
  const page = await app.visit("#/switch?tenantKey=northgate");
  // Awaited only after the click, but set up before it, as the request may leave at once.
  const provider = page.waitForRequest(/\/authorize\?/);
  await page.getByRole("button", { name: "Northgate account" }).click();
  // The state is the value by which the app recognises the answer to its own request. It is kept
  // to check that it does not stay in the address after the sign-in.
  const state = new URL((await provider).url()).searchParams.get("state");
  await page.getByRole("link", { name: "Nora Whitfield" }).click();
  await page.getByRole("heading", { name: "Welcome Nora!" }).waitFor();
  expect(page.url()).not.toContain(state);

  // The app learns from the person's record that the account is the company's.
  await page.reload();
  await page.getByRole("heading", { name: "Welcome Nora!" }).waitFor();
  // Signing out has to reach the provider as well, or its session would outlast the one in the
  // app.
  const atProvider = page.waitForRequest(/\/logout\?/);
  await signOut(page);
  await atProvider;
  await page.getByLabel("Company-ID").waitFor();
});

test("an answer of the identity provider that nobody has asked for is refused unread", async () => {
  const page = await app.visit("#/switch?tenantKey=northgate");
  // A sign-in is really begun here, so the answer below is refused although one is expected: its
  // state is not the one that was sent out.
  await page.getByRole("button", { name: "Northgate account" }).click();
  await page.getByRole("link", { name: "Nora Whitfield" }).waitFor();
  // Recording starts after the real sign-in page is there, so that only calls caused by the forged
  // answer are in the list.
  const calls: string[] = [];
  page.on("request", (request) => calls.push(request.url()));
  await page.goto(`${app.address()}/#access_token=stolen&state=forged`);
  await page.getByRole("alertdialog", { name: /Error logging in via company account/ }).waitFor();
  await page.waitForURL(/#\/start/);
  // Checked last, when the app is back at its start: by then a call that passed the token on would
  // have been recorded.
  expect(calls.filter((url) => url.includes("/login"))).toEqual([]);
});

test("from one company to another and back without a password", async () => {
  const page = await app.visit("#/switch?tenantKey=corvane&showLogin=true");
  // The second window shares the profile. It needs no sign-in of its own, and has to follow each
  // change of company without being touched.
  const other = await page.context().newPage();
  await signIn(page, "anna@corvane.example");
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  await other.goto(app.address());
  await other.getByRole("heading", { name: "Start", exact: true }).waitFor();
  await page.bringToFront();
  const openDialog = async () => {
    await page.getByRole("button", { name: "My Space" }).click();
    await page.getByRole("button", { name: "Switch company" }).click();
  };

  await openDialog();
  await page.getByText("No other company selected before").waitFor();
  await page.getByLabel("Company-ID").fill("lindqvist");
  await page.keyboard.press("Enter");
  // The id, the user name and the password are asked one after the other, each in a dialog that
  // Enter sends. Each is found by its title, so no key press goes to the one before.
  const name = page.getByRole("alertdialog", { name: "User name for lindqvist" });
  await name.getByRole("textbox").fill("maja@lindqvist.example");
  await page.keyboard.press("Enter");
  const password = page.getByRole("alertdialog", { name: "Password for lindqvist" });
  await password.getByLabel("Password").fill("welcome-2026");
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Welcome Maja!" }).waitFor();
  // Nobody has done anything in this window; it must not go on showing the former company.
  await other.getByRole("heading", { name: "Welcome Maja!" }).waitFor();

  // The browser's history still names the former company. Back leads past that, out of the app.
  await page.goBack();
  // An address without "#/" is none of the app's, so the page has really left it.
  await expect.poll(() => page.url()).not.toContain("#/");
  // Asked from outside, the browser refuses while it exchanges the one page for the other.
  await page.evaluate(() => void setTimeout(() => history.forward()));
  // Forward leads into the app again, and there to the new company with Maja still signed in.
  await page.waitForURL(/#\/dashboard/);
  await page.getByRole("heading", { name: "Welcome Maja!" }).waitFor();

  await openDialog();
  // Both companies have been signed in to by now, so one press is enough: neither a name nor a
  // password is asked for.
  await page.getByRole("button", { name: "corvane" }).click();
  // Anna's and Maja's headings differ, but the title tells the company itself.
  await expect.poll(() => page.title()).toMatch(/^Corvane/);
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  await other.getByRole("heading", { name: "Start", exact: true }).waitFor();
});

test("a company that wants consent asks before it lets anybody register", async () => {
  const page = await app.visit("#/switch?tenantKey=lindqvist");
  await page.getByRole("heading", { name: "Lindqvist Bakery" }).waitFor();
  await page.getByRole("button", { name: "Accept invitation" }).click();
  const question = page.getByRole("alertdialog", { name: "Consent legal documents" });
  await question.getByRole("link", { name: "Terms of Use" }).waitFor();
  await question.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor({ state: "detached" });
  // An alertdialog is a role of its own and would not match "dialog". So this asks whether the
  // registration has opened in spite of the Cancel, and it looks only once the question is gone.
  expect(await page.getByRole("dialog").count()).toBe(0);
});

test("whoever belongs to a suspended company is told, also when signed in", async () => {
  const page = await app.visit();
  await page.getByLabel("Company-ID").fill("oldharbour");
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Thank you for using Velund" }).waitFor();

  // This company is not suspended in the demo, so Maja can sign in first; the suspension then
  // meets somebody who is already inside.
  const member = await app.visit("#/switch?tenantKey=lindqvist&showLogin=true");
  await signIn(member, "maja@lindqvist.example");
  await member.getByRole("heading", { name: "Welcome Maja!" }).waitFor();
  // The real answer is fetched and one field of it is set, so the rest of the settings stays as
  // the back end gives it.
  await member.route("**/config/app/search*", async (route) => {
    const answer = await route.fetch();
    await route.fulfill({ json: { ...(await answer.json()), suspendedEnabled: true } });
  });
  // The changed settings take effect when the app starts again and asks for them.
  await member.reload();
  await member.getByRole("heading", { name: "Thank you for using Velund" }).waitFor();
  // getItem gives null for a missing key: the token is gone, so she is signed out and not just
  // shown another page.
  expect(await member.evaluate(() => localStorage.getItem("vl-auth_token"))).toBeNull();
});
