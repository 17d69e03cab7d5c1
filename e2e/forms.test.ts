/*
 * Covers surveys and forms from sending to answering, with the stress on words that must not get
 * lost: offline, in two windows, between two people and under a phone's keyboard. Most of the
 * tests reach their form through the side menu with one helper and then work on drafts that the
 * app saves by itself. The message "Changes saved" is their signal that a draft has arrived, so
 * steps that rely on a saved state wait for it. Failures are produced by routes, by switching the
 * context offline and by a simulated keyboard event.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

test("a survey counts everywhere until it is answered, and its sender sees the result", async () => {
  const [ada, anna] = [await app.visitAs("Ada"), await app.visitAs("Anna")];
  // The start value has to be settled first: one survey is waiting already, so the new one must
  // lead to 2 and not to 1.
  await expect.poll(() => waitingSurveys(anna)).toBe("1");

  await openFromMenu(ada, "Surveys", "How is work?");
  await ada.getByRole("button", { name: "Send new survey" }).click();
  await ada.getByRole("button", { name: "Select survey recipients" }).click();
  const picker = ada.getByRole("dialog").last();
  await picker.getByRole("searchbox").fill("Anna M");
  await picker.getByRole("button", { name: "Müller, Anna", exact: true }).click();
  await picker.getByRole("button", { name: /^Send/ }).click();

  await expect
    .poll(async () => {
      // Whoever comes back to a window is told what is new.
      await anna.evaluate(() => ["blur", "focus"].map((name) => dispatchEvent(new Event(name))));
      // Two places are read together, the start page and the side menu, and must agree in the same
      // round of polling.
      return [await waitingSurveys(anna), await unreadSurveys(anna)];
    })
    .toEqual(["2", "2"]);
  await anna.getByRole("button", { name: /^Notifications/ }).click();
  await anna.getByRole("button", { name: "has sent a survey How is work?" }).click();

  const dialog = anna.getByRole("dialog").last();
  await dialog.getByText("8", { exact: true }).click();
  await dialog.getByRole("button", { name: "Submit answers anonymously" }).click();
  // Answering takes the survey off both counters, and each falls from 2 to 1 without a reload.
  await expect.poll(() => waitingSurveys(anna)).toBe("1");
  await expect.poll(() => unreadSurveys(anna)).toBe("1");

  // Its sender sees what has come of it.
  const sent = ada.getByRole("main").getByRole("button", { name: "How is work?", exact: true });
  // Two buttons on the page bear this name; the second is the survey just sent.
  await sent.nth(1).click();
  const results = ada.getByRole("dialog", { name: "Details" });
  await results.getByRole("button", { name: "1 Filled in" }).waitFor();
  // One person has answered and chose 8, so that row has 1 of 1, or 100.0%. It is enough that the
  // row is in the document, whether it can be seen or not.
  await results.getByRole("row", { name: "8 1 (100.0%)" }).waitFor({ state: "attached" });
  // The download is listened for before the click, so a quick one isn't missed.
  const [table] = await Promise.all([
    ada.waitForEvent("download"),
    results.getByRole("button", { name: "Export data as Excel" }).click(),
  ]);
  // A question mark can't stand in file names everywhere, so "work?" is expected as "work_".
  expect(table.suggestedFilename()).toMatch(/^Export .* - How is work_?\.xlsx$/);
});

test("a form that is filled in without a line loses no word, and is sent once", async () => {
  const page = await app.visitAs("Anna");
  const asked: string[] = [];
  page.on("request", (request) => {
    // Keeps what follows the form address: a PUT to ".../flow/v1/form/action" is noted as
    // "action". For other addresses the second part is undefined, and they are skipped.
    const [, path] = request.url().split("/flow/v1/form/");
    if (path && request.method() === "PUT") asked.push(path);
  });
  await openFromMenu(page, "Forms", "Sick note");
  const begin = page.getByRole("button", { name: "Fill out new form" });
  await begin.click();

  const words = page.getByRole("textbox", { name: "What has to be taken over?" });
  const saved = page.getByText("Changes saved");
  await words.fill("The early shift");
  await saved.waitFor();
  await page.context().setOffline(true);
  await words.fill("The early shift on Monday");
  await page.getByRole("radio", { name: "I am" }).check();
  // Offline, the message must go, or it would claim that the new words were saved. It has to
  // return by itself once the connection is back.
  await saved.waitFor({ state: "detached" });
  await page.context().setOffline(false);
  await saved.waitFor();

  await page.reload();
  // The same button opens the draft that was begun and doesn't start an empty one.
  await begin.click();
  await expect.poll(() => words.inputValue()).toBe("The early shift on Monday");
  const send = page.getByRole("button", { name: "Send form" });
  await send.click();
  const day = page.getByRole("button", { name: "First day (required) Select date" });
  // The date is required and still empty, so sending must fail and put the focus on that field.
  await expect.poll(() => day.evaluate((field) => field === document.activeElement)).toBe(true);
  await day.click();
  await page
    .getByRole("dialog", { name: "Choose a date" })
    .getByRole("button", { name: /^15 / })
    .click();
  // A double click is the trial for sending twice: both clicks hit the button, yet just one
  // "action" may be noted.
  await send.dblclick();
  await page.getByText("In process").first().waitFor();
  expect(asked.filter((path) => path === "action")).toHaveLength(1);
});

test("two windows fill in one form, and the last words arrive although their window has gone", async () => {
  const page = await app.visitAs("Anna");
  await openFromMenu(page, "Forms", "Sick note");
  const other = await page.context().newPage();
  const words = (of: Page) => of.getByRole("textbox", { name: "What has to be taken over?" });
  const mine = (of: Page) => of.getByRole("radio", { name: "My child" });
  const begin = (of: Page) => of.getByRole("button", { name: "Fill out new form" }).click();
  await other.goto(page.url());
  // Neither has the draft yet, and they look for it at the same time.
  for (const window of [page, other]) {
    // The pattern ends at "form" and so leaves requests for a single draft alone. The delay of
    // half a second makes sure that both windows have asked before either gets an answer.
    await window.route("**/flow/v1/form", async (route) => {
      await window.waitForTimeout(500);
      await route.continue();
    });
  }
  // Both have to begin together: one after the other, the second would simply find the draft of
  // the first.
  await Promise.all([begin(page), begin(other)]);
  await Promise.all([words(page).waitFor(), words(other).waitFor()]);
  // Of what is saved at the very same moment, the windows hear some seconds later.
  await words(page).fill("The late shift");
  await page.getByText("Changes saved").waitFor();
  // The windows change different fields. The text of one and the choice of the other must end up
  // in the same draft.
  await mine(other).check();
  await other.getByText("Changes saved").waitFor();

  // From here on, this window can't save its draft: requests to form addresses that begin with f
  // are answered with 500 before they reach the server.
  await other.route("**/flow/v1/form/f*", (route) => route.fulfill({ status: 500, body: "{}" }));
  await words(other).fill("The late shift, and the keys");
  await other.getByRole("main").getByRole("button", { name: "Back" }).click();
  await other.getByText("Error when saving!").waitFor();
  // The window is closed with its words unsaved, so it can't try again later. What the first
  // window shows after its reload must have reached it by another way than those requests.
  await other.close();

  await page.reload();
  await begin(page);
  // The last words have to be there together with the choice made before, so rescuing the one must
  // not cost the other.
  await expect.poll(() => words(page).inputValue()).toBe("The late shift, and the keys");
  await expect.poll(() => mine(page).isChecked()).toBe(true);
});

