/*
 * Three tests in which a save reaches the back end while its answer is cut off, and the person
 * then saves again. Each one signs people in, breaks the first matching POST through loseAnswer,
 * dismisses the notice with closeNotice, repeats the save from what the page has kept, and counts
 * what exists afterwards. loseAnswer has to be called before the press that sends the request,
 * since a route catches only requests made after it was set.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

/** The back end does what the next such request asks, and its answer never arrives. */
async function loseAnswer(page: Page, address: string): Promise<void> {
  // Belongs to this one call, so each call loses exactly one answer, and the repeated save gets
  // through.
  let isLost = false;
  await page.route(address, async (route) => {
    // fallback hands the request to a route registered earlier for the same address, if there is
    // one, and otherwise to the network.
    if (isLost || route.request().method() !== "POST") return route.fallback();
    // Set before the first await, so that a second POST that comes in meanwhile is not lost too.
    isLost = true;
    // The request is really carried out here; aborting alone would test a save that never arrived.
    await route.fetch();
    await route.abort("connectionreset");
  });
}

/** It does not claim that nothing was saved. */
async function closeNotice(page: Page): Promise<void> {
  const notice = page.getByRole("alertdialog");
  await notice.getByText("Offline or system malfunction").waitFor();
  await notice.getByRole("button", { name: "Close" }).click();
  await notice.waitFor({ state: "detached" });
}

test("a comment whose answer was lost is there once, also when it is sent again by the next page", async () => {
  const [anna, tom] = await Promise.all([app.visitAs("Anna"), app.visitAs("Tom")]);
  const post = "#/my-articles?channelId=c1&articleId=a19";
  const said = (page: Page) => page.getByRole("article").filter({ hasText: "See you there!" });
  await go(anna, post);
  // Nor can anybody ask what has arrived.
  await anna.route("**/comment", (route) => route.abort());
  // Playwright asks the route set last first. The first POST is therefore carried out here, and
  // whatever falls back, such as a GET, ends in the abort above.
  await loseAnswer(anna, "**/comment");
  await anna.getByRole("dialog").getByRole("textbox").click();
  await anna.keyboard.type("See you there!");
  await anna.keyboard.press("Enter");
  await closeNotice(anna);

  // Without a handler this takes away both routes for the address, so the next page has its line
  // back.
  await anna.unroute("**/comment");
  await anna.reload();
  await said(anna).waitFor();
  const draft = anna.getByRole("dialog").getByRole("textbox");
  // The draft has outlived the reload. The click puts the focus into it, so that Enter sends it
  // again.
  await draft.getByText("See you there!").click();
  await anna.keyboard.press("Enter");
  await draft.getByText("See you there!").waitFor({ state: "detached" });
  await go(tom, post);
  // With first(), a duplicate doesn't fail here as an ambiguous locator, but shows up as a 2 in
  // the counts below.
  await said(tom).first().waitFor();
  expect([await said(anna).count(), await said(tom).count()]).toEqual([1, 1]);
});

test("a task whose answer was lost is there once, for everybody in its list, also after a correction", async () => {
  const [anna, beatriz] = await Promise.all([app.visitAs("Anna"), app.visitAs("Beatriz")]);
  // Matches a part of the text, so it finds "Paint the boat" as well as "Paint the boats": a
  // leftover beside the corrected task would make the count 2.
  const written = (page: Page) => page.locator(".task", { hasText: "Paint the boat" });
  await go(anna, "#/tasks/l2");
  await loseAnswer(anna, "**/task/v1/task");
  await anna.locator(".day__make button").press("Enter");
  await anna.locator(".task-editor").getByRole("textbox").last().waitFor();
  await anna.keyboard.type("Paint the boat");
  await anna.keyboard.press("Enter");
  await closeNotice(anna);
  // Still fits after the correction, because the new title contains the old one.
  const kept = anna.locator(".task-editor", { hasText: "Paint the boat" });
  await kept.getByRole("textbox").first().fill("Paint the boats");
  await kept.getByRole("button", { name: "Create task" }).click();
  await written(anna).first().waitFor();

  await go(beatriz, "#/tasks/l2");
  await written(beatriz).first().waitFor();
  expect([await written(anna).count(), await written(beatriz).count()]).toEqual([1, 1]);
  await written(beatriz).getByText("Paint the boats").waitFor();
});

test("whoever corrects a word after a lost answer has one post, one date and one event", async () => {
  const [ada, tom] = await Promise.all([app.visitAs("Ada"), app.visitAs("Tom")]);
  /** Saves twice, with other words the second time. */
  const save = async (page: Page, address: string, name: string) => {
    const editor = page.getByRole("dialog");
    await loseAnswer(page, address);
    await editor.getByRole("button", { name, exact: true }).click();
    await closeNotice(page);
    await editor.getByRole("textbox").first().fill("New masts");
    // The route is still in place but has already lost its one answer, so this save is answered.
    await editor.getByRole("button", { name, exact: true }).click();
    await editor.waitFor({ state: "detached" });
    await page.reload();
    // Both wordings contain "masts". If the first save had left its own entry, the list would have
    // two texts, and "Knew masts" doesn't contain "New masts" with its capital letter.
    const shown = page.locator("a, button").filter({ hasText: "masts" });
    // At first, the page may show what it has known before.
    await expect
      .poll(() => shown.allTextContents())
      .toEqual([expect.stringContaining("New masts")]);
  };

  await go(ada, "#/content/c1");
  await ada.getByRole("main").getByRole("button", { name: "Write Post" }).click();
  await ada.getByRole("dialog").waitFor();
  await ada.keyboard.type("Knew masts");
  await save(ada, "**/channel/c1/article", "Save as draft");

  await go(ada, "#/calendar");
  await ada.getByRole("button", { name: "Add event" }).first().click();
  await ada.getByRole("dialog").getByRole("textbox").first().fill("Knew masts");
  await save(ada, "**/calendar/*/entry", "Save");

  await go(tom, "#/group/events?groupId=g1");
  // Looked up anew at each use: the first click needs exactly one such element, the second takes
  // the one that has come after it.
  const create = tom.getByText("Create Event", { exact: true });
  await create.click();
  await create.nth(1).click();
  await tom.getByLabel("Event Title").fill("Knew masts");
  await save(tom, "**/event/v1/group/g1/final", "Save Draft");
});
