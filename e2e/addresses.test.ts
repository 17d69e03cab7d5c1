/*
 * Drives the app in a browser and checks where addresses lead: to the screen they name, to another
 * one where they are not allowed or unknown, and to the right place on going back. The tests enter
 * addresses while the app runs, or open pages with them, then wait for the URL or a text to show
 * that the app has settled. Some of them also look at the browser's history or at what the app has
 * stored.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, readStored, useApp } from "./app";

const app = useApp();

test.each([
  { address: "#/dashboard", leadsTo: /#\/public\/start/, says: "Not signed in" },
  { address: "#/no/such/path", leadsTo: /#\/public\/start/, says: "URL not found" },
  { address: "#/start?tenantKey=other", leadsTo: /\?tenantKey=corvane/ },
  {
    address: "#/publiclink?channelId=42&articleId=7",
    leadsTo: /#\/public\/overview\/42\?articleId=7/,
  },
  { address: "#/publiclink", leadsTo: /#\/public\/start/ },
  { address: "#access_token=secret&state=1", leadsTo: /#\/public\/start/ },
])("signed out, $address leads to a screen that is open to all", async (link) => {
  const page = await app.visit(link.address);
  await page.waitForURL(link.leadsTo);
  // Where no message is expected, the address has to be led elsewhere without being called
  // unknown.
  if (link.says) await page.getByText(link.says).waitFor();
  else expect(await page.getByText("URL not found").count()).toBe(0);
});

test("an address that is entered before the first screen has arrived leads to its own", async () => {
  const page = await app.visit("robots.txt");
  // The wait begins before the page is opened, or the request could be over before anybody
  // listens.
  const isAsked = page.waitForRequest("**/switch-*.js");
  // The request is neither answered nor passed on, so the script does not arrive and the first
  // screen stays on its way.
  await page.route("**/switch-*.js", () => undefined);
  await page.goto(`${app.address()}/#/switch`, { waitUntil: "commit" });
  await isAsked;
  await go(page, "#/public/start");
  await page.locator(".public-start").waitFor();
});

test("an invitation shows the company it comes from, unless there is none", async () => {
  const page = await app.visit("#/external/register?code=ABC123&tenantKey=lindqvist");
  await page.waitForFunction(() => document.title === "Lindqvist Bakery");

  const lost = await app.visit("#/external/register?code=ABC123&tenantKey=nobody");
  // Nothing on the page tells that a company was not found, so the title is read once the network
  // is quiet.
  await lost.waitForLoadState("networkidle");
  expect(await lost.title()).toBe("Corvane");
  await go(lost, "#/start?tenantKey=nobody");
  await lost.waitForURL(/\?tenantKey=corvane/);
});

test("signed in, no address leads out of what is one's own, and none catches who goes back", async () => {
  const page = await app.visitAs("Anna");
  await go(page, "#/map/3");
  for (const address of ["#/public/start", "#/app-admin/dashboard", "#/no/such/path"]) {
    await go(page, address);
    await page.waitForURL(/#\/dashboard/);
    // This reaches the map at once only if the refused address has left no entry in the history.
    // It also puts the page back for the next round.
    await page.goBack();
    await page.waitForURL(/#\/map\/3/);
  }
  await go(page, "#/edit_location?mapId=4&entryId=9");
  // The part in brackets rejects a URL that still has entryId after the map, so the wait ends only
  // when it is gone.
  await page.waitForURL(/#\/map\/4(?!.*entryId)/);
});

test("an address names its company from the start, and none that is entered early is lost", async () => {
  const page = await app.visitAs("Anna");
  await page.waitForURL(/#\/dashboard\?tenantKey=corvane$/);
  // The address is entered at different moments of the start, from the first sight of the home
  // screen to well after it.
  for (const delay of [0, 100, 300, 700]) {
    // From a blank page the next address loads the app anew; from the app itself only the part
    // after "#" would change.
    await page.goto("about:blank");
    await page.goto(`${app.address()}/#/dashboard`, { waitUntil: "commit" });
    await page.locator("#home-main").waitFor({ state: "attached" });
    await page.waitForTimeout(delay);
    const places = await page.evaluate(() => history.length);
    await go(page, "#/map/people");
    await page.getByRole("heading", { name: "Who works where" }).waitFor();
    // Brings the pauses to a second in all, so that a late step of the start which leads away
    // again would show.
    await page.waitForTimeout(1000 - delay);
    expect(new URL(page.url()).hash).toBe("#/map/people?tenantKey=corvane");
    // Exactly one entry more: the address neither replaced the dashboard nor was entered twice.
    expect(await page.evaluate(() => history.length)).toBe(places + 1);
  }
  await page.goBack();
  await page.waitForURL(/#\/dashboard\?tenantKey=corvane$/);
});

test("a link that names only an event leads to its group, or says that it is gone", async () => {
  const page = await app.visitAs("Tom");
  await go(page, "#/group/events?eventId=e1");
  // The address had no group, so the app has to find it from the event.
  await page.waitForURL(/groupId=g/);
  await page.getByRole("dialog").getByText("Stocktaking").waitFor();
  await page.keyboard.press("Escape");
  await go(page, "#/group/events?eventId=gone");
  await page.getByText("This event doesn’t exist anymore").waitFor();
  await page.waitForURL(/#\/dashboard/);
  // What was said there stays there.
  await go(page, "#/chats");
  // The message belongs to the dashboard and has to be gone on the next screen.
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
});

test("the places that were visited are there again after a reload, thirty at most", async () => {
  const page = await app.visitAs("Anna");
  const openChannel = async (turn: number) => {
    const id = channelAt(turn);
    await go(page, `#/publiclink?channelId=${id}`);
    await page.waitForURL(new RegExp(`#/content/${id}`), { waitUntil: "commit" });
  };
  for (let turn = 1; turn <= 32; turn++) await openChannel(turn);
  // Of 32 places the first two have dropped out. Turns 3 to 32 are thirty and begin with c1, as 3
  // % 3 is 0. Polling gives the app time to store them.
  await expect.poll(() => storedPlaces(page)).toEqual(range(3, 32).map(channelAt));
  await page.reload();
  await openChannel(33);
  // One more place after the reload pushes out turn 3, so the list begins with c2. Had the stored
  // places been lost, only the new one would be here.
  await expect.poll(() => storedPlaces(page)).toEqual(range(4, 33).map(channelAt));
});

async function storedPlaces(page: Page): Promise<string[]> {
  // Nothing stored yet counts as an empty list, so that polling can go on.
  const places = await readStored<{ id: string }[]>(page, "items", "navigationHistory");
  return places?.map(({ id }) => id) ?? [];
}

/** One after the other of three, so that the first of the stored ones is told from its neighbours. */
const channelAt = (turn: number) => ["c1", "c2", "c3"][turn % 3]!;

/**
 * Both ends are included: range(3, 32) has 30 numbers.
 */
function range(first: number, last: number): number[] {
  return Array.from({ length: last - first + 1 }, (_, index) => first + index);
}
