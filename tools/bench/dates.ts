/*
 * Fills the demo world with dates and places, then times the screens that show them. The filling
 * has to come first, as the figures speak of a full calendar and map. Calendar and group events
 * are timed on their second opening, while the map is opened untimed and then dragged to find its
 * longest frame.
 */
import type { Page } from "playwright-core";
import { calendarsOf } from "../../demo/calendar/calendar";
import { mapsOf } from "../../demo/map/map";
import type { World } from "../../demo/world";
import type { Figure } from "./bench";
import { drawnAfterClick } from "./drawn-after-click";
import { openScreen } from "./open-screen";
import { slowestFrameOf } from "./slowest-frame";

const ENTRIES = 2000;
/**
 * These come on top of the 2,000 and take the first indexes, so index 0 to 59 repeat weekly and
 * the rest happen once.
 */
const SERIES = 60;
const PLACES = 500;
const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** A year full of dates, and a map full of places. */
export function fillDates(world: World): void {
  const admin = world.users.find((user) => user.admin)!;
  // Starting 180 days back puts today near the middle of the 365 days that are filled.
  const first = Date.now() - 180 * DAY;
  for (let index = 0; index < ENTRIES + SERIES; index++) {
    // 37 and 365 share no factor, so any 365 indexes in a row hit each day once, which leaves five
    // or six entries a day. Index 10 falls on day 370 % 365 = 5, one hour later than the start.
    const start = first + ((index * 37) % 365) * DAY + (index % 9) * HOUR;
    const entry = {
      typeId: "date",
      isAllDay: false,
      start: new Date(start).toISOString(),
      end: new Date(start + HOUR).toISOString(),
      names: { en: `Date ${index}` },
      recurring: index < SERIES ? { repeat: "weekly" as const, interval: 1 } : undefined,
    };
    calendarsOf(world).putEntry("company", entry as never, admin);
  }
  for (let index = 0; index < PLACES; index++) {
    // A grid of 25 latitudes by 20 longitudes, so no two places coincide. Index 26 lies at 47 + 1
    // / 3 and 6 + 1 / 2.
    const position = { latitude: 47 + (index % 25) / 3, longitude: 6 + Math.floor(index / 25) / 2 };
    const info = { title: `Place ${index}`, address: "Hamburg", ...position };
    const entry = { typeId: "gate", infos: { en: info } };
    mapsOf(world).putEntry("hamburg", entry as never, admin);
  }
}

/** For somebody who has seen these screens before. */
export async function measureDates(page: Page): Promise<Figure[]> {
  const month = await openAgain(page, "#/calendar", ".month .label");
  // Nobody turns the page in the moment in which it opens.
  await page.waitForTimeout(1000);
  const next = await drawnAfterClick(page.locator(".steps button:last-child"));
  const found = await page.evaluate(async () => {
    const field = document.querySelector<HTMLInputElement>(".calendar input[type=search]")!;
    field.value = "date 19";
    const start = performance.now();
    // Setting the value from a script fires no event, so the app has to be told by hand.
    field.dispatchEvent(new Event("input", { bubbles: true }));
    while (!document.querySelector(".found li")) await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });

  const events = await openAgain(page, "#/group/events?groupId=g1", ".events .vl-row");

  await openScreen(page, "#/map/hamburg", ".ground canvas");
  const frame = await slowestFrameOf(page, async () => {
    await page.mouse.move(900, 500);
    await page.mouse.down();
    // Small steps of 10 and 4 pixels, about one for each frame at 60 Hz, down to 510, 344.
    for (let turn = 0; turn < 40; turn++) {
      await page.mouse.move(900 - 10 * turn, 500 - 4 * turn);
      await page.waitForTimeout(16);
    }
    await page.mouse.up();
  });
  return [
    { name: "month of a calendar with 2,000 entries", value: month, unit: "ms", atMost: 400 },
    { name: "the next month", value: next, unit: "ms", atMost: 150 },
    { name: "search in that calendar", value: found, unit: "ms", atMost: 100 },
    { name: "events of a group", value: events, unit: "ms", atMost: 200 },
    { name: "longest frame of a moved map", value: frame, unit: "ms", atMost: 50 },
  ];
}

/**
 * Answers the time of the second opening only. The content must not occur in the user directory,
 * or the wait for it to go would not end.
 */
async function openAgain(page: Page, hash: string, content: string): Promise<number> {
  await openScreen(page, hash, content);
  await page.waitForTimeout(1000);
  await page.evaluate(() => (location.hash = "#/userdirectory"));
  await page.locator(content).first().waitFor({ state: "detached" });
  await page.waitForTimeout(500);
  return openScreen(page, hash, content);
}
