/*
 * Drives the configuration screen in a browser and checks that typed settings last until they are
 * saved or knowingly given up. The single test runs in a fixed order: leave and cancel, save while
 * the same record changes elsewhere, then fail to save an empty title and leave for good. The
 * title typed first is the one the saved record must show later. The foreign change is a plain
 * request sent from within the same page, past its form.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

/** Another administrator changes the company's record meanwhile. Answers how it is after that. */
function changeElsewhere(page: Page, changes: object): Promise<Record<string, unknown>> {
  return page.evaluate(async (changes) => {
    const headers = {
      "content-type": "application/json",
      "x-auth-token": JSON.parse(localStorage["vl-auth_token"]),
    };
    const config = "service/tenant/v1/config/app";
    const search = `${config}/search?appKey=corvane&tenantKey=corvane`;
    const present = await (await fetch(search, { headers })).json();
    // The changes are laid over the record as it is now, so fields that aren't named keep their
    // values. With {} the record goes back as it came, which makes the call a way to read it.
    const body = JSON.stringify({ ...present, ...changes });
    return (await fetch(config, { method: "PUT", headers, body })).json();
  }, changes);
}

test("an administrator changes settings, is asked before they are lost, and undoes nobody's work", async () => {
  const page = await app.visitAs("Ada");
  await go(page, "#/app-admin/configuration");
  const title = page.getByLabel("App Name within App");
  const question = page.getByRole("alertdialog", {
    name: "Do you really want to leave this site?",
  });
  await title.fill("Corvane & Friends");

  for (const leave of [
    () => page.goBack(),
    () => page.getByRole("button", { name: "Exit Administration" }).dblclick(),
    () => go(page, "#/app-admin/gateway-api"),
  ]) {
    await leave();
    // Whoever has just typed keeps the keys for a moment.
    await page.locator(".vl-popup:not([inert])").waitFor();
    // Quick clicks at one place count as one.
    await question.getByRole("button", { name: "Cancel" }).press("Enter");
    await question.waitFor({ state: "detached" });
    expect(await title.inputValue()).toBe("Corvane & Friends");
  }

  await page.getByText("Enable screen lock by default").click();
  await page.getByLabel("At least after").selectOption("After 1 hour");
  // This has to come after the typing and before the save: the form then still holds the record
  // without the phone number, and a save that sent all its old values would wipe the number out.
  await changeElsewhere(page, { supportPhone: "+49 40 1" });
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByRole("button", { name: "Save" }).waitFor({ state: "detached" });
  expect(await page.getByLabel("Support Phone Number").inputValue()).toBe("+49 40 1");
  const saved = await changeElsewhere(page, {});
  // Both sides must have survived, the typed title and the foreign number. "After 1 hour" is
  // stored in seconds: 60 * 60 = 3600.
  expect(saved).toMatchObject({
    title: "Corvane & Friends",
    supportPhone: "+49 40 1",
    biometricLock: { mandatoryEnabled: false, backupWithCodeEnabled: true, mandatoryAfter: 3600 },
  });

  // An empty title is refused, so the change stays unsaved and leaving has to ask once more.
  await title.fill("");
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByText("This field must be filled.").waitFor();
  await go(page, "#/app-admin/gateway-api");
  await question.getByRole("button", { name: "Yes, leave page" }).click();
  await page.getByRole("heading", { name: "API Access" }).waitFor();
});
