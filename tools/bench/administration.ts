import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { openScreen } from "./open-screen";

const COLORS = ["#123456", "#654321", "#42b968", "#8d00e8", "#1f6f5c"];

/** For an administrator who has seen these pages before. */
export async function measureAdministration(page: Page): Promise<Figure[]> {
  await openScreen(page, "#/app-admin/statistics-collaboration", ".tile b");
  // Whoever chooses has looked at the figures first.
  await page.waitForTimeout(1000);
  await choosePeriod(page, "Last 7 days");
  const quarter = await choosePeriod(page, "Last 90 days");
  const month = await choosePeriod(page, "Last 30 days");

  await openScreen(page, "#/app-admin/configuration-design", "[aria-label='Primary Color']");
  await page.waitForTimeout(1000);
  const colored = await page.evaluate(async (colors) => {
    const field = document.querySelector<HTMLInputElement>("[aria-label='Primary Color']")!;
    const times: number[] = [];
    for (const color of colors) {
      const start = performance.now();
      field.value = color;
      field.dispatchEvent(new Event("input", { bubbles: true }));
      await new Promise(requestAnimationFrame);
      const { port1, port2 } = new MessageChannel();
      const drawn = new Promise((resolve) => (port2.onmessage = resolve));
      port1.postMessage(undefined);
      await drawn;
      times.push(performance.now() - start);
      await new Promise((resolve) => setTimeout(resolve, 500));
    }
    return Math.max(...times);
  }, COLORS);
  return [
    { name: "figures of 90 days", value: quarter, unit: "ms", atMost: 300 },
    { name: "figures of another period", value: month, unit: "ms", atMost: 150 },
    { name: "a new colour in the whole app", value: colored, unit: "ms", atMost: 100 },
  ];
}

/** Answers how long it takes until the figures and charts of the page are those of the period. */
async function choosePeriod(page: Page, name: string): Promise<number> {
  await page.locator(".period").click();
  const choice = page.getByRole("menuitemradio", { name });
  await choice.waitFor();
  // The menu comes and goes in a moment of its own.
  await page.waitForTimeout(500);
  const time = await choice.evaluate(async (button: HTMLElement) => {
    // New messages: there are more in every longer period.
    const messages = [...document.querySelectorAll(".tile b")].at(-3)!;
    const before = messages.textContent;
    const start = performance.now();
    button.click();
    do await new Promise(requestAnimationFrame);
    while (messages.textContent === before);
    const { port1, port2 } = new MessageChannel();
    const drawn = new Promise((resolve) => (port2.onmessage = resolve));
    port1.postMessage(undefined);
    await drawn;
    return performance.now() - start;
  });
  await page.waitForTimeout(1000);
  return time;
}
