/*
 * Follows posts from several sides: a reader who likes and comments, links to posts that are open,
 * gone or not accessible, public links for visitors and colleagues, and an author who publishes in
 * two languages and withdraws it again. Much of it rests on the address, where articleId says
 * which post is open, so the tests check the dialog and the address together. The last test
 * measures in the browser whether something lies over the controls of a post or a chat file.
 */
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("a person finds a channel in the menu, reads a post, likes it and says something", async () => {
  const page = await app.visitAs("tom");
  await page.getByRole("button", { name: "Open menu" }).click();
  const menu = page.getByRole("navigation", { name: "Main menu" });
  await menu.getByRole("button", { name: "Channels" }).click();
  await menu.getByRole("button", { name: /^Company news/ }).click();
  await page.getByRole("link", { name: /^Forty sensors/ }).click();
  const post = page.getByRole("dialog");
  await post.getByText("The port of Gothenburg has asked for an offer.").waitFor();
  await post.getByText("31 Likes").waitFor();
  await post.getByRole("button", { name: "Like", exact: true }).last().click();
  // The number goes from 31 to 32 in the open post, without a reload.
  await post.getByText("32 Likes").waitFor();
  await post.getByRole("textbox").click();
  await page.keyboard.type("Well done, all of you!");
  await page.keyboard.press("Enter");
  await post.getByRole("article").filter({ hasText: "Well done, all of you!" }).waitFor();

  await page.goBack();
  await post.waitFor({ state: "detached" });
  await page.getByText("9 Comments").waitFor();
});

test("the address says which post is open, and a link to one that is gone, or for others, says so each time", async () => {
  const page = await app.visitAs("anna");
  await page.goto(`${app.address()}/#/my-articles`);
  await page.getByRole("link", { name: /^A map that forgets/ }).click();
  await page.getByRole("dialog").waitFor();
  const address = page.url();
  expect(address).toContain("articleId=");
  await page.getByRole("button", { name: "Close" }).click();
  // The lookahead demands an address of the same page with no articleId anywhere after the
  // question mark.
  await page.waitForURL(/my-articles\?(?!.*articleId)/);
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // Closing has to leave the open post in the history, ahead of the current entry, or there would
  // be nothing to go forward to.
  await page.goForward();
  await page.getByRole("dialog").waitFor();
  await page.reload();
  await page.getByRole("dialog").getByText("A map that forgets").first().waitFor();
  // After a reload the post comes from the address alone, and must not be opened twice.
  expect(await page.getByRole("dialog").count()).toBe(1);

  // The addresses differ only after the hash, so the app runs on between the visits. The second
  // one shows that the message is not held back as already given.
  for (let visit = 0; visit < 2; visit++) {
    await page.goto(`${app.address()}/#/my-articles?channelId=c1&articleId=gone`);
    await page.getByText("Post not available any more").waitFor();
    await page.getByRole("button", { name: "OK, got it" }).click();
    await page.waitForURL(({ hash }) => !hash.includes("articleId"));
    // A second click at the same place counts only after a while.
    await page.waitForTimeout(600);
  }

  // Its channel's page leads home as well: that must not be quicker than the word about it.
  const window = await page.context().newPage();
  await window.goto(`${app.address()}/#/content/secret?articleId=a20`);
  await window.getByText("Post not accessible").waitFor();
  // Waits for both: the person has arrived at the dashboard, and the post is out of the address.
  await window.waitForURL(({ hash }) => /dashboard/.test(hash) && !hash.includes("articleId"));
});

test("a visitor reads a public post by its link, and what else its channel tells everybody", async () => {
  const page = await app.visit("#/publiclink?channelId=c1&articleId=a19");
  const post = page.getByRole("dialog");
  await post.getByRole("heading", { name: /^Twelve of your photos/ }).waitFor();
  await page.getByRole("button", { name: "Close" }).click();
  await post.waitFor({ state: "detached" });
  expect(page.url()).not.toContain("articleId");
  // The channel's list stands behind the closed post, so a visitor can open it again from there,
  // and goBack closes it.
  await page.getByRole("link", { name: /^Twelve of your photos/ }).click();
  await post.waitFor();
  await page.goBack();
  await post.waitFor({ state: "detached" });

  // A post that can't be loaded is not called gone.
  await page.route("**/channel/article/public?*", (route) => route.abort());
  await go(page, "#/publiclink?channelId=c1&articleId=a19");
  // Loads the app anew, so that the post must be requested again and meets the aborted route.
  await page.reload();
  await page.getByText("Offline or system malfunction").waitFor();
});

