/*
 * Follows people without an account through the public pages: reading, searching, playing,
 * applying for a job and coming back. The first test also records the calls to the back end, to
 * show that a visitor asks for nothing but public data. The other two cut the connection at chosen
 * moments and check that typed text and the place on the page survive. Locators are made once and
 * used again after the page has changed, as they search anew each time.
 */
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

test("a visitor reads the front page, searches the menu and plays the quiz by keyboard", async () => {
  // A plain file is opened first, so that the listener below is in place before the app sends its
  // first request.
  const page = await app.visit("robots.txt", { width: 1280 });
  const asked: string[] = [];
  page.on("request", (request) => {
    // Keeps the part after "/service/" without the query:
    // "/service/article/v1/article/public?page=1" becomes "article/v1/article/public". Other
    // requests give undefined.
    const call = /\/service\/(\w+\/v1\/[^?]*)/.exec(request.url())?.[1];
    if (call && !call.startsWith("image/")) asked.push(call);
  });
  await page.goto(app.address());
  const stories = page.getByRole("main", { name: "Start" }).getByRole("article");
  await stories.nth(2).waitFor();
  await stories
    .first()
    .getByRole("heading", { name: /^Forty sensors/ })
    .waitFor();
  expect(new URL(page.url()).hash).toContain("tenantKey=corvane");
  // The layout changes between 768 and 769 pixels, from two stories to three. The counts are
  // polled because the page follows the new size a little later.
  await page.setViewportSize({ width: 768, height: 800 });
  await expect.poll(() => stories.count()).toBe(2);
  await page.setViewportSize({ width: 769, height: 800 });
  await expect.poll(() => stories.count()).toBe(3);

  await page.getByRole("button", { name: "Open menu" }).click();
  const menu = page.getByRole("navigation", { name: "Main menu" });
  await menu.getByRole("button", { name: "Channels" }).waitFor();
  await menu.getByRole("searchbox").fill("sta");
  await menu.getByRole("heading", { name: "Posts", exact: true }).waitFor();
  const entries = await menu.locator("button.entry").allTextContents();
  // The list holds just what fits "sta", so Channels from the full menu must be gone.
  expect(entries.map((entry) => entry.trim())).toEqual(["Start"]);
  // These words stand only in the name of a film.
  await menu.getByRole("searchbox").fill("strap a mast");
  await menu.getByRole("link", { name: "Somebody who likes it up there" }).click();
  const post = page.getByRole("dialog");
  await post.getByRole("heading", { name: "Somebody who likes it up there" }).waitFor();
  // An opened post is a step in the history: going back closes it and leaves the front page.
  await page.goBack();
  await post.waitFor({ state: "detached" });
  await stories.first().waitFor();

  // Resizing, searching and going back have not loaded the articles a second time.
  expect(asked.filter((call) => call.endsWith("article/public"))).toHaveLength(1);
  // What neither ends in "public" nor begins with the app's configuration would be left over here
  // and shown by name in the failure.
  expect(asked.filter((call) => !/public$|^tenant\/v1\/config\/app/.test(call))).toEqual([]);

  await page.getByRole("link", { name: "Keeping in touch" }).press("Enter");
  await page.getByRole("button", { name: "Play" }).press("Enter");
  // One answer is given by its text, for the other two the first button is taken. Their result is
  // open, so the heading below accepts any digit.
  for (const answer of ["Alexander Graham Bell", undefined, undefined]) {
    const answers = page.getByRole("main").getByRole("listitem").getByRole("button");
    await (answer ? answers.filter({ hasText: answer }) : answers.first()).press("Enter");
    await page.locator(".right").waitFor();
    // The solution has to disappear before the next key press, which would otherwise meet the old
    // question.
    await page.locator(".right").waitFor({ state: "detached" });
  }
  await page.getByRole("heading", { name: /^\d of 3 correct$/ }).waitFor();
  await page.getByRole("button", { name: "Play again" }).press("Enter");
  await page.getByRole("button", { name: "Play" }).waitFor();

  await page.getByRole("button", { name: "Open menu" }).click();
  await menu.getByRole("searchbox").fill("");
  await menu.getByRole("button", { name: "Quick Links" }).click();
  for (const link of ["Tide times, Hamburg", "Wind gauge RS 40 (PDF)"]) {
    await menu.getByRole("button", { name: link }).click();
    await page.getByRole("main").getByRole("heading", { name: link }).waitFor();
    // Choosing a link leaves the menu, so it is opened again for the next one.
    await page.getByRole("button", { name: "Open menu" }).click();
  }
});

