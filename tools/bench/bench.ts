import type { FastifyInstance } from "fastify";
import { type BrowserContext, chromium, type Page } from "playwright-core";
import { build } from "vite";
import { createDemoBackEnd } from "../../demo/server";
import { World } from "../../demo/world";
import { requireChromium } from "../find-chromium";
import { serveBuild } from "../serve-build";
import { measureAdministration } from "./administration";
import { fillNotifications, measureBadges, measureNotifications } from "./badges";
import { measureBusyChat, measureManyChats } from "./busy-chat";
import { measureChat } from "./chat";
import { measureChatsList } from "./chats-list";
import { fillDates, measureDates } from "./dates";
import { measureDirectory, measureProfiles, measureRefresh } from "./directory";
import { fillDispatches, measureDispatch } from "./dispatch";
import { measureEditor } from "./editor";
import { measureFiles, measurePhoto } from "./files";
import { fillForms, measureForms } from "./forms";
import { measureHome } from "./home";
import { measureLists } from "./lists";
import { median } from "./median";
import { measureNews } from "./news";
import { fillResults, measureResults } from "./results";
import { servePage } from "./serve-page";
import { measureSettings } from "./settings";
import { slowDown, SLOWER } from "./slow-down";
import { measureStorage } from "./storage";
import { measureTable } from "./table";
import { measureTasks } from "./tasks";
import { measureUsers } from "./users";
import { measureFirstLook, measureFirstNews, measureVisit, signIn } from "./visit";

/**
 * Measures what the app promises, on a processor slowed four times, and prints medians.
 * `npm run bench chat tasks` measures these alone.
 */
const RUNS = 5;
/** With so many that agree, more would not change the verdict. */
const MAJORITY = 3;
/** A time that takes no more than this part of its limit is measured once. */
const WITH_ROOM = 0.75;
/** In milliseconds: while nobody does anything, the app loads its other screens. */
const ALL_CODE = 5000;
const CONTEXT = {
  locale: "en-US",
  // A look that is put on makes the browser style the whole page once more whenever it leaves it.
  colorScheme: null,
  reducedMotion: null,
  forcedColors: null,
  contrast: null,
};

interface Screen {
  measure(page: Page): Promise<Figure[]>;
  /** Whoever uses the app every day. Without it, somebody has never been here. */
  regular?: { address: string; name: string };
}

export interface Figure {
  name: string;
  value: number;
  unit: "kB" | "ms" | "%";
  atMost: number;
}

await build({ logLevel: "warn" });
const largeCompany = new World({ people: 5000 });
fillNotifications(largeCompany);
const answeredSurvey = fillResults(largeCompany);
const dispatches = fillDispatches(largeCompany);
const fullCalendars = new World();
fillDates(fullCalendars);
const busy = new World({ groups: 300, tasks: 500, messages: 2000 });
const longForm = fillForms(busy);
const worlds = [new World(), largeCompany, busy, fullCalendars];
const backEnds = worlds.map((world) => createDemoBackEnd(world));
const [address, largeAddress, addressOfGroups, addressOfDates] = (await Promise.all(
  backEnds.map(serve),
)) as [string, string, string, string];
const editors = await servePage("tools/bench/editor");
const parts = await servePage("tools/bench/parts");
const kit = await servePage("tools/kit");
const browser = await chromium.launch({ executablePath: requireChromium() });

const screens: Record<string, Screen> = {
  first: anew((page) => measureFirstLook(page, address)),
  "first-news": anew((page) => measureFirstNews(page, address)),
  visit: anew((page) => measureVisit(page, address)),
  storage: anew((page) => measureStorage(page, parts.address)),
  chat: daily(address, measureChat),
  "busy-chat": daily(addressOfGroups, (page) => measureBusyChat(page, busy)),
  "many-chats": daily(addressOfGroups, (page) => measureManyChats(page, busy)),
  chats: daily(addressOfGroups, measureChatsList),
  dates: daily(addressOfDates, measureDates),
  forms: daily(addressOfGroups, (page) => measureForms(page, longForm)),
  home: reloading(address, measureHome),
  news: reloading(address, measureNews),
  settings: daily(address, measureSettings, "ada"),
  tasks: daily(addressOfGroups, measureTasks),
  results: daily(largeAddress, (page) => measureResults(page, answeredSurvey)),
  dispatch: daily(largeAddress, (page) => measureDispatch(page, dispatches)),
  directory: reloading(largeAddress, measureDirectory),
  profiles: daily(largeAddress, measureProfiles),
  refresh: anew((page) => measureRefresh(page, parts.address, largeCompany.users)),
  administration: daily(address, measureAdministration, "ada"),
  users: reloading(largeAddress, (page) => measureUsers(page, largeCompany.users), "ada"),
  lists: daily(address, measureLists, "ada"),
  badges: anew((page) => measureBadges(page, parts.address)),
  notifications: daily(largeAddress, measureNotifications),
  table: anew((page) => measureTable(page, kit.address)),
  editor: anew((page) => measureEditor(page, editors.address)),
  files: anew((page) => measureFiles(page, kit.address)),
  photo: anew((page) => measurePhoto(page, parts.address)),
};
const chosen = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(screens);

