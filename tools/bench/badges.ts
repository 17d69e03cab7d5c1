import type { Page } from "playwright-core";
import { badgesOf } from "../../demo/badge/badges";
import type { World } from "../../demo/world";
import type { Figure } from "./bench";
import { callPart } from "./call-part";
import { drawnAfterClick } from "./drawn-after-click";

/** Without the rest of the app: an answer of the demo is smaller. */
export async function measureBadges(page: Page, address: string): Promise<Figure[]> {
  await page.goto(address);
  const task = await callPart(page, "badges", "takeOver");
  return [
    { name: "longest task while 400 places get badges", value: task, unit: "ms", atMost: 50 },
  ];
}

/** Lets the person who is measured have a thousand notifications. */
export function fillNotifications(world: World): void {
  const anna = world.users.find(({ username }) => username.startsWith("anna@"))!;
  for (let count = 0; count < 1000; count++) {
    const news = { type: "messageNew", topType: "group", topId: "g1", id: `n${count}` } as const;
    badgesOf(world).raise(news, "u1", [anna.id]);
  }
}

export async function measureNotifications(page: Page): Promise<Figure[]> {
  // The list is loaded when the first screen has had its turn.
  await page.locator("#home-sidemenu-right li").nth(19).waitFor({ state: "attached" });
  await page.waitForTimeout(1000);
  const open = await drawnAfterClick(page.locator("#header-notification-center-button"));
  return [{ name: "1,000 notifications opened", value: open, unit: "ms", atMost: 150 }];
}
