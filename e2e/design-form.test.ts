/*
 * Designs a survey through the form editor, publishes it in two languages and then lets two pages
 * edit it at once. The test is one long path: the titles and questions typed while creating the
 * survey are the names by which it is found again later. Both pages open the survey before either
 * saves, so the second save starts from an outdated state and must still keep what the first one
 * wrote.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

async function openSurveys(): Promise<Page> {
  const page = await app.visitAs("Ada");
  await go(page, "#/app-admin/form-templates/survey");
  await page.getByRole("heading", { name: "Surveys", level: 1 }).waitFor();
  return page;
}

/**
 * The exact name matters: "Save" would otherwise also match "Save Changes", and an action on two
 * matches fails.
 */
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

/** Both warnings say that hardly anybody will see it. */
async function confirmAll(page: Page): Promise<void> {
  await button(page, "OK, got it!").click();
  // The second question takes no click that was meant for the first.
  await page.waitForTimeout(600);
  await button(page, "Save Changes").click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
}

test("a survey is designed in two languages and published, and two who work on it keep their words", async () => {
  const page = await openSurveys();
  await button(page, "Add survey").click();
  await page.getByLabel("Question", { exact: true }).fill("Will you come?");
  await page.getByLabel("Option 1", { exact: true }).fill("Yes");
  await page.keyboard.press("Enter");
  await page.getByLabel("Option 2", { exact: true }).fill("No");
  // Held, and put back where it was: what is added next stands below it.
  const handle = page.getByRole("button", { name: "Move No" });
  await handle.hover();
  const { y } = (await handle.boundingBox())!;
  await page.mouse.down();
  // Every step counts from the same y, so the pointer goes to y + 10, y + 20 and back to y + 10,
  // not 40 down. The option is thus really dragged but dropped in its old place.
  for (const by of [10, 20, 10]) await page.mouse.move(640, y + by);
  await page.mouse.up();
  await button(page, "Add option").click();
  await page.getByLabel("Option 3", { exact: true }).fill("Perhaps");
  await page.getByLabel(/^Survey title/).fill("Summer party");

  await button(page, "Add field").click();
  await page.getByLabel("Question", { exact: true }).fill("How hungry will you be?");
  await page.getByLabel("Type", { exact: true }).selectOption("SCALE");
  await button(page, "Done").click();

  await button(page, "Add language").click();
  await page.getByRole("menuitem", { name: "German" }).click();
  // The title has no German words yet, so publishing must be refused. The title field filled next
  // is the German one, and "Summer party" stays the English title.
  await button(page, "Publish now").click();
  await page.getByText("This field must be filled.").waitFor();
  await page.getByLabel(/^Survey title/).fill("Sommerfest");
  await button(page, "Publish now").click();
  await confirmAll(page);

  const other = await openSurveys();
  for (const window of [page, other]) await button(window, "Summer party").click();
  await page.getByLabel(/^Survey title/).fill("Summer party 2027");
  await other.getByRole("button", { name: "Edit field: Will you come?" }).click();
  await other.getByLabel("Question", { exact: true }).fill("Will you be there?");
  // The saves run one after the other. The first changes the title, the second a question, and the
  // second page still has the old title when it saves.
  for (const window of [page, other]) {
    await button(window, "Save").click();
    await confirmAll(window);
  }
  // The new title comes from one page and the new question from the other; finding both here shows
  // that neither save undid the other.
  await button(other, "Summer party 2027").click();
  await other.getByRole("button", { name: "Edit field: Will you be there?" }).waitFor();
  await button(other, "Close").click();
  await other.getByRole("dialog").waitFor({ state: "detached" });
  // Nothing was changed since opening, so closing must not ask. A count doesn't wait, which is why
  // the dialog has to be gone first.
  expect(await other.getByText("Dismiss changes?").count()).toBe(0);
});
