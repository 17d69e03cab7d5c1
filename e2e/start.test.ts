/*
 * Checks the start of the app: what it asks for, how soon it can be used, and what happens when
 * its files come late, not at all or in a newer version. Several tests first open robots.txt, a
 * page of the same origin without the app, so that listeners and routes are in place before the
 * first request of the app. Others hold scripts back with a promise and release them by calling
 * arrive, which makes the time before the app long enough to look at.
 */
import type { Request } from "playwright-core";
import { describe, expect, test } from "vitest";
import { readStored, signIn, useApp } from "./app";

const app = useApp();

describe("in a browser", () => {
  test.each([360, 1440])("at %i pixels the app starts without a complaint", async (width) => {
    const page = await app.visit("robots.txt", { width });
    const complaints: string[] = [];
    const sent: Record<string, string>[] = [];
    // Counts each console message, not just errors, so a harmless log line fails the test too.
    page.on("console", (message) => complaints.push(message.text()));
    page.on("requestfailed", (request) => complaints.push(request.url()));
    page.on("request", (request) => {
      if (request.url().includes("/service/")) sent.push(request.headers());
    });
    await page.goto(app.address());
    await page.getByRole("button", { name: "Log in" }).first().waitFor();
    await page.waitForURL(/tenantKey=corvane/);

    expect(await page.title()).toMatch(/^Corvane/);
    const classes = (await page.locator("body").getAttribute("class"))?.split(" ");
    expect(classes).toEqual(
      expect.arrayContaining(["vl-platform-browser", "desktop", "not-signed-in"]),
    );
    // The first call to the back end has to carry these already; other headers may stand beside
    // them.
    expect(sent[0]).toMatchObject({
      "x-app-key": "corvane",
      "x-tenant-key": "corvane",
      "x-os": "WEB",
      "x-release": expect.stringMatching(/^\d+\.\d+\.\d+$/),
    });
    expect(complaints).toEqual([]);
  });

  test("the web app can be installed, and its files are where they are looked for", async () => {
    const page = await app.visit();
    const devTools = await page.context().newCDPSession(page);
    const obstacles = async () => {
      const { installabilityErrors } = await devTools.send("Page.getInstallabilityErrors");
      return installabilityErrors.map(({ errorId }) => errorId);
    };
    // The app says what can be installed when it has started. Visitors of a test browse privately, where nothing is.
    await expect.poll(obstacles).toEqual(["in-incognito"]);

    const links = await page
      .locator("link[rel*=icon]")
      .evaluateAll((all) => all.map((link) => (link as HTMLLinkElement).href));
    const files = [
      ".well-known/apple-app-site-association",
      ".well-known/assetlinks.json",
      "robots.txt",
    ];
    for (const address of [...links, ...files.map((file) => `${app.address()}/${file}`)]) {
      // Compares address and status together, so that a failure names the file.
      expect([address, (await page.request.get(address)).status()]).toEqual([address, 200]);
    }
  });

  test("after a first sign-in, nothing pushes down the post that somebody begins to read", async () => {
    const page = await app.visit("", { width: 390 });
    // Delays the tasks by 1.5 seconds, so that the place of the post can be measured before they
    // arrive and again after.
    await page.route("**/service/task/**", async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 1500));
      await route.continue();
    });
    await page.getByRole("button", { name: "Sign in" }).click();
    await page.getByRole("dialog").getByRole("button", { name: "Log in" }).click();
    await signIn(page, "anna@corvane.example");
    // Visitors have read the same post on their own start page.
    const post = page
      .locator("#home-main")
      .getByRole("heading", { name: "Forty sensors now read the wind" });
    const top = async () => (await post.boundingBox())!.y;
    await post.waitFor();
    const before = await top();
    await page.getByText("overdue and today's tasks").waitFor();
    expect(await top()).toBe(before);
  });

  test("who presses before the app is there finds the ways in when it comes", async () => {
    const page = await app.visit("robots.txt");
    let arrive = () => {};
    // The function given to a Promise runs at once, so arrive is set before anybody can call it.
    // The held scripts wait for this one promise, and those asked for after its release pass
    // without delay.
    const held = new Promise<void>((resolve) => (arrive = resolve));
    await page.route("**/*.js", (route) => held.then(() => route.continue()));
    // Returns as soon as the answer begins. Waiting for the load event would run into the timeout,
    // as that event waits for the scripts held back.
    await page.goto(app.address(), { waitUntil: "commit" });
    const button = page.getByRole("button", { name: "Sign In" });
    await button.click();
    await page.locator("[aria-busy=true]").waitFor();
    arrive();

    await page.getByRole("dialog", { name: "Login" }).waitFor();
    await page.keyboard.press("Escape");
    await page.getByRole("dialog").waitFor({ state: "detached" });
    // The locator is looked up anew, so it finds the button even if the app has drawn another in
    // its place.
    await expect.poll(() => button.evaluate((it) => it === document.activeElement)).toBe(true);
  });

  test("what the page asks for before the app is there, the app takes over and does not ask again", async () => {
    const asked: string[] = [];
    const note = (request: Request) => asked.push(request.url());
    const timesAsked = (part: string) => asked.filter((url) => url.includes(part)).length;
    const page = await app.visit("robots.txt");
    page.on("request", note);
    await page.goto(app.address());
    await page.locator(".public-start").waitFor();
    // Until an image is asked for this is undefined; includes then looks for the word "undefined",
    // finds none, and the poll goes on.
    const leadPicture = () => asked.find((url) => url.includes("/image/"))!;
    // For the app the browser has it already: another address would be another picture.
    await expect.poll(() => timesAsked(leadPicture())).toBe(2);
    expect(timesAsked("/article/public")).toBe(1);

    const member = await app.visitAs("Anna");
    // The records must be stored before the reload, because the page is to read them while the
    // scripts are held.
    await expect.poll(() => readStored(member, "cache", "newestArticles")).toBeDefined();
    member.on("request", note);
    // Drops what was noted for the visitor, so the counts below begin with the reload.
    asked.length = 0;
    let arrive = () => {};
    const held = new Promise<void>((resolve) => (arrive = resolve));
    await member.route("**/assets/*.js", (route) => held.then(() => route.continue()));
    await member.reload({ waitUntil: "commit" });
    // The app would read the rest itself, and only be slower.
    const read = await member.evaluate(async () => {
      // A missing list becomes an empty one and so counts as false. The four values are the
      // records from items and from cache, then two texts.
      const { items = [], cache = [] } = (await window.firstRecords!.reading)!;
      const texts = await Promise.all(window.firstTexts!.values());
      return [items.length > 0, cache.length > 0, ...texts.map(Boolean)];
    });
    expect(read).toEqual([true, true, true, true]);
    arrive();
    await member.getByRole("heading", { name: "Start", exact: true }).waitFor();
    expect([timesAsked("ui-en.json"), timesAsked("ui-en_tenant.json")]).toEqual([1, 1]);
    expect(await member.evaluate(() => window.firstTexts!.size)).toBe(0);
  });

  test("screens that were never opened open without a connection", async () => {
    const page = await app.visit("robots.txt");
    // Browsers remember 250 files, unless they are told to remember more.
    await page.addInitScript(() => performance.setResourceTimingBufferSize(2000));
    const missing: string[] = [];
    page.on("response", (file) => file.status() === 404 && missing.push(file.url()));
    await page.goto(app.address());
    // One after the other is loaded, and this one after that of the sign-in.
    const loaded = () =>
      performance.getEntriesByType("resource").some(({ name }) => name.includes("multiselect"));
    // What is loaded last stands for the rest; networkidle then lets running requests end before
    // the connection is cut.
    await page.waitForFunction(loaded);
    await page.waitForLoadState("networkidle");
    expect(missing).toEqual([]);
    await page.context().setOffline(true);
    await page.getByRole("button", { name: "Log in" }).first().click();
    await page.getByRole("dialog").waitFor();
  });

  test("a first screen that does not arrive is fetched again when the message is closed", async () => {
    const page = await app.visit("robots.txt");
    await page.route("**/switch-*.js", (route) => route.abort());
    await page.goto(`${app.address()}/#/switch`);
    const close = page.getByRole("alertdialog").getByRole("button", { name: "Close" });
    await close.waitFor();
    // Has to come before the click, since closing the message starts the new attempt.
    await page.unroute("**/switch-*.js");
    await close.click();
    await page.getByRole("button", { name: "Log in" }).first().waitFor();
  });

  test("a newer version is offered", async () => {
    const page = await app.visit();
    // The reload lets the app set its timers on the controlled clock, so that runFor can pass 61
    // seconds, just over a minute, without a real wait.
    await page.clock.install();
    await page.reload();
    await page.route("**/version.json?*", (route) =>
      route.fulfill({ json: { webapp_version: "99.0.0" } }),
    );
    await page.locator(".public-start").waitFor();
    await page.clock.runFor(61_000);
    await page.getByRole("button", { name: "Yes, Reload App" }).click();
    await page.getByRole("alertdialog").waitFor({ state: "detached" });
    await page.getByRole("button", { name: "Log in" }).first().waitFor();
    // Its clock stays with it.
    await page.context().close();
  });
});

describe("on a phone", () => {
  test.each(["ios", "android"] as const)("the app starts inside %s", async (phone) => {
    const page = await app.visit("", { width: 360, phone });
    await page.locator(".public-start").waitFor();
    const classes = (await page.locator("body").getAttribute("class"))?.split(" ");
    // The reverse of the start in a browser, where desktop is set and vl-platform-browser stands
    // in place of this class.
    expect(classes).toContain("vl-platform-device");
    expect(classes).not.toContain("desktop");
  });
});
