/*
 * Checks how the language is chosen, kept and applied, and that a tap on a tooltip does not reach
 * the switches. Members get to the settings by a row of buttons, each of which opens the way to
 * the next; visitors get their language from the locale of the browser. Routes make the back end
 * fail, and one has to be taken off again before the step that should work.
 */
import { expect, test } from "vitest";
import ukrainian from "../public/i18n/json/ui-uk.json";
import { go, useApp } from "./app";

const app = useApp();

test("a person changes the language of the whole app, and finds it so after a reload", async () => {
  const page = await app.visitAs("Anna");
  for (const name of ["My Space", "My Settings", "Language"]) {
    await page.getByRole("button", { name }).click();
  }
  const language = page.locator("#choose-language-system-language-selection");

  await page.route(/\/language$/, (route) => route.fulfill({ status: 500 }));
  await language.selectOption("German");
  const failure = page.getByRole("alertdialog", { name: "error setting language" });
  await failure.getByRole("button", { name: "Close" }).click();
  await page.getByRole("dialog", { name: "Language settings" }).waitFor();
  // After the refusal the choice falls back to the language still in force, not the one that was
  // picked.
  expect(await language.inputValue()).toBe("en");

  await page.unroute(/\/language$/);
  await language.selectOption("German");
  await page.getByText("Sprache geändert").waitFor();
  await page.getByRole("dialog", { name: "Spracheinstellungen" }).waitFor();
  // Escape closes the topmost dialog only, so the one beneath is waited for before the next press.
  await page.keyboard.press("Escape");
  await page.getByRole("dialog", { name: "Kontoeinstellungen" }).waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Mein Bereich" }).waitFor();

  // Nothing of the other language shows first, even without an answer of the back end.
  await page.route(/\/service\//, (route) => route.abort());
  // With the calls to the back end aborted, German can come only from what the browser kept.
  await page.reload();
  await page.getByRole("button", { name: "Mein Bereich" }).waitFor();
  expect(await page.locator("html").getAttribute("lang")).toBe("de");
});

test("a tap on a help text leaves the switch beneath it as it is", async () => {
  const page = await app.visitAs("Kwame");
  for (const name of ["My Space", "My Settings", "Notifications"]) {
    await page.getByRole("button", { name, exact: true }).click();
  }
  const dialog = page.getByRole("dialog").last();
  // Reads the states of all switches in the dialog at once, so a change to any of them would show
  // in the comparison.
  const states = () =>
    dialog.getByRole("switch").evaluateAll((all) => all.map((one) => one.ariaChecked));
  await dialog.getByRole("button", { name: /^Applies to all forms/ }).click();
  const before = await states();
  await page.getByRole("tooltip").click();
  await page.getByRole("tooltip").waitFor({ state: "detached" });
  expect(await states()).toEqual(before);
});

// Locale, expected language, label of the sign-in. The region is dropped, so pt-BR becomes pt, and
// sv-SE ends at en, the fallback.
test.each([
  ["pt-BR", "pt", "Entrar"],
  ["uk-UA", "uk", "Увійти"],
  ["sv-SE", "en", "Log in"],
])("a device set to %s starts in %s", async (locale, language, door) => {
  const page = await app.visit("", { locale });
  await page.getByRole("button", { name: door }).first().waitFor();
  expect(await page.locator("html").getAttribute("lang")).toBe(language);
});

test("what is being written stays when the language changes around it", async () => {
  const page = await app.visitAs("Kwame");
  await go(page, "#/group/messages?groupId=g1");
  await page.locator(".composer").getByRole("textbox").click();
  await page.keyboard.type("Half a thought");
  for (const name of ["My Space", "My Settings", "Language"]) {
    await page.getByRole("button", { name, exact: true }).click();
  }
  await page.locator("#choose-language-system-language-selection").selectOption("Ukrainian");
  // The expected label is read from the file of texts, so rewording it there does not break the
  // test.
  await page.getByRole("button", { name: ukrainian["my-space.navbar.label.title"] }).waitFor();
  // One Escape for the language dialog and one for the settings beneath it.
  for (let dialogs = 2; dialogs > 0; dialogs--) await page.keyboard.press("Escape");
  await page.locator(".composer").getByText("Half a thought").waitFor();
});
