/*
 * Lets people of one demo company write to each other and checks what each of them sees, mostly in
 * group g1. Anna and Kwame have separate browser profiles, so one can lose the connection while
 * the other goes on; two windows of one person share a profile and with it the stored draft.
 * Several tests hold back or abort requests to fix an order of events that would otherwise depend
 * on speed. The helpers at the end find a message by its own text, write one, and pick from its
 * menu.
 */
import type { Page, Route } from "playwright-core";
import { expect, test } from "vitest";
import { go, readStored, useApp } from "./app";

const app = useApp();

test("two people write to each other, react, edit, answer and delete", async () => {
  const [anna, kwame] = await openChat();
  await write(anna, "Is the ferry late?");
  await messageOf(kwame, "Is the ferry late?").waitFor();

  const react = (emoji: string) => choose(kwame, "Is the ferry late?", emoji);
  const reactions = messageOf(anna, "Is the ferry late?").getByRole("listitem");
  await react("👍");
  await reactions.getByText("👍 1").waitFor();
  await react("❤️");
  await reactions.getByText("❤️ 1").waitFor();
  // A person has one reaction to a message: the heart takes the place of the thumb, so one item is
  // left instead of two. count() does not wait, which is why the new reaction is awaited first.
  expect(await reactions.count()).toBe(1);

  await choose(kwame, "Is the ferry late?", "Quote");
  await write(kwame, "By an hour");
  await messageOf(anna, "By an hour").getByText("Is the ferry late?").waitFor();

  await choose(anna, "Is the ferry late?", "Delete");
  await anna.getByRole("button", { name: "Yes, delete" }).click();
  // The quote inside the answer must change too, not just the message itself. Once it has, the
  // count below can be taken at once.
  await messageOf(kwame, "By an hour").getByText("This message was deleted").waitFor();
  expect(await kwame.locator(".messages").getByText("Is the ferry late?").count()).toBe(0);
});

test("what is written without a connection is kept, sent on a press, and exists once", async () => {
  const [anna, kwame] = await openChat();
  // This cuts off Kwame's context alone; Anna's is another and stays connected.
  await kwame.context().setOffline(true);
  await write(kwame, "Written in the tunnel");
  const retry = kwame.getByRole("button", { name: "Message not sent. Touch to retry" });
  await retry.waitFor();
  await kwame.getByRole("status").filter({ hasText: "Message not sent" }).waitFor();
  // What reaches the back end only when he is there again, he sees come: no line tells of that.
  const isSaved = anna.waitForResponse(
    (answer) => answer.url().includes("/service/message/") && answer.request().method() !== "GET",
  );
  await write(anna, "Written meanwhile");
  // The wait was set up before the writing, so a quick answer is not missed. Kwame may come back
  // only after this, or the message could reach him as a new one.
  await isSaved;

  await kwame.context().setOffline(false);
  await messageOf(kwame, "Written meanwhile").waitFor();
  await kwame.locator(".messages").getByText("New Messages").waitFor();
  // Pressed only when Anna's message has arrived, which settles the order checked below: hers
  // first, then the one from the tunnel.
  await retry.click();
  await messageOf(anna, "Written in the tunnel").waitFor();
  await retry.waitFor({ state: "detached" });
  const newest = (page: Page) => page.locator(".message__text").allTextContents();
  const written = ["Written meanwhile", "Written in the tunnel"];
  // The last two texts also show that the message exists once: sent twice, it would fill both
  // places and push "Written meanwhile" out. Anna has already seen both, while Kwame's list may
  // still be settling and is polled.
  expect((await newest(anna)).slice(-2)).toEqual(written);
  await expect.poll(async () => (await newest(kwame)).slice(-2)).toEqual(written);

  // What was open is there at once, also without a back end.
  await anna.route("**/service/message/**", (route) => route.abort());
  await write(anna, "Sent while the page goes");
  await anna.keyboard.type("Half a thought");
  // The promise runs its function at once, so this is set before anybody calls it; TypeScript
  // cannot see that, hence the "!".
  let letEditorCome!: () => void;
  const isFree = new Promise<void>((resolve) => (letEditorCome = resolve));
  // Holds the editor's code back until letEditorCome is called. It must be in place before the
  // reload that asks for that code.
  await anna.route("**/editor-view*.js", (route) => isFree.then(() => route.continue()));
  await anna.reload();
  await messageOf(anna, "Loading at 6:30").waitFor();
  // Its requests were aborted, so the message can only come from what the browser has stored.
  await messageOf(anna, "Sent while the page goes").waitFor();
  // What is picked before the editor is there stands behind what was written.
  await anna.locator(".composer").getByRole("button", { name: "Emoji" }).click();
  await anna
    .getByRole("menuitem", { name: /grinning face/ })
    .first()
    .click();
  letEditorCome();
  await anna.locator(".composer").getByText("Half a thought😀").waitFor();
});

test("whoever looks at an event from the chat is in the chat again afterwards", async () => {
  const [anna] = await openChat();
  await anna.getByRole("link", { name: "Stocktaking" }).click();
  await anna.getByRole("dialog").getByText("Are you going?").waitFor();
  await anna.keyboard.press("Escape");
  await anna.getByRole("dialog").waitFor({ state: "detached" });
  await messageOf(anna, "Loading at 6:30").waitFor();
});

test("a message also goes to somebody who is found by name", async () => {
  const anna = await app.visitAs("Anna");
  await go(anna, "#/group/messages?groupId=g1");
  await choose(anna, "Loading at 6:30", "Forward");
  const dialog = anna.getByRole("dialog");
  await dialog.getByRole("searchbox").fill("Uwe");
  await dialog.getByText("Petersen, Uwe").click();
  await dialog.getByRole("button", { name: /^Send/ }).click();
  await dialog.waitFor({ state: "detached" });
  // Forwarding to Uwe must not lead Anna away from the group she is in.
  expect(anna.url()).toContain("groupId=g1");
});