const browsersOfRegulars = new Map<string, Promise<BrowserContext>>();
await Promise.all(chosen.map((name) => screens[name]!.regular && browserOf(screens[name]!)));

const wide = (text: string | number) => String(text).padStart(10);
console.log(`${wide("median")}${wide("at most")}  (slowed ${SLOWER} times)`);
for (const name of chosen) {
  const screen = screens[name]!;
  const runs: Figure[][] = [];
  while (runs.length < RUNS && !isSettled(runs)) {
    const page = await (await browserOf(screen)).newPage();
    runs.push(await screen.measure(page));
    // Pages that stay open take time from the next ones.
    await page.close();
  }
  for (const [index, { name, unit, atMost }] of runs[0]!.entries()) {
    const value = median(runs.map((run) => run[index]!.value));
    const shown = `${value < 10 ? value.toFixed(2) : Math.round(value)} ${unit}`;
    const verdict = keepsLimit({ value, atMost }) ? "" : "  TOO SLOW";
    console.log(`${wide(shown)}${wide(`${atMost} ${unit}`)}  ${name}${verdict}`);
  }
}
await Promise.all([browser, parts, editors, kit, ...backEnds].map((server) => server.close()));

/**
 * Two runs that have kept every limit are enough: whatever a third one says, the median keeps it. One is, if
 * all of its times have room. Sizes hardly differ from run to run.
 */
function isSettled(runs: Figure[][]): boolean {
  if (runs.length === 0) return false;
  if (runs.length === 1) {
    return runs[0]!.every((figure) =>
      keepsLimit({ ...figure, atMost: figure.atMost * (figure.unit === "ms" ? WITH_ROOM : 1) }),
    );
  }
  if (runs.flat().every(keepsLimit)) return true;
  return runs[0]!.every((_, index) => {
    const kept = runs.filter((run) => keepsLimit(run[index]!)).length;
    return Math.max(kept, runs.length - kept) >= MAJORITY;
  });
}

/** Three turns of the screen are measured as 50.1 ms. */
function keepsLimit({ value, atMost }: Pick<Figure, "value" | "atMost">): boolean {
  return (value < 10 ? value : Math.round(value)) <= atMost;
}

/** The built app with a back end behind it. Answers its address. */
async function serve(backEnd: FastifyInstance): Promise<string> {
  await serveBuild(backEnd);
  return backEnd.listen({ port: 0, host: "127.0.0.1" });
}

function anew(measure: Screen["measure"]): Screen {
  return {
    async measure(page) {
      await slowDown(page);
      return measure(page);
    },
  };
}

/** For somebody who has opened the app some seconds ago, as every day. */
function daily(
  address: string,
  measure: Screen["measure"],
  name = "anna",
  opened = ALL_CODE,
): Screen {
  return {
    regular: { address, name },
    async measure(page) {
      await page.goto(address);
      await page.waitForTimeout(opened);
      await slowDown(page);
      return measure(page);
    },
  };
}

/** What is measured begins with a reload. */
function reloading(address: string, measure: Screen["measure"], name?: string): Screen {
  return daily(address, measure, name, 0);
}

function browserOf({ regular }: Screen): Promise<BrowserContext> {
  if (!regular) return browser.newContext(CONTEXT);
  const key = Object.values(regular).join();
  const present = browsersOfRegulars.get(key) ?? enter(regular);
  browsersOfRegulars.set(key, present);
  return present;
}

/**
 * Answers a browser that has the person's records and all code. It compiles that anew the first two times,
 * and keeps what comes of it the second time.
 */
async function enter({ address, name }: NonNullable<Screen["regular"]>): Promise<BrowserContext> {
  const context = await browser.newContext(CONTEXT);
  const page = await context.newPage();
  await page.goto(`${address}/#/switch?showLogin=true`);
  await signIn(page, name);
  await page.waitForTimeout(ALL_CODE);
  await page.reload();
  await page.waitForTimeout(ALL_CODE);
  await page.close();
  return context;
}
