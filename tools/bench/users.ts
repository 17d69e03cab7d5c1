/*
 * Drives one page through user administration and the import of people, and turns the waits into
 * figures with limits. The list is opened and searched first. Then a workbook is written to disk
 * and chosen on the import screen, while the browser's long tasks are collected. The steps share
 * the page, so they have to run one after the other.
 */
import { mkdtemp, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import writeExcelFile from "write-excel-file/universal";
import type { DemoUser } from "../../demo/user/users";
import type { Figure } from "./bench";
import { openPeople, typeIntoSearch } from "./directory";
import { openScreen } from "./open-screen";
import { atFullSpeed } from "./slow-down";
import { watchLongTasks } from "./watch-long-tasks";

const LIST = "#/app-admin/user-administration";
const ROW = "tbody button";
const ROWS = 5000;

export const openUsers = (page: Page) => openPeople(page, LIST, ROW);

/** An administrator of a large company, who looks for somebody and imports the list of all. */
export async function measureUsers(page: Page, people: DemoUser[]): Promise<Figure[]> {
  // The time of this first screen is dropped: it only brings the app up, so that the figure below
  // is about changing screens.
  await atFullSpeed(page, async () => {
    await openScreen(page, "#/app-admin/dashboard", "main h1");
    await page.waitForTimeout(500);
  });
  const open = await openScreen(page, LIST, ROW);
  // Meanwhile the answer of the back end is taken over.
  await page.waitForTimeout(3000);
  const letters = await typeIntoSearch(page, "muller");
  // The argument is worked out first, so the sheet lies on disk before the import screen opens,
  // and writing it is not measured.
  const longest = await longestTaskOfReading(page, await makeSheet(people));
  return [
    { name: "user administration opened", value: open, unit: "ms", atMost: 250 },
    { name: "slowest letter of its search", value: Math.max(...letters), unit: "ms", atMost: 100 },
    {
      name: "longest task while 5,000 rows are read and matched",
      value: longest,
      unit: "ms",
      atMost: 100,
    },
  ];
}

/** From the chosen file to the columns with their fields. */
async function longestTaskOfReading(page: Page, file: string): Promise<number> {
  await openScreen(page, "#/app-admin/user-import/step-1", ".drop");
  // Listening begins before the click. The event may come while the click is still awaited, and a
  // later listener would miss it.
  const choosing = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Select Excel or CSV file" }).click();
  const chooser = await choosing;
  await page.waitForTimeout(1000);
  // Starts after the pause, so that opening the screen is not counted, and before the file is set,
  // so that reading it is.
  const tasks = await watchLongTasks(page);
  await chooser.setFiles(file);
  await page.getByText("Columns of the import file").waitFor();
  await page.waitForTimeout(500);
  // Without the 0, an empty list would give -Infinity. Tasks of 62 and 118 ms give 118; none at
  // all gives 0.
  return Math.max(0, ...(await tasks.jsonValue()));
}

/** Answers its path: bytes that are handed to the page take its time. */
async function makeSheet(people: DemoUser[]): Promise<string> {
  const head = ["Personnel number", "Given name", "Surname", "Email", "Job title", "Department"];
  const rows = people
    .slice(0, ROWS)
    .map((user) => [
      user.custom6,
      user.firstname,
      user.lastname,
      user.email,
      user.custom2,
      "Production; Sales",
    ]);
  // The header is a row of its own, so 5,000 people make 5,001 rows.
  const data = [head, ...rows].map((row) => row.map((value) => ({ value })));
  const sheet = await writeExcelFile([{ sheet: "People", data }]).toBlob();
  const file = join(await mkdtemp(join(tmpdir(), "bench-")), "people.xlsx");
  await writeFile(file, Buffer.from(await sheet.arrayBuffer()));
  return file;
}
