/*
 * Takes one link through its whole life in the built app: refused for a bad address, saved, moved
 * to the top, moved down by a key, deleted. Each step finds the link by its title where the step
 * before has left it, so their order is fixed. A second visitor has a browser profile of its own
 * but the same demo company, so what it sees must have come from the back end.
 */
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("an administrator adds a link, moves it and deletes it; it stands in another window, too", async () => {
  const page = await app.visitAs("Ada");
  await go(page, "#/app-admin/links");
  await page.getByRole("button", { name: "Add URL Link" }).click();
  const editor = page.getByRole("dialog", { name: "Add Link" });
  await editor.getByLabel("Title").fill("Bicycle wash");
  const address = editor.getByLabel("URL");
  // The dialog has to stay open with its error, as the same field is filled again below.
  await address.fill("javascript:alert(1)");
  await editor.getByRole("button", { name: "Save" }).click();
  await editor.getByText("This is not a valid URL").waitFor();
  await address.fill("https://wash.corvane.example");
  await editor.getByRole("button", { name: "Save" }).click();
  // So far, only the administrator sees it.
  await page.getByRole("button", { name: "Save Changes" }).click();

  const names = page.locator(".entries .vl-row__name");
  await page.getByRole("button", { name: "Move Bicycle wash" }).click();
  await page.getByRole("menuitem", { name: "To the top" }).click();
  await expect.poll(() => names.first().textContent()).toBe("Bicycle wash");
  const other = await app.visitAs("Ada");
  await go(other, "#/links");
  await other.getByRole("button", { name: "Bicycle wash", exact: true }).waitFor();

  // Moved by a key, and left within the pause in which more keys may follow.
  await page.getByRole("button", { name: "Move Bicycle wash" }).press("ArrowDown");
  // Nothing waits for a save here: the new order has to outlast the page that made it. From the
  // first place, one step down is index 1.
  await page.reload();
  await expect.poll(() => names.nth(1).textContent()).toBe("Bicycle wash");

  await names.nth(1).click();
  await page.getByRole("button", { name: "Delete Link" }).click();
  await page.getByRole("button", { name: "Yes, Delete" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await expect.poll(() => names.allTextContents()).not.toContain("Bicycle wash");
});
