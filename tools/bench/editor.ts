import fastify from "fastify";
import type { Page } from "playwright-core";
import { build } from "vite";
import { serveBuild } from "../serve-build";
import type { Figure } from "./bench";

const FOLDER = "node_modules/.bench-editor";
const PARAGRAPH = `<p>Since Monday <strong>14 pallets</strong> stand in the yard. ${"Call the haulier before eleven. ".repeat(15)}</p>`;
const LIST = "<ul><li>Keep gate 4 free</li><li>Lock gate 2</li></ul>";
const PAGES = `<h2>Morning</h2>${PARAGRAPH.repeat(5)}${LIST}`.repeat(20);

interface EditorsPage {
  openEditor(content: string): Promise<number>;
  letters: number[];
}

/** Serves the page of the editors as it would be built, since they are loaded with it. */
export async function serveEditors() {
  await build({
    logLevel: "warn",
    build: { outDir: FOLDER, rolldownOptions: { input: "tools/bench/editor/index.html" } },
  });
  const server = fastify();
  await serveBuild(server, FOLDER);
  const address = await server.listen({ port: 0, host: "127.0.0.1" });
  return { address, close: () => server.close() };
}

export async function measureEditor(page: Page, address: string): Promise<Figure[]> {
  const open = (content: string) =>
    page.evaluate((text) => (window as unknown as EditorsPage).openEditor(text), content);

  await page.goto(`${address}/tools/bench/editor/index.html`);
  await page.waitForFunction(() => "openEditor" in window);
  const first = await open(LIST);
  const second = await open(LIST);
  await open(PAGES);
  await page.waitForTimeout(1000);
  for (const letter of "Call the haulier today") await page.keyboard.press(letter, { delay: 100 });
  const letters = await page.evaluate(() => (window as unknown as EditorsPage).letters);
  await page.context().close();
  const middle = letters.sort((a, b) => a - b)[Math.floor(letters.length / 2)]!;
  return [
    { name: "first editor of a visit", value: first, unit: "ms", atMost: 400 },
    { name: "each further editor", value: second, unit: "ms", atMost: 150 },
    { name: "a letter written in 20 pages", value: middle, unit: "ms", atMost: 50 },
  ];
}