test("a colleague reads a public post by its link without having its channel", async () => {
  const page = await app.visitAs("anna");
  // Lets the back end answer, but puts the posts into the channel c8. The post a19, asked for in
  // c1 by the test before, thus seems to belong to a channel that this person doesn't have.
  await page.route("**/channel/article/public?*", async (route) => {
    const answer = await route.fetch();
    const posts: object[] = await answer.json();
    await route.fulfill({ json: posts.map((post) => ({ ...post, channelId: "c8" })) });
  });
  await go(page, "#/publiclink?channelId=c8&articleId=a19");
  await page
    .getByRole("dialog")
    .getByRole("heading", { name: /^Twelve of your photos/ })
    .waitFor();
  await page.getByRole("button", { name: "Close" }).click();
  // As she has no such channel, closing must lead to the dashboard.
  await page.waitForURL(/#\/dashboard(?!.*articleId)/);
});

test("what somebody writes in two languages, others read in theirs, until it is withdrawn", async () => {
  const author = await app.visitAs("ada");
  await author.goto(`${app.address()}/#/content/c1`);
  await author.getByRole("main").getByRole("button", { name: "Write Post" }).click();
  // The editor's code may still be on its way.
  await author.getByRole("dialog").waitFor();
  await author.keyboard.type("A look back");
  await author.keyboard.press("Enter");
  await author.keyboard.type("It was a good year.");
  await author.getByRole("button", { name: "Add language" }).click();
  await author.getByRole("menuitem", { name: "German" }).click();
  // Until the empty heading of the new language is visible, typing could still land in the English
  // text.
  await author.locator(".tiptap:visible > h1.is-empty").waitFor();
  // Only the heading is translated. The reader below therefore gets the German heading, and under
  // it the English sentence.
  await author.keyboard.type("Ein Blick zurück");
  await author.getByRole("button", { name: "Publish now" }).click();
  await author.getByRole("button", { name: "Yes, publish" }).click();

  const reader = await app.visitAs("birgit", { width: 390, height: 800, locale: "de-DE" });
  await reader.goto(`${app.address()}/#/content/c1`);
  await reader.getByRole("link", { name: "Ein Blick zurück" }).click();
  await reader.getByRole("dialog").getByText("It was a good year.").waitFor();

  await author.getByRole("link", { name: "A look back" }).click();
  await author.getByRole("button", { name: "Options", exact: true }).click();
  await author.getByRole("menuitem", { name: "Unpublish" }).click();
  await author.getByRole("button", { name: "Yes, unpublish" }).click();
  await author.getByText("draft (visible only for authors)").first().waitFor();

  // The post is still stored there.
  await reader.reload();
  // The reader's address still names the post, so the reload asks for it again and gets the notice
  // in the language of the browser.
  await reader.getByRole("alertdialog", { name: "Beitrag nicht mehr verfügbar" }).waitFor();
  await reader.getByRole("dialog").waitFor({ state: "detached" });
});

test("nothing lies over what can be pressed on a post, or on a file in a chat", async () => {
  const page = await app.visitAs("anna");
  // Each place has its address, the selector of an entry, and a control whose presence shows that
  // the entries have been drawn.
  const places = [
    ["#/content/c1", ".card", "Yuki Tanaka"],
    ["#/group/messages?groupId=g1", ".attachment", "More options"],
  ] as const;
  for (const [address, entry, control] of places) {
    await go(page, address);
    await page.locator(entry).getByRole("button", { name: control }).first().waitFor();
    // Measured within one call in the browser, so no other step of the test comes between
    // scrolling and looking.
    const { names, covered } = await page.locator(`${entry}:visible`).evaluateAll((entries) => {
      const controls = entries
        .flatMap((entry) => [...entry.querySelectorAll("a, button, video")])
        .filter((one) => !one.matches(".vl-whole"))
        .map((one) => {
          // elementFromPoint knows only what is inside the window and gives null elsewhere, which
          // would count as covered. So each control is scrolled to the middle right before it is
          // measured.
          one.scrollIntoView({ block: "center" });
          const { x, y, width, height } = one.getBoundingClientRect();
          // Looks at the centre: a button at x 100, y 40, 20 wide and 10 high is tested at 110,
          // 45.
          const hit = document.elementFromPoint(x + width / 2, y + height / 2);
          const name = one.getAttribute("aria-label") ?? one.textContent.trim();
          // What is hit may be the control itself or something inside it, such as an icon;
          // anything else lies over it.
          return { name, isCovered: !one.contains(hit) };
        });
      return {
        names: controls.map(({ name }) => name),
        covered: controls.filter(({ isCovered }) => isCovered),
      };
    });
    // An empty list would have nothing covered either, so the expected control must be among those
    // measured.
    expect(names).toContain(control);
    expect(covered).toEqual([]);
  }
});
