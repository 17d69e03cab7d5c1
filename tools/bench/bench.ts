import type { FastifyInstance } from "fastify";
import { chromium, type Page } from "playwright-core";
import { build } from "vite";
import { createDemoBackEnd } from "../../demo/server";
import { World } from "../../demo/world";
import { requireChromium } from "../find-browser";
import { serveBuild } from "../serve-build";
import { measureAdministration } from "./administration";
import { fillNotifications, measureBadges, measureNotifications } from "./badges";
import { measureBusyChat, measureManyChats } from "./busy-chat";
import { measureChat } from "./chat";
import { measureChatsList } from "./chats-list";
import { fillDates, measureDates } from "./dates";
import { measureDirectory, measureProfiles, measureRefresh, openDirectory } from "./directory";
import { fillDispatches, measureDispatch } from "./dispatch";
import { measureEditor } from "./editor";
import { measureFiles, measurePhoto } from "./files";
import { fillForms, measureForms } from "./forms";
import { measureHome } from "./home";
import { measureLists } from "./lists";
import { median } from "./median";
import { measureNews, openChannel } from "./news";
import { fillResults, measureResults } from "./results";
import { servePage } from "./serve-page";
import { measureSettings } from "./settings";
import { slowDown, SLOWER } from "./slow-down";
import { measureStorage } from "./storage";
import { measureTable } from "./table";
import { measureTasks } from "./tasks";
import { measureUsers, openUsers } from "./users";
import { measureCode, measureFirstLook, measureFirstNews, signIn } from "./visit";

/**
 * Measures what the app promises, on a processor slowed four times, and prints medians.
 * `npm run bench chat tasks` measures these alone.
 */
const RUNS = 5;
/** With so many that agree, more would not change the verdict. */
const MAJORITY = 3;
/** A time that takes no more than this part of its limit is measured once. */
const WITH_ROOM = 0.75;
/** For so many people the app is opened at the same time. */
const AT_ONCE = 3;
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
  regular?: Regular;
  /** What the person looked at yesterday. */
  lookedAt?(page: Page): Promise<unknown>;
  /** No times are measured: others may be at work meanwhile. */
  takesNoTime?: boolean;
}

interface Regular {
  address: string;
  name: string;
}

export interface Figure {
  name: string;
  value: number;
  unit: "kB" | "ms" | "%";
  atMost: number;
}

const [editors, parts, kit] = await Promise.all([
  servePage("tools/bench/editor"),
  servePage("tools/bench/parts"),
  servePage("tools/kit"),
  build({ logLevel: "warn" }),
]);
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
const executablePath = requireChromium();
const visitors = await chromium.launch({ executablePath });
/** With a store of its own, as people's browsers have: those for visitors forget compiled code with each page. */
const regulars = await chromium.launchPersistentContext("", {
  ...CONTEXT,
  executablePath,
  // Otherwise, the first load of a page does not use the compiled code that is stored.
  args: ["--disable-features=BackgroundResourceFetch"],
});
const regularsSession = await regulars.browser()!.newBrowserCDPSession();
let windows = 0;

const screens: Record<string, Screen> = {
  first: anew((page) => measureFirstLook(page, address)),
  "first-news": anew((page) => measureFirstNews(page, address)),
  code: { measure: (page) => measureCode(page, address), takesNoTime: true },
  storage: anew((page) => measureStorage(page, parts.address)),
  badges: anew((page) => measureBadges(page, parts.address)),
  refresh: anew((page) => measureRefresh(page, parts.address, largeCompany.users)),
  photo: anew((page) => measurePhoto(page, parts.address)),
  editor: anew((page) => measureEditor(page, editors.address)),
  table: anew((page) => measureTable(page, kit.address)),
  files: anew((page) => measureFiles(page, kit.address)),

  "many-chats": {
    ...daily(addressOfGroups, (page) => measureManyChats(page, busy), "kwame"),
    takesNoTime: true,
  },
  profiles: { ...daily(largeAddress, measureProfiles, "kwame"), takesNoTime: true },
  "busy-chat": daily(addressOfGroups, (page) => measureBusyChat(page, busy)),
  chats: daily(addressOfGroups, measureChatsList),
  forms: daily(addressOfGroups, (page) => measureForms(page, longForm)),
  tasks: daily(addressOfGroups, measureTasks),

  results: daily(largeAddress, (page) => measureResults(page, answeredSurvey)),
  dispatch: daily(largeAddress, (page) => measureDispatch(page, dispatches)),
  directory: { ...daily(largeAddress, measureDirectory), lookedAt: openDirectory },
  notifications: daily(largeAddress, measureNotifications),

  chat: daily(address, measureChat),
  home: daily(address, measureHome),
  news: { ...daily(address, measureNews), lookedAt: openChannel },
  settings: daily(address, measureSettings, "ada"),
  administration: daily(address, measureAdministration, "ada"),
  users: {
    ...daily(largeAddress, (page) => measureUsers(page, largeCompany.users), "ada"),
    lookedAt: openUsers,
  },
  dates: daily(addressOfDates, measureDates),
  lists: daily(addressOfDates, measureLists, "ada"),
};
const chosen = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(screens);

