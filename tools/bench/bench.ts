import type { FastifyInstance } from "fastify";
import { type Browser, chromium, type Page } from "playwright-core";
import { build, createServer } from "vite";
import { createDemoBackEnd } from "../../demo/server";
import { World } from "../../demo/world";
import { requireChromium } from "../find-chromium";
import { serveBuild } from "../serve-build";
import { fillNotifications, measureBadges, measureNotifications } from "./badges";
import { measureChat } from "./chat";
import { measureChatsList } from "./chats-list";
import { fillDates, measureDates } from "./dates";
import { measureDirectory, measureRefresh } from "./directory";
import { measureEditor, serveEditors } from "./editor";
import { measureFiles } from "./files";
import { measureHome } from "./home";
import { measureNews } from "./news";
import { measureStorage } from "./storage";
import { measureTasks } from "./tasks";
import { measureTable } from "./table";
import { measureFirstLook, measureVisit, signIn } from "./visit";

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
fillNotifications(largeCompany);
const fullCalendars = new World();
fillDates(fullCalendars);
const worlds = [new World(), largeCompany, new World({ groups: 300, tasks: 500 }), fullCalendars];
const backEnds = worlds.map((world) => createDemoBackEnd(world));
const [address, largeAddress, addressOfGroups, addressOfDates] = (await Promise.all(
  backEnds.map(serve),
)) as [string, string, string, string];
const modules = await createServer({ logLevel: "error", server: { port: 0 } });
await modules.listen();
const modulesAddress = modules.resolvedUrls!.local[0]!;
const editors = await serveEditors();
const browser = await chromium.launch({ executablePath: requireChromium() });

const runs: Figure[][] = [];
for (let run = 0; run < RUNS; run++) {
  runs.push([
    ...(await measureFirstLook(await openSlowPage(browser), address)),
    ...(await measureVisit(await openSlowPage(browser), address)),
    ...(await measureStorage(await openSlowPage(browser), modulesAddress)),
    ...(await measureChat(await openSignedIn(browser, address))),
    ...(await measureChatsList(await openSignedIn(browser, addressOfGroups))),
    ...(await measureDates(await openSignedIn(browser, addressOfDates))),
    ...(await measureHome(await openSignedIn(browser, address))),
    ...(await measureNews(await openSignedIn(browser, address))),
    ...(await measureTasks(await openSignedIn(browser, addressOfGroups))),
    ...(await measureDirectory(await openSignedIn(browser, largeAddress))),
    ...(await measureRefresh(await openSlowPage(browser), modulesAddress, largeCompany.users)),
    ...(await measureBadges(await openSlowPage(browser), modulesAddress)),
    ...(await measureNotifications(await openSignedIn(browser, largeAddress))),
    ...(await measureTable(await openSlowPage(browser), modulesAddress)),
    ...(await measureEditor(await openSlowPage(browser), editors.address)),
    ...(await measureFiles(await openSlowPage(browser), modulesAddress)),
  ]);
}
await Promise.all([browser, modules, editors, ...backEnds].map((server) => server.close()));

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
  await serveBuild(backEnd);
  return backEnd.listen({ port: 0, host: "127.0.0.1" });
}

async function openSignedIn(browser: Browser, address: string): Promise<Page> {
  const page = await openSlowPage(browser);
  await page.goto(`${address}/#/switch?showLogin=true`);
  await signIn(page);
  return page;
}

async function openSlowPage(browser: Browser): Promise<Page> {
  const context = await browser.newContext({ locale: "en-US" });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });
  return page;
}
