import { gzipSync } from "node:zlib";
import type { Page } from "playwright-core";
import { DEMO_PASSWORD } from "../../demo/password";
import type { Figure } from "./bench";

/** In milliseconds: whoever asks a page that still starts slows it. Later on, the app fetches what it may need. */
const STARTED = 1700;

/** A visitor without any cache, who presses "Sign In" as soon as it is to be seen. */
export async function measureFirstLook(page: Page, address: string): Promise<Figure[]> {
  await noteWhenSeen(page, ["header button", "[role=dialog]"], true);
  await page.goto(address);
  await page.waitForTimeout(STARTED);
  const [usable, signingIn] = await seen(page);
  const painted = await page.evaluate(
    () => performance.getEntriesByName("first-contentful-paint")[0]!.startTime,
  );
  return [
    {
      name: "address opened until something is on screen",
      value: painted,
      unit: "ms",
      atMost: 300,
    },
    { name: "until the start page can be used", value: usable!, unit: "ms", atMost: 450 },
    {
      name: "until what was pressed there has opened",
      value: signingIn!,
      unit: "ms",
      atMost: 1500,
    },
  ];
}

/** Somebody who has never been here, and reads what the company says. */
export async function measureFirstNews(page: Page, address: string): Promise<Figure[]> {
  const files: string[] = [];
  page.on("request", (request) => files.push(request.url()));
  await noteWhenSeen(page, ["article h2"]);
  await page.addInitScript(() => {
    const watched = globalThis as unknown as Watched;
    watched.shift = 0;
    new PerformanceObserver((list) => {
      for (const shift of list.getEntries()) watched.shift += (shift as LayoutShift).value;
    }).observe({ type: "layout-shift", buffered: true });
  });
  await page.goto(address);
  const [firstPost] = await seen(page);
  // What only members need is fetched later, while nobody does anything.
  const ofMembers = files.filter((file) => /\/(frame|home|dashboard)-[^/]*\.js$/.test(file));
  await page.waitForTimeout(2000);
  const shift = await page.evaluate(() => (globalThis as unknown as Watched).shift);
  return [
    { name: "first visit until the first post", value: firstPost!, unit: "ms", atMost: 700 },
    { name: "how much of the page moves then", value: 100 * shift, unit: "%", atMost: 5 },
    { name: "code of the signed-in area by then", value: ofMembers.length, unit: "kB", atMost: 0 },
  ];
}

interface LayoutShift extends PerformanceEntry {
  value: number;
}

/** What a visitor without any cache loads until he is signed in. */
export async function measureCode(page: Page, address: string): Promise<Figure[]> {
  const loaded = countCode(page);
  await page.goto(address);
  await page.locator(".public-start").waitFor();
  const startCode = await loaded();

  await page.getByRole("button", { name: "Log in" }).first().click();
  // The app takes the next one for a double click, if it comes at once.
  await page.waitForTimeout(600);
  await signIn(page);
  const signInCode = (await loaded()) - startCode;
  return [
    { name: "code of the start page", value: startCode, unit: "kB", atMost: 250 },
    { name: "code that signing in adds", value: signInCode, unit: "kB", atMost: 150 },
  ];
}

export async function signIn(page: Page, name = "anna"): Promise<void> {
  // A start page may ask for the way in first.
  if (!(await page.getByLabel("Login email / mobile number").isVisible({ timeout: 500 }))) {
    await page.getByRole("dialog").getByRole("button", { name: "Log in" }).click();
  }
  await page.getByLabel("Login email / mobile number").fill(`${name}@corvane.example`);
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.locator("#home-main").waitFor();
}

interface Watched {
  seen: Promise<number[]>;
  /** Which part of the page has moved, and how far. */
  shift: number;
}

/**
 * Each page from now on notes when these are drawn, one after the other, and may press all but the last.
 * It does so itself: whoever asks it from outside slows it.
 */
export async function noteWhenSeen(
  page: Page,
  selectors: string[],
  presses = false,
): Promise<void> {
  await page.addInitScript(
    ({ selectors, presses }) => {
      (globalThis as unknown as Watched).seen = (async () => {
        const times: number[] = [];
        for (const selector of selectors) {
          let found = document.querySelector<HTMLElement>(selector);
          while (!found?.checkVisibility()) {
            await new Promise(requestAnimationFrame);
            found = document.querySelector<HTMLElement>(selector);
          }
          const { port1, port2 } = new MessageChannel();
          const drawn = new Promise((resolve) => (port2.onmessage = resolve));
          port1.postMessage(undefined);
          await drawn;
          times.push(performance.now());
          if (presses && times.length < selectors.length) found.click();
        }
        return times;
      })();
    },
    { selectors, presses },
  );
}

export function seen(page: Page): Promise<number[]> {
  return page.evaluate(() => (globalThis as unknown as Watched).seen);
}

/** Adds up the script and style that a page loads, compressed as a server sends it. */
function countCode(page: Page): () => Promise<number> {
  const sizes: Promise<number>[] = [];
  page.on("response", (response) => {
    if (!["script", "stylesheet"].includes(response.request().resourceType())) return;
    // What comes from the cache has no body, and costs nothing.
    const size = response.body().then((body) => gzipSync(body).length / 1000);
    sizes.push(size.catch(() => 0));
  });
  return async () => (await Promise.all(sizes)).reduce((total, size) => total + size, 0);
}
