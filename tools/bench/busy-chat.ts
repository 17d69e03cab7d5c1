/*
 * Puts load on chats in two ways, through a browser page and through the demo data, which changes
 * in this process. One measurement writes a burst of messages into an open group and then scrolls
 * back through the same chat. The other opens one group after another and compares the page's heap
 * after the first with that after the last.
 */
import type { CDPSession, Page } from "playwright-core";
import { groupsOf } from "../../demo/group/groups";
import { messagesOf } from "../../demo/message/messages";
import type { World } from "../../demo/world";
import type { Figure } from "./bench";
import { openScreen } from "./open-screen";
import { slowDown } from "./slow-down";
import { slowestFrameOf } from "./slowest-frame";
import { watchLongTasks } from "./watch-long-tasks";

const SCROLLED = 500;
/** So many older messages come at once. */
const PAGE = 25;
/**
 * Over four seconds this makes 200 messages, 1000 / 50 = 20 ms apart. A timer may come late, so
 * the real rate is at most this one.
 */
const A_SECOND = 50;
const SECONDS = 4;
const OPENED = 30;

/** A group in which hundreds of people write. */
export async function measureBusyChat(page: Page, world: World): Promise<Figure[]> {
  const group = groupsOf(world).named("Christmas party 2026", [])!;
  await openChat(page, group.id);
  await page.waitForTimeout(2000);
  const tasks = await watchLongTasks(page);
  await writeMuch(world, group.id);
  // Without a long task the list is empty, and Math.max without the 0 would answer -Infinity.
  const arriving = Math.max(0, ...(await tasks.jsonValue()));
  const scrolling = await slowestFrameOf(page, () => scrollBack(page));
  return [
    {
      name: "longest task while 50 messages a second come",
      value: arriving,
      unit: "ms",
      atMost: 50,
    },
    { name: "longest frame of 500 messages scrolled", value: scrolling, unit: "ms", atMost: 50 },
  ];
}

/** A day on which somebody looks into thirty groups. */
export async function measureManyChats(page: Page, world: World): Promise<Figure[]> {
  const growth = await growthWhileOpening(page, world);
  return [{ name: "memory more after thirty groups", value: growth, unit: "%", atMost: 10 }];
}

const openChat = (page: Page, groupId: string) =>
  openScreen(page, `#/group/messages?groupId=${groupId}`, ".message");

async function writeMuch(world: World, groupId: string): Promise<void> {
  const author = world.users.find(({ username }) => username.startsWith("kwame@"))!;
  for (let number = 0; number < A_SECOND * SECONDS; number++) {
    messagesOf(world).write(groupId, author, {
      content: `<p>The lift is free again: ${number}</p>`,
    });
    await new Promise((resolve) => setTimeout(resolve, 1000 / A_SECOND));
  }
}

/** As with a wheel, until so many messages have gone by. */
async function scrollBack(page: Page): Promise<void> {
  await page.mouse.move(700, 400);
  // A locator, or to ask for the ids of all, would take much time from the app.
  const present = await page.evaluate(() => document.getElementsByClassName("message").length);
  // Each page of older messages has another first one.
  const firstIds = new Set<string>();
  // The first id noted stands for what was there already, hence the minus one. With 50 messages
  // present it takes 19 different ids: 50 + 18 * 25 = 500. Nothing else ends the loop, so the
  // group needs that many messages.
  while (present + (firstIds.size - 1) * PAGE < SCROLLED) {
    await page.mouse.wheel(0, -300);
    await page.waitForTimeout(30);
    const first = () => document.querySelector<HTMLElement>(".message")!.dataset.id!;
    firstIds.add(await page.evaluate(first));
  }
}

async function growthWhileOpening(page: Page, world: World): Promise<number> {
  await slowDown(page, 1);
  const session = await page.context().newCDPSession(page);
  const kwame = world.users.find(({ username }) => username.startsWith("kwame@"))!;
  // The first group is opened before memory is read, so what a first chat loads does not count as
  // growth. At most 29 others follow.
  const [first, ...others] = groupsOf(world).of(kwame).slice(0, OPENED);
  await lookInto(page, first!.id);
  const before = await memoryOf(page, session);
  for (const { id } of others) await lookInto(page, id);
  // From 50 MB to 54 MB this answers 54 / 50 * 100 - 100 = 8.
  return ((await memoryOf(page, session)) / before) * 100 - 100;
}

async function lookInto(page: Page, groupId: string): Promise<void> {
  await openChat(page, groupId);
  await page.waitForTimeout(500);
  await page.evaluate(() => (location.hash = "#/dashboard"));
  // Messages left from this chat could pass for those of the next.
  await page.locator(".message").first().waitFor({ state: "detached" });
}

async function memoryOf(page: Page, session: CDPSession): Promise<number> {
  await page.waitForTimeout(1000);
  // Otherwise objects that nobody holds any more would count as memory in use.
  await session.send("HeapProfiler.collectGarbage");
  return (await session.send("Runtime.getHeapUsage")).usedSize;
}
