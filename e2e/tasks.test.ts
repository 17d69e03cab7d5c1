/*
 * Checks how tasks pass between two members, how they are written by keyboard, and what stays when
 * saving fails. Tasks are found by their text, and scrollTo first brings one at the end of a long
 * list into the page. Some helpers are constants below the first tests, which works because test
 * bodies run after the whole module has been read. Where one member depends on the other, the test
 * waits for the answer of the back end, not just for the screen.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("a message becomes a task, somebody else does it, and its link leads back to the message", async () => {
  const [anna, kwame] = await Promise.all([app.visitAs("Anna"), app.visitAs("Kwame")]);
  await go(anna, "#/group/messages?groupId=g1");
  const words = "Loading at 6:30";
  await anna.locator(".message", { hasText: words }).first().click({ button: "right" });
  await anna.getByText("Create task", { exact: true }).last().click();
  const dialog = anna.getByRole("dialog", { name: "Add task" });
  await dialog.getByRole("button", { name: "Assign members" }).click();
  await dialog.getByRole("button", { name: "Add", exact: true }).click();
  await anna.getByText("jump to tasks").click();

  await go(kwame, "#/tasks/all");
  await scrollTo(kwame, words);
  // Ticking off a task sends a PUT. Waiting for its answer makes sure that the back end knows
  // before the other member looks under Completed.
  const isDone = kwame.waitForResponse(
    (answer) => answer.request().method() === "PUT" && answer.url().includes("/task/v1/task/"),
  );
  await kwame.getByRole("checkbox", { name: words }).check();
  await isDone;

  await anna.getByRole("button", { name: "Completed" }).click();
  await taskOf(anna, words).getByText("Shipping Hamburg").click();
  const around = anna.getByRole("dialog", { name: "Shipping Hamburg" });
  await around.locator(".is-wanted", { hasText: words }).waitFor();
  await around.getByRole("button", { name: "Jump to group" }).click();
  await anna.waitForURL(/groupId=g1/);
});

test("tasks are written one after the other by keyboard, and nothing that was written is lost", async () => {
  const page = await app.visitAs("Anna");
  await go(page, "#/tasks/l2");
  const text = page.locator(".task-editor").getByRole("textbox").last();
  await page.locator(".day__make button").press("Enter");
  await text.waitFor();
  await page.keyboard.type("Buy milk");
  await page.keyboard.press("Enter");
  await taskOf(page, "Buy milk").waitFor();

  // Matches the address without an id, to which new tasks are sent. The editor must keep its text
  // for a second try once the route is gone.
  await page.route("**/task/v1/task", (route) => route.fulfill({ status: 500, body: "{}" }));
  await page.keyboard.type("Call the harbour");
  await page.keyboard.press("Enter");
  await page.getByRole("alertdialog").getByText("Error saving the task").waitFor();
  await page.getByRole("alertdialog").getByRole("button", { name: "Close" }).click();
  await page.unroute("**/task/v1/task");
  const kept = page.locator(".task-editor", { hasText: "Call the harbour" });
  await kept.getByRole("button", { name: "Create task" }).click();
  await taskOf(page, "Call the harbour").waitFor();
  // Only the end of the list is compared, as other tasks may stand before. The one that failed at
  // first still comes last.
  expect((await titles(page).allTextContents()).slice(-2)).toEqual([
    "Buy milk",
    "Call the harbour",
  ]);

  await taskOf(page, "Buy milk").hover();
  await taskOf(page, "Buy milk").getByRole("button", { name: "Edit" }).click();
  const edited = page.locator(".task-editor", { hasText: "Buy milk" });
  await edited.locator("[role=textbox]:focus").waitFor();
  await page.keyboard.type(" and eggs");
  // Leaves the list with the change unsaved. The editor goes away, but the draft is there again on
  // return and even after a reload.
  await page.getByRole("button", { name: "Today", exact: true }).click();
  await edited.waitFor({ state: "detached" });
  await page.getByRole("button", { name: "All", exact: true }).click();
  await edited.getByText("Buy milk and eggs").waitFor();
  await page.reload();
  await edited.getByText("Buy milk and eggs").click();
  await page.keyboard.press("Control+Enter");
  await taskOf(page, "Buy milk and eggs").locator(".task__title:focus").waitFor();
});

const titles = (page: Page) => page.locator(".task__title");
/**
 * Matches part of the text, so "Buy milk" also finds "Buy milk and eggs".
 */
const taskOf = (page: Page, words: string) => page.locator(".task", { hasText: words });

/** New tasks stand at the end of a list, which is drawn as it is scrolled. */
async function scrollTo(page: Page, words: string): Promise<void> {
  await page.locator(".task").first().waitFor();
  // Each round scrolls to the end again, since the page grows as more is drawn; it stops when
  // exactly one task has the words.
  await expect
    .poll(async () => {
      await page.evaluate(() => window.scrollTo(0, document.body.scrollHeight));
      return taskOf(page, words).count();
    })
    .toBe(1);
}

test("whoever ticks off tasks by keyboard goes on with the next one, not at the top of the page", async () => {
  const page = await app.visitAs("Anna");
  await go(page, "#/tasks/all");
  // Both titles are read before the tick, because the first task then leaves the list and the
  // positions shift.
  const [done, next] = await Promise.all(
    [0, 1].map((index) => titles(page).nth(index).textContent()),
  );
  await page.getByRole("checkbox", { name: done! }).press("Space");
  await taskOf(page, done!).waitFor({ state: "detached" });
  const focused = page.locator("[role=checkbox]:focus, [type=checkbox]:focus");
  await expect.poll(() => focused.getAttribute("aria-label")).toContain(next);
});
