/*
 * Checks the number of unread messages at one group's row in the list of chats. It must stay while
 * only the group's members are looked at, go up in two windows of a person, and vanish in one when
 * the other shows the messages. Both tests use one demo company, and the first leaves group g1
 * unread, on which the starting number of the second depends.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("whoever comes from one group to the members of another has not read what is written there", async () => {
  const anna = await app.visitAs("Anna");
  await go(anna, "#/group/messages?groupId=g2");
  await anna.locator(".message").last().waitFor();
  await go(anna, "#/group/members?groupId=g1");
  await anna.getByText("Group admins", { exact: true }).waitFor();
  await go(anna, "#/chats");
  await expect.poll(() => unreadInShipping(anna)).not.toBe("");
});

test("a message counts in all windows of a person, until it is read in one", async () => {
  const [kwame, anna] = [await app.visitAs("Kwame"), await app.visitAs("Anna")];
  // A page of the same context shares Anna's storage and so her sign-in; another visitAs would get
  // a separate profile.
  const other = await anna.context().newPage();
  await other.goto(`${app.address()}/#/chats`);
  await go(anna, "#/chats");
  const counts = () => Promise.all([anna, other].map(unreadInShipping));
  // Both windows must have their number before Kwame writes: his one message then makes 4 into 5.
  await expect.poll(counts).toEqual(["4", "4"]);

  await go(kwame, "#/group/messages?groupId=g1");
  await write(kwame, "Gate 4 is open again");
  await expect
    .poll(async () => {
      // Whoever comes back to a window is told what is new.
      await anna.evaluate(() => ["blur", "focus"].map((name) => dispatchEvent(new Event(name))));
      return counts();
    })
    .toEqual(["5", "5"]);

  await go(anna, "#/group/messages?groupId=g1");
  await expect.poll(() => unreadInShipping(other)).toBe("");
  await other.close();
});

async function write(page: Page, text: string): Promise<void> {
  await page.locator(".composer").getByRole("textbox").click();
  await page.keyboard.type(text);
  await page.keyboard.press("Enter");
  await page.locator(".message", { hasText: text }).waitFor();
}

/** Without a number there may be signs of what else waits there. */
async function unreadInShipping(page: Page): Promise<string> {
  const row = page.locator(".vl-row", { hasText: "Shipping Hamburg" });
  // This does not wait: without a number, or before the row is drawn, the list is empty and joins
  // to "". Callers therefore poll.
  return (await row.locator(".vl-count").allInnerTexts()).join("");
}