test("of two people at one answer, nobody loses his words, and nothing goes on that wasn't read", async () => {
  const [grace, fatima] = [await app.visitAs("Grace"), await app.visitAs("Fatima")];
  await openFromMenu(grace, "Forms", "Expense claim");
  await fatima.goto(grace.url());
  const number = (of: Page) =>
    of.getByRole("dialog").getByRole("textbox", { name: "Booking number" });
  // Both open the same claim before anybody writes, so that Grace's dialog starts from the state
  // without Fatima's number.
  for (const page of [grace, fatima]) {
    const waiting = page.getByRole("listitem").filter({ hasText: "Tiago Almeida" });
    await waiting.getByRole("button").first().click();
    await number(page).waitFor();
  }
  await number(fatima).fill("4711");
  // Fatima's app speaks French; this is the message that her draft is saved. Grace must write
  // after it, or there would be no conflict.
  await fatima.getByText("Modifications enregistrées").waitFor();

  await number(grace).fill("0815");
  const confirm = grace.getByRole("button", { name: "Confirm", exact: true });
  // Confirming would pass on a text that Grace hasn't read, so she must be asked first. Cancelling
  // leaves the claim where it is.
  await confirm.click();
  const question = grace.getByRole("alertdialog", { name: "The text was changed meanwhile" });
  await question.getByRole("button", { name: "Cancel" }).click();
  const own = grace.getByRole("alertdialog", { name: "Not everything was saved" });
  // Her own words lost to the saved ones, but they are handed back to her in a text field.
  expect(await own.getByRole("textbox").inputValue()).toContain("0815");
  await own.getByRole("button", { name: "Close" }).click();
  // The form now shows what is saved. Having seen it, she can confirm without another question,
  // and the field goes away.
  expect(await number(grace).inputValue()).toBe("4711");
  await confirm.click();
  await number(grace).waitFor({ state: "detached" });
});

