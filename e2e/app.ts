import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import fastifyStatic from "@fastify/static";
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll } from "vitest";
import type { DeviceBridge } from "../app/device/bridge";
import { installFakeBridge } from "../app/device/fake-bridge";
import { createDemoBackEnd } from "../demo/server";
import { DEMO_PASSWORD } from "../demo/user/users";
import { requireChromium } from "../tools/find-chromium";
import { LeftOutStyles } from "./left-out-styles";

const DIST = fileURLToPath(new URL("../dist", import.meta.url));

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
  const backEnd = createDemoBackEnd();
  const leftOutStyles = new LeftOutStyles(root);
  let browser: Browser;
  let address: string;

  beforeAll(async () => {
    if (settings) {
      execFileSync("npx", ["vite", "build", "--outDir", root, "--emptyOutDir"], {
        env: { ...process.env, VL_SETTINGS: settings, NODE_ENV: "production" },
      });
    }
    await backEnd.register(fastifyStatic, { root });
    await backEnd.register(fastifyStatic, {
      root: fileURLToPath(new URL("../dist-device", import.meta.url)),
      prefix: "/device/",
      decorateReply: false,
    });
    address = await backEnd.listen({ port: 0, host: "127.0.0.1" });
    browser = await chromium.launch({
      executablePath: requireChromium(),
      args: ["--disable-quic", "--disable-background-networking", "--disable-sync"],
    });
  });
  afterAll(async () => {
    await browser?.close();
    await backEnd.close();
    leftOutStyles.expectNone();
    if (settings) rmSync(root, { recursive: true });
  });

  /** Opens an address of the app, such as "#/switch", as somebody new. */
  async function visit(path = "", visitor: Visitor = {}): Promise<Page> {
    const { width = 1280, height = 800, locale = "en-US", colorScheme = "light", phone } = visitor;
    const context = await browser.newContext({ viewport: { width, height }, locale, colorScheme });
    await leftOutStyles.watch(context);
    const page = await context.newPage();
    page.setDefaultTimeout(30_000);
    if (phone) await page.addInitScript(installFakeBridge, phone);
    await page.goto(`${address}/${phone ? "device/" : ""}${path}`);
    return page;
  }

  /** Opens the app and signs a demo person in, by the first name. */
  async function visitAs(firstname: string, visitor?: Visitor): Promise<Page> {
    const page = await visit("#/switch?showLogin=true", visitor);
    await signIn(page, `${firstname.toLowerCase()}@corvane.example`);
    await page.waitForURL(/#\/dashboard/);
    return page;
  }

  return { visit, visitAs, address: () => address };
}

/** Fills in the sign-in dialog that is open, and sends it. */
export async function signIn(page: Page, name: string, password = DEMO_PASSWORD): Promise<void> {
  const dialog = page.getByRole("dialog").last();
  await dialog.getByLabel("Login email / mobile number").fill(name);
  await dialog.getByLabel("Password", { exact: true }).fill(password);
  await dialog.getByRole("button", { name: "Log in" }).click();
}

export async function signOut(page: Page): Promise<void> {
  await page.getByRole("button", { name: "My Space" }).click();
  await page.getByRole("button", { name: "Sign Out" }).click();
}
