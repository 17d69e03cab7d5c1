import type { Page } from "playwright-core";
import type { DemoUser } from "../../demo/user/users";
import type { Figure } from "./bench";
import { callPart } from "./call-part";
import { openScreen } from "./open-screen";
import { slowDown } from "./slow-down";
import { slowestFrame } from "./slowest-frame";
import { watchLetters } from "./watch-letters";

const DIRECTORY = "#/userdirectory";
const PERSON = "[role=listitem]";

export const openDirectory = (page: Page) => openPeople(page, DIRECTORY, PERSON);

/** Until everybody is stored. */
export async function openPeople(page: Page, list: string, row: string): Promise<void> {
  await openScreen(page, list, row);
  await page.getByText(/\(3\d{3}\D/).waitFor();
  await page.waitForTimeout(1000);
}

/** The directory of a large company, for somebody who has opened it before. */
export async function measureDirectory(page: Page): Promise<Figure[]> {
  const open = await openScreen(page, DIRECTORY, PERSON);
  // Meanwhile the answer of the back end is taken over.
  await page.waitForTimeout(3000);
  const [firstLetter, ...letters] = await typeIntoSearch(page, "muller");
  const frame = await slowestFrame(page);
  return [
    { name: "directory opened from stored data", value: open, unit: "ms", atMost: 300 },
    { name: "first letter typed into its search", value: firstLetter!, unit: "ms", atMost: 50 },
    { name: "slowest letter after it", value: Math.max(...letters), unit: "ms", atMost: 50 },
    { name: "longest frame while it is scrolled", value: frame, unit: "ms", atMost: 50 },
  ];
}

/** Somebody who looks up many people. */
export async function measureProfiles(page: Page): Promise<Figure[]> {
  await slowDown(page, 1);
  await openScreen(page, DIRECTORY, PERSON);
  const kept = await memoryKept(page);
  return [{ name: "memory kept by fifty profiles", value: kept, unit: "%", atMost: 10 }];
}

/** Without the rest of the app, which tells nobody when it refreshes people. */
export async function measureRefresh(
  page: Page,
  address: string,
  people: DemoUser[],
): Promise<Figure[]> {
  await page.goto(address);
  const refresh = await callPart(page, "people", "refresh", people);
  return [{ name: "30 refreshed people taken over", value: refresh, unit: "ms", atMost: 20 }];
}

/** Answers for each letter how long it takes until the page is drawn with it, and with the first it finds. */
export async function typeIntoSearch(page: Page, text: string): Promise<number[]> {
  await page.getByLabel("Search users").click();
  const times = await watchLetters(page);
  for (const letter of text) {
    await page.keyboard.type(letter);
    // Meanwhile the back end is asked, too.
    await page.waitForTimeout(1000);
  }
  await page.getByRole("button", { name: "Reset search" }).click();
  return times.jsonValue();
}

/** Answers how much more memory is in use after fifty people's profiles were open. */
async function memoryKept(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  const used = async () => {
    await session.send("HeapProfiler.collectGarbage");
    return (await session.send("Runtime.getHeapUsage")).usedSize;
  };
  // What the browser compiles for the first ones stays, and belongs to no profile.
  await openProfiles(page, 10);
  const before = await used();
  await openProfiles(page, 50);
  return ((await used()) / before - 1) * 100;
}

async function openProfiles(page: Page, count: number): Promise<void> {
  for (let opened = 0; opened < count; opened++) {
    await page.mouse.wheel(0, 64);
    // Rows are drawn above the screen, too.
    await page.getByRole("listitem").nth(10).getByRole("button").first().click();
    const profile = page.getByRole("dialog");
    await profile.getByText("Surname").waitFor();
    await profile.getByRole("button", { name: "Close" }).click();
    await profile.waitFor({ state: "detached" });
  }
}
