/*
 * Times the rich text editor on a bare page that offers openEditor and collects the letter times
 * itself. The first opening is kept apart from the second, as it includes what is loaded or
 * compiled once. Editors stay in the page, so the long text opens beside two short ones.
 */
import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { median } from "./median";

const PARAGRAPH = `<p>Since Monday <strong>14 pallets</strong> stand in the yard. ${"Call the haulier before eleven. ".repeat(15)}</p>`;
const LIST = "<ul><li>Keep gate 4 free</li><li>Lock gate 2</li></ul>";
/**
 * Twenty sections of five paragraphs each, so 100 paragraphs with 20 headings and 20 lists.
 */
const PAGES = `<h2>Morning</h2>${PARAGRAPH.repeat(5)}${LIST}`.repeat(20);

/**
 * Has to match by hand what the page puts on its window, since the casts below switch off any
 * check.
 */
interface EditorsPage {
  openEditor(content: string): Promise<number>;
  letters: number[];
}

export async function measureEditor(page: Page, address: string): Promise<Figure[]> {
  const open = (content: string) =>
    page.evaluate((text) => (window as unknown as EditorsPage).openEditor(text), content);

  await page.goto(address);
  // The page sets this only after its own asynchronous start, which may end later than the load
  // event.
  await page.waitForFunction(() => "openEditor" in window);
  const first = await open(LIST);
  const second = await open(LIST);
  await open(PAGES);
  await page.waitForTimeout(1000);
  // The keys go to whatever has the focus, which the newest editor takes as it opens. Each is held
  // for 100 ms, which keeps the letters apart.
  for (const letter of "Call the haulier today") await page.keyboard.press(letter, { delay: 100 });
  const letters = await page.evaluate(() => (window as unknown as EditorsPage).letters);
  return [
    { name: "first editor of a visit", value: first, unit: "ms", atMost: 400 },
    { name: "each further editor", value: second, unit: "ms", atMost: 150 },
    { name: "a letter written in 20 pages", value: median(letters), unit: "ms", atMost: 50 },
  ];
}