test("whoever changes to another window goes on with the whole message", async () => {
  const [first] = await openChat();
  // A second page of the same context, so both windows work on one stored draft.
  const second = await first.context().newPage();
  await second.goto(first.url());
  const fieldOf = (page: Page) => page.locator(".composer").getByRole("textbox");
  await fieldOf(second).click();
  // Playwright treats each page as if it had the focus, so changing between them raises neither
  // event. The test sends them itself.
  const tell = (page: Page, name: string) =>
    page.evaluate((event) => dispatchEvent(new Event(event)), name);

  await fieldOf(first).click();
  await first.keyboard.type("T");
  // The first letter has to arrive without any blur or focus. The rest is typed afterwards and
  // handed over with the change of window.
  await fieldOf(second).getByText("T", { exact: true }).waitFor();
  await first.keyboard.type("he ferry leaves");
  await tell(first, "blur");
  await tell(second, "focus");
  await fieldOf(second).getByText("The ferry leaves").waitFor();
  await second.keyboard.type(" at nine");
  await tell(second, "blur");
  await tell(first, "focus");
  await fieldOf(first).getByText("The ferry leaves at nine").waitFor();

  // Also who looks at something else in the one while he writes in the other.
  await go(second, "#/dashboard");
  await second.getByRole("heading", { name: "Start", exact: true }).waitFor();
  await first.keyboard.type(" sharp");
  await tell(first, "blur");
  const isStored = async () =>
    JSON.stringify(await readStored(second, "items", "newMessage")).includes("sharp");
  // The second window shows no composer now, so the storage is asked instead. Going back before
  // the text is there could bring up the older draft.
  await expect.poll(isStored).toBe(true);
  await second.goBack();
  await fieldOf(second).getByText("The ferry leaves at nine sharp").waitFor();
});

test("whoever adds a picture writes on while it is being sent", async () => {
  const page = await app.visitAs("Anna");
  await go(page, "#/group/messages?groupId=g1");
  // The handler is the promise's own resolve function: the promise yields the route of the upload,
  // and the request hangs until continue() is called on it.
  const upload = new Promise<Route>((hold) => void page.route(/\/multipart$/, hold));
  const composer = page.locator(".composer");
  await composer.getByRole("textbox").click();
  await page.keyboard.type("Our");
  await composer.getByRole("button", { name: "Attach document" }).click();
  // Set up before the click, as the chooser may open at once, and awaited only after it, as it
  // would never come otherwise.
  const choosing = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Select files" }).click();
  await (await choosing).setFiles("public/images/logo.png");
  await page.getByRole("dialog").getByRole("button", { name: "Done" }).click();

  // From here the upload is known to be under way, so the next words are typed while it hangs.
  const held = await upload;
  await page.keyboard.type(" new sign");
  await held.continue();
  await composer.getByRole("button", { name: "Send now" }).click();
  await messageOf(page, "Our new sign").getByLabel("Image", { exact: true }).waitFor();
});

test("messages that come late are drawn where they stay", async () => {
  const anna = await app.visitAs("Anna");
  await anna.route("**/service/message/**", async (route) => {
    // Each call for messages is held for a second, so that the page is drawn before they come.
    // fallback() then passes it on as if this route were not there.
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.fallback();
  });
  await go(anna, "#/group/messages?groupId=g9");
  await messageOf(anna, "Did the haulier call?").waitFor();
  const moved = await anna.evaluate(async () => {
    const seen: LayoutShift[] = [];
    // With "buffered", shifts from before the observer existed are reported too; the 300 ms give
    // them time to be delivered.
    const watch = new PerformanceObserver((list) => seen.push(...(list.getEntries() as never[])));
    watch.observe({ type: "layout-shift", buffered: true });
    await new Promise((resolve) => setTimeout(resolve, 300));
    const nodes = seen.flatMap(({ sources }) => sources.map(({ node }) => node));
    // The search starts at the parent, so a shift of the .messages element itself does not count,
    // only one of something inside it. A node that is gone is null and falls out.
    return nodes.filter((node) => node?.parentElement?.closest(".messages")).length;
  });
  expect(moved).toBe(0);
});

interface LayoutShift {
  sources: { node: Node | null }[];
}

/** The same group on a desktop and on a phone. */
async function openChat(): Promise<[Page, Page]> {
  // Promise.all keeps the order, so Anna comes first whoever is ready first.
  const people = await Promise.all([
    app.visitAs("Anna"),
    app.visitAs("Kwame", { width: 390, height: 800 }),
  ]);
  for (const page of people) {
    await go(page, "#/group/messages?groupId=g1");
    await messageOf(page, "Loading at 6:30").waitFor();
  }
  return people;
}

function messageOf(page: Page, text: string) {
  // Only the message's own text counts. The quote in an answer has to stand outside
  // .message__text, or a quoted message would be found twice and Playwright would refuse to act on
  // it.
  return page.locator(".message", { has: page.locator(".message__text", { hasText: text }) });
}

async function write(page: Page, text: string): Promise<void> {
  await page.locator(".composer").getByRole("textbox").click();
  await page.keyboard.type(text);
  await page.getByRole("button", { name: /^Send now/ }).click();
}

/** Something from the menu of a message. */
async function choose(page: Page, text: string, choice: string): Promise<void> {
  const message = messageOf(page, text);
  await message.hover();
  await message.getByRole("button", { name: /options/i }).click();
  await page.getByRole("menu").getByText(choice, { exact: true }).click();
}