const wide = (text: string | number) => String(text).padStart(10);
console.log(`${wide("median")}${wide("at most")}  (slowed ${SLOWER} times)`);
const runs = new Map<string, Figure[][]>(chosen.map((name) => [name, []]));
// A browser that has just been started is slower.
const firstPage = await visitors.newPage();
await firstPage.goto(address);
await firstPage.locator(".public-start").waitFor();
await firstPage.close();
// Visitors first: as long as nobody else is there, nothing of others slows them.
for (const name of chosen.filter((name) => !screens[name]!.regular)) await measureAll([name]);
await visitors.close();
const ofRegulars = chosen.filter((name) => screens[name]!.regular);
await Promise.all(firstOfEachPerson(ofRegulars).map(enter));
await measureAll(ofRegulars);
await Promise.all([regulars, parts, editors, kit, ...backEnds].map((server) => server.close()));

/**
 * Two runs that have kept every limit are enough: whatever a third one says, the median keeps it. One is, if
 * all of its times have room. Sizes hardly differ from run to run.
 */
function isSettled(runs: Figure[][]): boolean {
  if (runs.length === 0) return false;
  if (runs.length === RUNS) return true;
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
function daily(address: string, measure: Screen["measure"], name = "anna"): Screen {
  const { port } = new URL(address);
  // Browsers keep what they store by address: so each person has their own.
  const ownAddress = `http://${name}-${port}.localhost:${port}`;
  return { ...anew(measure), regular: { address: ownAddress, name } };
}

function personOf(name: string): string | undefined {
  return screens[name]!.regular?.address;
}

function firstOfEachPerson(names: string[]): string[] {
  const persons = names.map(personOf);
  return names.filter((_, index) => persons.indexOf(persons[index]!) === index);
}

/** Each as often as its verdict needs. Two windows of one person would take part in what the other does. */
async function measureAll(names: string[]): Promise<void> {
  const left = names.filter((name) => !isSettled(runs.get(name)!));
  if (left.length === 0) return;
  await measureEach(firstOfEachPerson(left).slice(0, AT_ONCE));
  await measureAll(left);
}

/** Measures one after the other, but opens the app for all at once. */
async function measureEach(names: string[]): Promise<void> {
  const pages = await Promise.all(names.map(open));
  if (names.some((name) => screens[name]!.regular)) await pages[0]!.waitForTimeout(ALL_CODE);
  const measure = async (name: string) => {
    const page = pages[names.indexOf(name)]!;
    runs.get(name)!.push(await screens[name]!.measure(page));
    // What stays open takes time from the next ones.
    await (screens[name]!.regular ? page : page.context()).close();
    if (isSettled(runs.get(name)!)) print(name);
  };
  const isTimed = (name: string) => !screens[name]!.takesNoTime;
  await Promise.all(names.filter((name) => !isTimed(name)).map(measure));
  for (const name of names.filter(isTimed)) await measure(name);
}

async function open(name: string): Promise<Page> {
  const { regular } = screens[name]!;
  if (!regular) return (await visitors.newContext(CONTEXT)).newPage();
  const page = await openWindow();
  await page.goto(regular.address);
  return page;
}

/** Browsers hardly draw what lies behind another tab. */
async function openWindow(): Promise<Page> {
  const url = `about:blank#${++windows}`;
  const opened = regulars.waitForEvent("page", (page) => page.url() === url);
  await regularsSession.send("Target.createTarget", { url, newWindow: true });
  return opened;
}

function print(name: string): void {
  const measured = runs.get(name)!;
  for (const [index, { name: figure, unit, atMost }] of measured[0]!.entries()) {
    const value = median(measured.map((run) => run[index]!.value));
    const shown = `${value < 10 ? value.toFixed(2) : Math.round(value)} ${unit}`;
    const verdict = keepsLimit({ value, atMost }) ? "" : "  TOO SLOW";
    console.log(`${wide(shown)}${wide(`${atMost} ${unit}`)}  ${figure}${verdict}`);
  }
}

/**
 * Gives the person of a screen their records and all code. The browser compiles that anew the first two times,
 * and keeps what comes of it the second time.
 */
async function enter(nameOfScreen: string): Promise<void> {
  const { address, name } = screens[nameOfScreen]!.regular!;
  const page = await openWindow();
  await page.goto(`${address}/#/switch?showLogin=true`);
  await signIn(page, name);
  await page.waitForTimeout(ALL_CODE);
  for (const other of chosen) {
    if (personOf(other) === personOf(nameOfScreen)) await screens[other]!.lookedAt?.(page);
  }
  await page.reload();
  await page.waitForTimeout(ALL_CODE);
  await page.close();
}