test("on a phone, what is written in a form and the button that sends it stay above the keyboard", async () => {
  const page = await app.visitAs("Anna", { width: 390, phone: "android" });
  // An init script runs before the scripts of the page at the next load, hence the reload below. A
  // change made later would miss the moment at which the app registers for the keyboard.
  await page.addInitScript(() => {
    window.deviceBridge!.autoStart.hasSetting = async () => false;
    // Keeps the callback the app registers and calls it with a height of 336 when the test sends
    // its own event, as no real keyboard opens here.
    window.deviceBridge!.keyboard.onWillShow = (open) =>
      document.addEventListener("test-keyboard", () => open(336));
  });
  await page.reload();
  await openFromMenu(page, "Forms", "Sick note");
  await page.getByRole("button", { name: "Fill out new form" }).click();
  const words = page.getByRole("textbox", { name: "What has to be taken over?" });
  await words.focus();
  await page.evaluate(() => document.dispatchEvent(new Event("test-keyboard")));

  // A bounding box has the top and the height, so the bottom is their sum: a top of 400 and a
  // height of 40 end at 440.
  const edges = async (piece: Locator) => {
    const { y, height } = (await piece.boundingBox())!;
    return { top: y, bottom: y + height };
  };
  const send = page.getByRole("button", { name: "Send form" });
  // The keyboard takes 336 of 800, so the button must end above 464. It is polled because the
  // layout needs a moment to follow the event.
  await expect.poll(async () => (await edges(send)).bottom).toBeLessThan(800 - 336);
  // The field must end above the button, or the button would cover the words that are being
  // written.
  expect((await edges(words)).bottom).toBeLessThan((await edges(send)).top);
});

/**
 * The tests above can use these constants although they stand below them, as the tests run after
 * the whole module has been loaded. The number is answered as text, hence the comparisons with "1"
 * and "2".
 */
const waitingSurveys = (page: Page) =>
  page.locator("summary", { hasText: "unanswered surveys" }).locator("b").innerText();

/** In the side menu, which is there also while it is closed. */
const unreadSurveys = (page: Page) =>
  page.locator(".head", { hasText: "Surveys" }).locator(".vl-count").textContent();

async function openFromMenu(page: Page, section: string, name: string): Promise<void> {
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: section }).click();
  await page.getByRole("link", { name }).click();
  // Callers hand the address on to a second window right away, so it must be that of the opened
  // form and no longer that of the start page.
  await page.waitForURL(/#\/instance\//);
}
