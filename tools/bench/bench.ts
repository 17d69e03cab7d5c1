import { fileURLToPath } from "node:url";
import { gzipSync } from "node:zlib";
import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";
import { type Browser, chromium, type Page } from "playwright-core";
import { build, createServer } from "vite";
import { createDemoBackEnd } from "../../demo/server";
import { DEMO_PASSWORD } from "../../demo/user/users";
import { World } from "../../demo/world";
import { requireChromium } from "../find-chromium";
import { measureDirectory, measureRefresh } from "./directory";
import { measureStorage } from "./storage";
import { measureTable } from "./table";

/** Measures what the app promises, on a processor slowed four times, and prints medians in one table. */
const RUNS = 5;
const SLOWER = 4;

export interface Figure {
  name: string;
  value: number;
  unit: "kB" | "ms" | "%";
  atMost: number;
}

await build({ logLevel: "warn" });
const largeCompany = new World({ people: 5000 });
const backEnds = [createDemoBackEnd(), createDemoBackEnd(largeCompany)];
const [address, largeAddress] = (await Promise.all(backEnds.map(serve))) as [string, string];
const modules = await createServer({ logLevel: "error", server: { port: 0 } });
await modules.listen();
const modulesAddress = modules.resolvedUrls!.local[0]!;
const browser = await chromium.launch({ executablePath: requireChromium() });

const runs: Figure[][] = [];
for (let run = 0; run < RUNS; run++) {
  runs.push([
    ...(await measureVisit(browser)),
    ...(await measureStorage(await openSlowPage(browser), modulesAddress)),
    ...(await measureDirectory(await openSignedIn(browser, largeAddress))),
    ...(await measureRefresh(await openSlowPage(browser), modulesAddress, largeCompany.users)),
    ...(await measureTable(await openSlowPage(browser), modulesAddress)),
  ]);
}
await Promise.all([browser, modules, ...backEnds].map((server) => server.close()));

const figures = runs[0]!.map((figure, index) => {
  const values = runs.map((run) => run[index]!.value).sort((a, b) => a - b);
  return { ...figure, value: values[Math.floor(RUNS / 2)]! };
});
console.table(
  figures.map(({ name, value, unit, atMost }) => ({
    figure: name,
    median: `${value < 10 ? value.toFixed(2) : Math.round(value)} ${unit}`,
    "at most": `${atMost} ${unit}`,
    kept: value <= atMost ? "yes" : "NO",
  })),
);

/** The built app with a back end behind it. Answers its address. */
async function serve(backEnd: FastifyInstance): Promise<string> {
  const root = fileURLToPath(new URL("../../dist", import.meta.url));
  await backEnd.register(fastifyStatic, { root });
  return backEnd.listen({ port: 0, host: "127.0.0.1" });
}

/** A visitor without any cache opens the app, signs in, and comes back later. */
async function measureVisit(browser: Browser): Promise<Figure[]> {
  const page = await openSlowPage(browser);
  const loaded = countCode(page);

  const startPage = await time(async () => {
    await page.goto(address);
    await page.getByRole("button", { name: "Log in" }).first().waitFor();
  });
  const startCode = await loaded();

  await page.getByRole("button", { name: "Log in" }).first().click();
  await signIn(page);
  const signInCode = (await loaded()) - startCode;

  await page.waitForTimeout(1000);
  const frame = await time(async () => {
    await page.reload();
    await page.locator("#home-main").waitFor();
  });
  await page.context().close();
  return [
    { name: "code before the start page can be used", value: startCode, unit: "kB", atMost: 250 },
    { name: "code that signing in adds", value: signInCode, unit: "kB", atMost: 150 },
    { name: "address opened until the start page", value: startPage, unit: "ms", atMost: 1500 },
    { name: "reload until the signed-in frame", value: frame, unit: "ms", atMost: 1000 },
  ];
}

async function openSignedIn(browser: Browser, address: string): Promise<Page> {
  const page = await openSlowPage(browser);
  await page.goto(`${address}/#/switch?showLogin=true`);
  await signIn(page);
  return page;
}

async function signIn(page: Page): Promise<void> {
  // A start page may ask for the way in first.
  if (!(await page.getByLabel("Login email / mobile number").isVisible({ timeout: 500 }))) {
    await page.getByRole("dialog").getByRole("button", { name: "Log in" }).click();
  }
  await page.getByLabel("Login email / mobile number").fill("anna@corvane.example");
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.locator("#home-main").waitFor();
}

async function openSlowPage(browser: Browser): Promise<Page> {
  const context = await browser.newContext({ locale: "en-US" });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });
  return page;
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

async function time(work: () => Promise<void>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