test("a candidate comes by a link to a post, and sends a form with a photo although the line breaks", async () => {
  const page = await app.visit("", { width: 360, height: 640 });
  const job = page.getByRole("link", { name: /^Six places at the workbench/ });
  const link = await job.getAttribute("href");
  // The blank page makes the next visit a full load. From the app itself, an address that differs
  // only after the # would not load the page anew.
  await page.goto("about:blank");
  await page.goto(`${app.address()}/${link}`);
  const post = page.getByRole("dialog");
  await post.getByRole("heading", { name: /^Six places at the workbench/ }).waitFor();
  await post.getByRole("button", { name: "Close" }).click();
  // Behind the closed post the list of jobs appears, although the candidate has never opened it in
  // this visit.
  await page.getByRole("heading", { name: "Jobs" }).waitFor();

  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "Forms" }).click();
  await page.getByRole("button", { name: "Enquiry" }).click();
  const answers = page.getByRole("main").getByRole("textbox");
  await answers.nth(0).fill("Noor");
  await answers.nth(1).fill("noor@mail.example");
  await answers.nth(2).fill("I have built a boat.");
  const choosing = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add image" }).click();
  await page.getByRole("button", { name: "Select Image files" }).click();
  await (await choosing).setFiles("demo/document/files/pallet-7.jpg");
  await page.getByRole("button", { name: "Done" }).click();
  // Three texts and the photo make four answers.
  await page.getByText("4 out of 4").waitFor();

  await page.getByRole("button", { name: "Select form recipients" }).click();
  // The recipients are loaded while there is still a connection, so it is the sending that fails.
  await page.getByRole("button", { name: "Sales" }).waitFor();
  await page.context().setOffline(true);
  await page.getByRole("button", { name: "Sales" }).click();
  await page.getByRole("alertdialog", { name: "Offline!" }).waitFor();
  await page.keyboard.press("Escape");
  await page.context().setOffline(false);
  // The failed attempt must not cost the candidate what was written.
  expect(await answers.nth(2).inputValue()).toBe("I have built a boat.");
  await page.getByRole("button", { name: "Select form recipients" }).click();
  await page.getByRole("button", { name: "Sales" }).click();
  await page.getByRole("heading", { name: "The form is now completed" }).waitFor();
});

test("who comes back to the front page finds it as it was, also without a line", async () => {
  const page = await app.visit("", { width: 390 });
  const forms = page.locator(".forms li");
  await forms.nth(1).scrollIntoViewIfNeeded();
  const place = () => page.evaluate(() => Math.round(scrollY));
  const before = await place();
  // At the very top, a page that forgets its place would pass as well.
  expect(before).toBeGreaterThan(0);
  for (const isOffline of [false, true]) {
    await page.evaluate(() => (location.hash = "#/public/info_and_help"));
    await page.getByRole("heading", { name: "Further Information" }).waitFor();
    // The line is cut after the other page has come, so just the way back has to do without it.
    await page.context().setOffline(isOffline);
    await page.goBack();
    await forms.nth(1).waitFor();
    expect(await place()).toBe(before);
  }
  // Listens before the line returns, since the app loads the forms again as soon as it does. Fresh
  // data must not move the page either.
  const loaded = page.waitForResponse(/template\/public/);
  await page.context().setOffline(false);
  await loaded;
  expect([await forms.count(), await place()]).toEqual([2, before]);
});
