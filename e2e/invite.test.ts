import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

/** Opens the code of somebody who has not registered yet, from the profile. */
async function openCode(page: Page, userId: string, name: string) {
  await page.goto(`${app.address()}/#/user-profile?userId=${userId}`);
  await page.getByRole("dialog", { name }).getByRole("button", { name: "Send Code…" }).click();
  const dialog = page.getByRole("dialog", { name: "Send Code…" });
  await dialog.getByRole("button", { name: "copy code" }).isEnabled();
  return dialog;
}

test("an administrator hands a code over, as a page to print, a copy and an e-mail", async () => {
  const ada = await app.visitAs("Ada");
  await ada.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  const dialog = await openCode(ada, "u60", "Moretti, Francesca");
  const code = await dialog.locator("output").textContent();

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
  await expect.poll(() => ada.evaluate(() => navigator.clipboard.readText())).toBe(code);

  await dialog.getByRole("button", { name: "Send invitation by email" }).click();
  await ada.getByText("Invitation sent").waitFor();
  await dialog.waitFor({ state: "detached" });
  const mailbox = await (await fetch(`${app.address()}/demo/mailbox`)).text();
  expect(mailbox).toContain("Email to francesca@corvane.example");
});
