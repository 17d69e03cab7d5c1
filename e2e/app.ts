import fastifyStatic from "@fastify/static";
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, afterEach, beforeAll } from "vitest";
import type { DeviceBridge } from "../app/device/bridge";
import { installFakeBridge } from "../app/device/fake-bridge";
import { DEMO_PASSWORD } from "../demo/password";
import { createDemoBackEnd } from "../demo/server";
import { makeToken } from "../demo/token";
import { World } from "../demo/world";
import { requireChromium } from "../tools/find-browser";
import { LeftOutStyles } from "./left-out-styles";

const DIST = fileURLToPath(new URL("../dist", import.meta.url));

/** Without them, the app takes what is stored for that of an earlier version, and clears it. */
const CURRENT_VERSIONS = { currentCacheVersion: "3.0", currentBrowserCacheVersion: "1.0" };

interface Visitor {
  width?: number;
  height?: number;
  locale?: string;
  colorScheme?: "light" | "dark";
  /** Uses the device build, inside this phone. */
  phone?: DeviceBridge["platform"];
}

/**
 * The built app with a demo company of its own, for the tests of one file. Every visitor has a
 * browser profile of its own, so that several people can be signed in. A file of settings stands for
 * another build than the usual one.
 */
export function useApp(settings?: string) {
  const root = settings ? mkdtempSync(join(tmpdir(), "app-")) : DIST;
  const leftOutStyles = new LeftOutStyles(root);
  let world: World;
  let backEnd: ReturnType<typeof createDemoBackEnd>;
  let browser: Browser;
  let address: string;
  /** The pages of the running test, and those of former ones that can be used again. */
  const pages: { page: Page; isUsual: boolean }[] = [];
  const emptied: Page[] = [];

  beforeAll(async () => {
    if (settings) {
      execFileSync("npx", ["vite", "build", "--outDir", root, "--emptyOutDir"], {
        env: { ...process.env, VL_SETTINGS: settings, NODE_ENV: "production" },
      });
    }
    await found();
    browser = await chromium.launch({
      executablePath: requireChromium(),
      args: ["--disable-quic", "--disable-background-networking", "--disable-sync"],
    });
  });
  afterEach(async ({ task }) => {
    for (const { page, isUsual } of pages.splice(0)) {
      const isSound = isUsual && !page.isClosed() && task.result?.state !== "fail";
      if (isSound) emptied.push(await empty(page));
      else await page.context().close();
    }
    // What it has written would be in the way of its second try.
    if (task.result?.state === "fail") {
      await backEnd.close();
      await found();
    }
  });
  afterAll(async () => {
    await browser?.close();
    await backEnd.close();
    leftOutStyles.expectNone();
    if (settings) rmSync(root, { recursive: true });
  });

  /** A company in which nobody has done anything yet. */
  async function found(): Promise<void> {
    world = new World();
    backEnd = createDemoBackEnd(world);
    await backEnd.register(fastifyStatic, { root });
    await backEnd.register(fastifyStatic, {
      root: fileURLToPath(new URL("../dist-device", import.meta.url)),
      prefix: "/device/",
      decorateReply: false,
    });
    address = await backEnd.listen({ port: 0, host: "127.0.0.1" });
  }

  /** The page of somebody new. One that was used before needs a fifth of the time, as it has the code. */
  async function openPage(visitor: Visitor): Promise<Page> {
    const { width = 1280, height = 800, locale = "en-US", colorScheme = "light", phone } = visitor;
    const isUsual = locale === "en-US" && !phone;
    const page = (isUsual && emptied.pop()) || (await newPage(locale));
    pages.push({ page, isUsual });
    page.setDefaultTimeout(30_000);
    await page.setViewportSize({ width, height });
    await page.emulateMedia({ colorScheme });
    if (phone) await page.addInitScript(installFakeBridge, phone);
    return page;
  }

  async function newPage(locale: string): Promise<Page> {
    const context = await browser.newContext({ locale });
    await context.addInitScript(meanEachPress);
    await leftOutStyles.watch(context);
    return context.newPage();
  }

  /** Leaves nothing of a visitor but the code that the browser has loaded. */
  async function empty(page: Page): Promise<Page> {
    const context = page.context();
    for (const other of context.pages()) if (other !== page) await other.close();
    await page.unrouteAll({ behavior: "ignoreErrors" });
    await context.setOffline(false);
    await context.clearPermissions();
    await page.goto(`${address}/robots.txt`);
    await page.evaluate(() => sessionStorage.clear());
    const devTools = await context.newCDPSession(page);
    await devTools.send("Storage.clearDataForOrigin", { origin: address, storageTypes: "all" });
    await devTools.send("Page.resetNavigationHistory");
    await devTools.detach();
    return page;
  }

  const addressOf = (path: string, { phone }: Visitor) =>
    `${address}/${phone ? "device/" : ""}${path}`;

  /** Opens an address of the app, such as "#/switch", as somebody new. */
  async function visit(path = "", visitor: Visitor = {}): Promise<Page> {
    const page = await openPage(visitor);
    await page.goto(addressOf(path, visitor));
    return page;
  }

  /** Opens the app as a demo person, by the first name, who has signed in before. */
  async function visitAs(firstname: string, visitor: Visitor = {}): Promise<Page> {
    const name = `${firstname.toLowerCase()}@corvane.example`;
    const person = world.users.find(({ username }) => username === name)!;
    const page = await openPage(visitor);
    await page.goto(`${address}/robots.txt`);
    await page.evaluate(
      (items) => {
        for (const [name, value] of Object.entries(items)) {
          localStorage.setItem(`vl-${name}`, JSON.stringify(value));
        }
      },
      { ...CURRENT_VERSIONS, auth_token: makeToken(person, world) },
    );
    await page.goto(addressOf("", visitor));
    await page.waitForURL(/#\/dashboard/);
    return page;
  }

  return { visit, visitAs, address: () => address };
}

/**
 * The app takes a second quick press at one place for a repeated one. A test means each of its presses: to the app,
 * a second lies between them. Only a double click is one.
 */
function meanEachPress(): void {
  let pause = 0;
  const later = (event: MouseEvent) => {
    if (event.type === "mousedown" && event.detail === 1) pause += 1000;
    Object.defineProperty(event, "timeStamp", { value: event.timeStamp + pause });
  };
  for (const type of ["mousedown", "click"] as const) addEventListener(type, later, true);
}

/** Fills in the sign-in dialog that is open, and sends it. */
export async function signIn(page: Page, name: string, password = DEMO_PASSWORD): Promise<void> {
  const dialog = page.getByRole("dialog").last();
  await dialog.getByLabel("Login email / mobile number").fill(name);
  await dialog.getByLabel("Password", { exact: true }).fill(password);
  await dialog.getByRole("button", { name: "Log in" }).click();
}

/** Leads the window in which the app is open to an address of it. */
export async function go(page: Page, address: string): Promise<void> {
  await page.evaluate((hash) => (location.hash = hash), address);
}

/** By the menu, as people go there. */
export async function openUserDirectory(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "User Directory" }).click();
}

export async function signOut(page: Page): Promise<void> {
  await page.getByRole("button", { name: "My Space" }).click();
  await page.getByRole("button", { name: "Sign Out" }).click();
}

/** What the browser has stored of the signed-in person under a name; a page that goes now finds it again. */
export function readStored<T>(
  page: Page,
  store: "items" | "cache",
  name: string,
): Promise<T | undefined> {
  return page.evaluate(
    ([store, name]) =>
      new Promise<T | undefined>((resolve) => {
        indexedDB.open("vl-db").onsuccess = ({ target }) => {
          const { result } = target as IDBOpenDBRequest;
          result.transaction(store!).objectStore(store!).getAll().onsuccess = (event) => {
            result.close();
            const records: { key: string; value: T }[] = (event.target as IDBRequest).result;
            resolve(records.find(({ key }) => key.endsWith(`/${name}`))?.value);
          };
        };
      }),
    [store, name],
  );
}
