/*
 * Tops the links up to a fixed number through requests, opens their screen and takes the slowest
 * frame while the first row is dragged. The requests run inside the page with the token from its
 * local storage, so somebody must be signed in there beforehand.
 */
import type { Page } from "playwright-core";
import type { Figure } from "./bench";
import { openScreen } from "./open-screen";
import { slowestFrameOf } from "./slowest-frame";

const MANY = 400;

/** For an administrator who puts a long list into order. */
export async function measureLists(page: Page): Promise<Figure[]> {
  await page.evaluate(async (many) => {
    const headers = {
      "content-type": "application/json",
      "x-auth-token": JSON.parse(localStorage["vl-auth_token"]),
    };
    const links = "service/content/v1/link";
    const { length } = await (await fetch(`${links}/admin`, { headers })).json();
    // With 3 links there, positions 4 to 400 are added; with 400 or more, none.
    for (let position = length + 1; position <= many; position++) {
      const body = JSON.stringify({
        position,
        names: { en: `Page ${position}` },
        urls: { en: `https://pages.example/${position}` },
        activeInInternalArea: true,
        readerRestriction: { userIds: [], userGroupIds: [] },
      });
      await fetch(links, { method: "POST", headers, body });
    }
  }, MANY);
  await openScreen(page, "#/app-admin/links", `li:nth-child(${MANY}) .handle`);
  const handle = (await page.locator(".handle").first().boundingBox())!;
  const [x, y] = [handle.x + handle.width / 2, handle.y + handle.height / 2];
  const slowest = await slowestFrameOf(page, async () => {
    await page.mouse.move(x, y);
    await page.mouse.down();
    // Both ways go 10 pixels a step: 400 down in 40 steps, then 300 back in 30.
    await page.mouse.move(x, y + 400, { steps: 40 });
    await page.mouse.move(x, y + 100, { steps: 30 });
  });
  // The row is dropped after the frames are read, so the drop is not measured.
  await page.mouse.up();
  return [
    { name: "a frame while one of 400 rows is dragged", value: slowest, unit: "ms", atMost: 50 },
  ];
}
