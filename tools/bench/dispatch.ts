/*
 * Times a dispatch full of documents and the upload of many files into an empty one. The demo
 * world is filled first, and the two addresses that this answers tell the measurement where to go.
 * The full dispatch is opened once without counting and then five times from the dashboard. The
 * upload counts the page's own requests to know when it is over.
 */
import type { Page } from "playwright-core";
import { dispatchesOf } from "../../demo/document-dispatch/dispatches";
import { makePdf } from "../../demo/document-dispatch/pdf";
import type { World } from "../../demo/world";
import type { Figure } from "./bench";
import { median } from "./median";
import { openScreen } from "./open-screen";
import { watchLongTasks } from "./watch-long-tasks";

const OPENED = 5;
const FILES = 300;

const nameOf = (number: number) => `payslip_${10_001 + number}.pdf`;

/**
 * Lets the person who is measured send payslips: a thousand are there, and an empty dispatch waits. Answers
 * where they are.
 */
export function fillDispatches(world: World): { full: string; empty: string } {
  const anna = world.users.find(({ username }) => username.startsWith("anna@"))!;
  const dispatches = dispatchesOf(world);
  const [payslips] = dispatches.allDefinitions(anna);
  const ownerRestriction = { userIds: [anna.id], userGroupIds: [] };
  // The copy belongs to this one user alone, and both dispatches are made from it, so they share
  // its id in their addresses.
  const { definition } = dispatches.addDefinition({ ...payslips!, ownerRestriction }, anna);
  const title = (en: string) => ({
    ...definition,
    title: { en },
    dispatchDefinitionId: definition.id,
  });
  const empty = dispatches.addMapping(title("Empty"), anna);
  const full = dispatches.addMapping(title("Full"), anna);
  // One PDF serves all thousand entries, which differ only in their names.
  const data = makePdf([]);
  for (let number = 0; number < 1000; number++) {
    dispatches.addEntry(full, { filename: nameOf(number), data }, anna);
    // Delivers after the 500th entry, so the other half is added to a dispatch that has been
    // delivered once already.
    if (number === 499) dispatches.deliver(full);
  }
  const addressOf = ({ mapping }: typeof full) =>
    `#/dispatch-definition/${definition.id}/dispatch-mapping/${mapping.id}`;
  return { full: addressOf(full), empty: addressOf(empty) };
}

export async function measureDispatch(
  page: Page,
  { full, empty }: ReturnType<typeof fillDispatches>,
): Promise<Figure[]> {
  await openScreen(page, full, ".table__row");
  await page.evaluate(() => (location.hash = "#/dashboard"));
  await page.waitForTimeout(500);
  const times: number[] = [];
  for (let opened = 0; opened < OPENED; opened++) {
    times.push(await openScreen(page, full, ".table__row"));
    await page.evaluate(() => (location.hash = "#/dashboard"));
    // Rows still in the page would let the next opening end at once.
    await page.locator(".table__row").first().waitFor({ state: "detached" });
    // The other screen has work of its own at first.
    await page.waitForTimeout(500);
  }
  const opening = median(times);

  await openScreen(page, empty, ".figures");
  const longest = await longestTaskOfUpload(page);
  return [
    { name: "dispatch with 1,000 documents opened", value: opening, unit: "ms", atMost: 300 },
    { name: "longest task while 300 files upload", value: longest, unit: "ms", atMost: 50 },
  ];
}

async function longestTaskOfUpload(page: Page): Promise<number> {
  await page.getByRole("button", { name: "Add documents" }).click();
  // Names that are there from an earlier run would be asked about.
  const run = Date.now();
  const names = Array.from({ length: FILES }, (_, number) => `${run}_${nameOf(number)}`);
  // A DataTransfer exists only in the browser, so it is built there and kept as a handle for the
  // drop.
  const dataTransfer = await page.evaluateHandle((names) => {
    const dropped = new DataTransfer();
    // Four characters a file: the number of files makes the load, not their size.
    for (const name of names) dropped.items.add(new File(["%PDF"], name));
    return dropped;
  }, names);
  // The app still loads the screens that nobody has opened yet.
  await page.waitForLoadState("networkidle");
  // Started this late, so that the work of loading other screens is not counted.
  const tasks = await watchLongTasks(page);
  // Looking into the page meanwhile would keep it busy.
  let sent = 0;
  // Listens before the drop, or the first uploads could finish unnoticed. Each finished POST of
  // the page counts, whatever it is for. A request that fails on the network does not, and then
  // the 300 are not reached.
  const allSent = new Promise<void>((resolve) => {
    page.on("requestfinished", (request) => {
      if (request.method() === "POST" && ++sent === FILES) resolve();
    });
  });
  await page.locator(".drop-box").dispatchEvent("drop", { dataTransfer });
  await allSent;
  // Leaves time for what the app still does after the last answer.
  await page.waitForTimeout(2000);
  return Math.max(0, ...(await tasks.jsonValue()));
}
