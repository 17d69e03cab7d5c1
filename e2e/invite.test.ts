/*
 * Follows a registration code from the administrator's screen to the person who uses it. The tests
 * cover one code handed over in several forms, a user added by keyboard whose code is then used on
 * a second page, and a joint invitation in which one code fails to load. The code is read from the
 * dialog itself, so no test relies on a fixed one. All of them share one app.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

/** Opens the code of somebody who has not registered yet, from the profile. */
async function openCode(page: Page, userId: string, name: string) {
  await page.goto(`${app.address()}/#/user-profile?userId=${userId}`);
  // The button is looked up inside the profile's dialog, since the dialog that it opens goes by
  // the same words.
  await page.getByRole("dialog", { name }).getByRole("button", { name: "Send Code…" }).click();
  const dialog = page.getByRole("dialog", { name: "Send Code…" });
  await dialog.getByRole("button", { name: "copy code" }).isEnabled();
  return dialog;
}

test("an administrator hands a code over, as a page to print, a copy and an e-mail", async () => {
  const ada = await app.visitAs("Ada");
  // Reading the clipboard from a script needs this permission; without it the comparison further
  // down could not get at the copied text.
  await ada.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  const dialog = await openCode(ada, "u60", "Moretti, Francesca");
  const code = await dialog.locator("output").textContent();

  // The wait for the new window is set up before the click. Begun afterwards, it could miss a
  // window that opens at once. The download below is caught the same way.
  const [page] = await Promise.all([
    ada.waitForEvent("popup"),
    dialog.getByRole("button", { name: "Open PDF with instructions" }).click(),
  ]);
  await page.waitForURL(/^blob:/);
  await page.close();
  const [download] = await Promise.all([
    ada.waitForEvent("download"),
    dialog.getByRole("button", { name: "Download PDF with instructions" }).click(),
  ]);
  expect(download.suggestedFilename()).toBe("Registration_Guide.pdf");

  await dialog.getByRole("button", { name: "copy code" }).click();
  // Copying is asynchronous, so the clipboard is polled until it holds the code shown in the
  // dialog.
  await expect.poll(() => ada.evaluate(() => navigator.clipboard.readText())).toBe(code);

  await dialog.getByRole("button", { name: "Send invitation by email" }).click();
  await ada.getByText("Invitation sent").waitFor();
  await dialog.waitFor({ state: "detached" });
  // The mailbox is fetched only after the success message and the closed dialog; fetched earlier,
  // it could still lack the mail.
  const mailbox = await (await fetch(`${app.address()}/demo/mailbox`)).text();
  expect(mailbox).toContain("Email to francesca@corvane.example");
});

test("by keyboard alone: somebody without an address is invited, and comes in with the code", async () => {
  const ada = await app.visitAs("Ada");
  // The keys go to whatever has the focus. That is why the steps below wait for the focus to
  // arrive before they type.
  const press = async (...keys: string[]) => {
    for (const key of keys) await ada.keyboard.press(key);
  };
  await ada.goto(`${app.address()}/#/userdirectory`);
  await ada.getByRole("button", { name: "Add user" }).focus();
  await press("Enter");
  // Both conditions must hold for one element: it has this label, and it has the focus.
  await ada.getByLabel("Login email / mobile number").and(ada.locator(":focus")).waitFor();
  await press("Tab");
  await ada.keyboard.type("Mo");
  // Enter is pressed while the surname is still empty. The form must refuse, say why and put the
  // focus into that field, so that typing can go on at once.
  await press("Tab", "Enter");
  await ada.getByText("You must enter an invitee surename.").waitFor();
  await ada.getByLabel("Surname").and(ada.locator(":focus")).waitFor();
  await ada.keyboard.type("Berg");
  await press("Enter");
  await ada.locator("button:focus", { hasText: "Yes, Add" }).waitFor();
  await press("Enter");
  const dialog = ada.getByRole("dialog", { name: "Send Code…" });
  const code = (await dialog.locator("output").textContent())!;
  // Without an e-mail address there is nothing to send to, so the button must be absent. The code
  // was read first, which makes sure that the dialog is there when the count is taken.
  expect(await dialog.getByRole("button", { name: /Send invitation/ }).count()).toBe(0);
  await press("Escape");
  await dialog.waitFor({ state: "detached" });
  // Comparing the whole list also checks its length: the new user is its only entry.
  expect(await ada.getByRole("listitem").allInnerTexts()).toEqual([
    expect.stringContaining("Berg, Mo"),
  ]);

  // A separate visit without a sign-in plays the invited person, and takes over only the code.
  const mo = await app.visit("#/switch", { width: 360 });
  await mo.getByRole("button", { name: "Create Account" }).click();
  await mo.getByRole("button", { name: "You have an invitation code?" }).click();
  await mo.getByLabel("Invitation code").fill(code);
  await mo.keyboard.press("Enter");
  await mo.getByLabel("Login email / mobile number").waitFor();
});

test("a code that cannot be loaded is printed for nobody; the others are invited together", async () => {
  const samir = await app.visitAs("Samir");
  // Only this one user's code fails. The route is in place before the directory is opened, so no
  // earlier request can slip past it.
  await samir.route("**/confirmation/code/user/u60", (route) => route.fulfill({ status: 500 }));
  await samir.goto(`${app.address()}/#/userdirectory`);
  await samir.getByRole("button", { name: "Advanced" }).click();
  await samir.getByLabel("Onboarding status").selectOption("Created or invited");
  await samir.getByRole("button", { name: "Search users" }).first().click();
  await samir.getByRole("button", { name: "Invite users" }).click();
  const dialog = samir.getByRole("dialog", { name: "Send Code…" });
  await dialog.getByRole("button", { name: "Created and invited users" }).click();
  const lost = dialog.getByRole("row", { name: /Moretti, Francesca/ });
  await lost.getByText("error").waitFor();
  expect(await lost.getByRole("button", { name: /copy code/ }).isDisabled()).toBe(true);

  await dialog.getByRole("button", { name: "Invite all" }).click();
  await samir.getByRole("alertdialog").getByRole("button", { name: "Yes, Invite" }).click();
  // The one failed code must not hold up the invitation of the others.
  await samir.getByText("Invitations sent").waitFor();
});
