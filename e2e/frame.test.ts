/*
 * Drives the frame around the pages in a real browser: menu, way back and forward, keyboard focus,
 * administration, kept pages, touch gestures and the safe areas of a phone. The app object is set
 * up once for the module, and each test gets its own signed-in page from it. Steps mostly end in a
 * wait for an address, a visible element or a focused one, because the single reads that follow,
 * such as isVisible, count or boundingBox, do not retry.
 */
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import { go, openUserDirectory, useApp } from "./app";

const app = useApp();

test("the menu lies over the page until it is locked open, which stays after a reload", async () => {
  const page = await app.visitAs("Anna");
  const menu = page.getByRole("navigation", { name: "Main menu" });
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "Lock menu" }).click();
  await page.reload();
  // Nobody presses "Open menu" after the reload. The click can only succeed if the locked menu has
  // come back by itself.
  await menu.getByRole("button", { name: "User Directory" }).click();
  await page.waitForURL(/#\/userdirectory/);
  // The read comes after the change of address, so it also shows that going to another page leaves
  // the locked menu open.
  expect(await menu.isVisible()).toBe(true);

  // A narrow window has no room beside the page.
  await page.setViewportSize({ width: 1130, height: 800 });
  await menu.waitFor({ state: "hidden" });
  await page.getByRole("button", { name: "Open menu" }).click();
  await menu.waitFor();
  // Escape has to close the menu here although it was locked before: at this width it lies over
  // the page again.
  await page.keyboard.press("Escape");
  await menu.waitFor({ state: "hidden" });
});

test("people go back and forward through the places where they have been", async () => {
  const page = await app.visitAs("Anna");
  const back = page.getByRole("button", { name: "Go back" });
  const forward = page.getByRole("button", { name: "Go forward" });
  // Nothing has been visited yet, so there is no place on either side.
  expect([await back.isEnabled(), await forward.isEnabled()]).toEqual([false, false]);

  await openUserDirectory(page);
  await page.waitForURL(/#\/userdirectory/);
  await back.click();
  await page.waitForURL(/#\/dashboard/);
  await forward.click();
  await page.waitForURL(/#\/userdirectory/);

  // Not every way leads through the app's own buttons.
  await page.getByRole("link", { name: "To the homepage" }).click();
  await page.waitForURL(/#\/dashboard/);
  // The link has added a place, so the way so far is dashboard, directory, dashboard, and one step
  // back must be the directory.
  await back.click();
  await page.waitForURL(/#\/userdirectory/);
  await page.goBack();
  await page.waitForURL(/#\/dashboard/);
  // This step back was the browser's own, not the app's button. The button is polled because its
  // state may follow the address a little later.
  await expect.poll(() => forward.isEnabled()).toBe(false);
});

test("whoever uses the keyboard is never lost when the menu or the page changes", async () => {
  const page = await app.visitAs("Anna");
  // Focus and Enter keep the pointer out of the test. The exact name matters: "Back" would
  // otherwise also match "Go back", and a locator that matches two elements throws.
  const press = async (name: string) => {
    await page.getByRole("button", { name, exact: true }).focus();
    await page.keyboard.press("Enter");
  };
  await press("Open menu");
  await press("Lock menu");
  // With :focus in the selector, the wait ends only when the focus has arrived there. The button
  // that was pressed gives way to its counterpart, which must take over the focus.
  await page.locator("#unlockMenu:focus").waitFor();
  await press("Close menu");
  // Closing the menu takes the focused button away, so the focus has to move to the button that
  // opens the menu.
  await page.locator("#header-burger-button:focus").waitFor();
  await page.getByRole("navigation", { name: "Main menu" }).waitFor({ state: "hidden" });

  await go(page, "#/chats");
  await page.getByRole("heading", { name: "Chats & Groups", level: 1 }).waitFor();
  await press("Shipping Hamburg");
  await page.getByRole("textbox", { name: "Send a message" }).waitFor();
  await press("Back");
  // Coming back from the conversation, the focus must be on the entry that led into it, not at the
  // top of the page.
  await page.locator("main button:focus", { hasText: "Shipping Hamburg" }).waitFor();
  // A click counts also on what only looks out below the bars: nothing moves beneath the pointer.
  const more = page.getByRole("main").getByRole("button", { name: "More options" }).nth(2);
  const { height } = (await page.locator(".vl-masthead").boundingBox())!;
  // Scrolls until only the lowest 12 pixels of the button look out below the masthead. With a
  // masthead of 64 and a button ending at 500, it scrolls by 500 - 64 - 12 = 424, and the button
  // then ends at 76.
  await more.evaluate((at, y) => scrollBy(0, at.getBoundingClientRect().bottom - y - 12), height);
  // Clicks by raw coordinates in the middle of that strip, 6 of its 12 pixels down. A click
  // through the locator could scroll the button into view first and hide the very case that is
  // tested.
  await page.mouse.click((await more.boundingBox())!.x + 20, height + 6);
  await page.getByRole("menu").waitFor();
  await page.keyboard.press("Escape");
  await page.locator("main button:focus").waitFor();
  // Who scrolls on, and comes back from another window, is where they were.
  await page.setViewportSize({ width: 1280, height: 500 });
  // Scrolling, the repeated focus event and both readings happen in one call. The event stands for
  // a window that gets its focus back while the focused button is above the visible part. A
  // handler that brings the button into view at that moment would make "found" differ from "left".
  const places = await page.evaluate(() => {
    scrollBy(0, 200);
    const { activeElement, documentElement } = document;
    const left = documentElement.scrollTop;
    activeElement!.dispatchEvent(new FocusEvent("focusin", { bubbles: true }));
    const { bottom } = activeElement!.getBoundingClientRect();
    return { left, found: documentElement.scrollTop, isOutOfSight: bottom < 0 };
  });
  // The position is compared with itself as read before the event, so no fixed number of pixels is
  // assumed. That the button is out of sight is checked too, or the test would prove nothing.
  expect(places).toEqual({ left: places.left, found: places.left, isOutOfSight: true });
  await press("To the content");
  const heading = page.getByRole("heading", { name: "Chats & Groups", level: 1 });
  expect((await heading.boundingBox())!.y, "It is below the bars").toBeGreaterThan(height);
  await page.setViewportSize({ width: 1280, height: 800 });

  await go(page, "#/tasks/l1");
  // Pressing on a locator focuses it first, which gives the walk a known start. The loop then goes
  // 60 steps further backwards, and the element it ends on must not be hidden under the bars.
  await page.locator(".day__make button").press("Shift+Tab");
  for (let step = 0; step < 60; step++) await page.keyboard.press("Shift+Tab");
  const top = await page.evaluate(() => document.activeElement!.getBoundingClientRect().top);
  expect(top, "It is below the bars").toBeGreaterThan(100);
});

test("only administrators see the way to the administration", async () => {
  for (const [name, count] of [
    ["Anna", 0],
    ["Ada", 1],
  ] as const) {
    const page = await app.visitAs(name);
    await page.getByRole("button", { name: "Open menu" }).click();
    // Waits for an entry that both people have. A count does not wait, so 0 could otherwise mean
    // only that the menu is not drawn yet.
    await page.getByRole("button", { name: "User Directory" }).waitFor();
    expect(await page.getByRole("button", { name: "Administration" }).count()).toBe(count);
  }
});

test("the way back leads into the administration and out again", async () => {
  const page = await app.visitAs("Ada");
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "Administration" }).click();
  await page.waitForURL(/#\/app-admin/);
  // Its menu opens by itself, whichever way somebody comes.
  const menu = page.getByRole("navigation", { name: "Main menu" });
  const exit = page.getByRole("banner").getByRole("button", { name: "Exit Administration" });
  await menu.waitFor();
  await page.keyboard.press("Escape");
  await exit.click();
  await page.waitForURL(/#\/dashboard/);
  // Leaving has not removed the administration from the way back: one step enters it again, and
  // both the menu and the exit must work a second time.
  await page.getByRole("button", { name: "Go back" }).click();
  await page.waitForURL(/#\/app-admin/);
  await menu.waitFor();
  await page.keyboard.press("Escape");
  await exit.click();
  await page.waitForURL(/#\/dashboard/);
});

test("a page is shown again as it was left, until the memory is cleaned", async () => {
  const page = await app.visitAs("Anna");
  // This wait also passes when there is no dialog at all.
  await page.getByRole("dialog").waitFor({ state: "hidden" });
  const position = () => page.evaluate(() => scrollY);
  const main = page.getByRole("main");
  await main.evaluate((element) => {
    // The height is written by hand onto the live element and the app knows nothing of it. It
    // makes the page long enough to scroll to 900, and serves later as a mark that the same
    // element is shown again.
    element.style.height = "3000px";
    scrollTo(0, 900);
  });

  await openUserDirectory(page);
  // A page that is opened anew starts at the top and does not inherit the 900 of the one before.
  await expect.poll(position).toBe(0);
  await page.getByRole("button", { name: "Go back" }).click();
  await expect.poll(position).toBe(900);

  await page.getByRole("button", { name: "My Space" }).click();
  await page.getByRole("button", { name: "My Settings" }).click();
  await page.locator("#mysettings-clear-local-data").click();
  // The locator looks the element up anew at each poll, so it reads whichever one stands there
  // after the clearing.
  await expect.poll(() => main.evaluate((element) => element.style.height)).toBe("");
});

test("on a phone the finger draws the menu in and the page down, whatever lies under it", async () => {
  const page = await app.visitAs("Anna", { width: 360, height: 740 });
  const menu = page.getByRole("navigation", { name: "Main menu" });
  await page.getByRole("button", { name: "Open menu" }).waitFor();
  // A session of the Chromium DevTools protocol sends raw touches, so a drag can be built from
  // single moves.
  const finger = await page.context().newCDPSession(page);
  await finger.send("Emulation.setTouchEmulationEnabled", { enabled: true });
  // Without an x the list of touch points is empty, which is how the protocol expects a touch to
  // end. An x of 0 would count as missing too.
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", x?: number, y = 400) =>
    finger.send("Input.dispatchTouchEvent", { type, touchPoints: x ? [{ x, y }] : [] });

  // The browser, which goes back by the same gesture, would do so the second time.
  for (let time = 1; time <= 2; time++) {
    await touch("touchStart", 20);
    // Eight moves, from 50 to 260 in steps of 30, after a start at 20 near the left edge.
    for (let x = 50; x <= 260; x += 30) await touch("touchMove", x);
    await touch("touchEnd");
    await menu.getByRole("button", { name: "My Space" }).waitFor();
    // At 350 of 360 pixels the click lands near the right edge, to put the menu away. It must be
    // hidden before the next round, or the second swipe would start with an open menu.
    await page.locator(".side-menu").click({ position: { x: 350, y: 400 } });
    await menu.waitFor({ state: "hidden" });
  }

  // Now that it starts on what has a touch screen.
  await page.reload();
  const post = page.getByRole("link", { name: "Forty sensors now read the wind" });
  const { x, y } = (await post.boundingBox())!;
  for (let down = 0; down <= 160; down += 20) {
    // The first round has down at 0, which is falsy and makes it the start of the touch; the eight
    // others, 20 to 160, are moves. The touch begins on a link on purpose, as links could catch
    // the gesture.
    await touch(down ? "touchMove" : "touchStart", x + 10, y + 10 + down);
  }
  const sign = page.locator("#home-main .q-pull-to-refresh__puller");
  // The sign is read while the finger is still down; lifting it first would end the pull.
  await expect.poll(() => sign.evaluate(({ style }) => style.opacity)).toBe("1");
  await touch("touchEnd");
});

test("on a phone that lies on its side, the notch and the home bar cover nothing", async () => {
  const page = await app.visitAs("Ada", { width: 844, height: 390, phone: "ios" });
  const phone = await page.context().newCDPSession(page);
  await phone.send("Emulation.setSafeAreaInsetsOverride", {
    insets: { left: 47, right: 47, bottom: 21 },
  });
  const expectInView = async (...controls: Locator[]) => {
    for (const control of controls) {
      const { x, y, width, height } = (await control.boundingBox())!;
      // With insets of 47, 47 and 21, a control must lie between 47 and 797 across and end at 369
      // or higher up. One at x 700 with a width of 90 ends at 790 and passes.
      expect(x).toBeGreaterThanOrEqual(47);
      expect(x + width).toBeLessThanOrEqual(844 - 47);
      expect(y + height).toBeLessThanOrEqual(390 - 21);
    }
  };
  const button = (name: string) => page.getByRole("button", { name, exact: true });

  await expectInView(page.getByText("My Space", { exact: true }));
  await button("Open menu").click();
  const start = page
    .getByRole("navigation", { name: "Main menu" })
    .getByRole("button", { name: "Start", exact: true });
  // Polled because the menu may still be moving in. Without a box the value is undefined, which
  // fails the comparison and leads to another try.
  await expect.poll(async () => (await start.boundingBox())?.x).toBeGreaterThanOrEqual(47);
  await expectInView(start, button("Close menu"));
  await page.keyboard.press("Escape");

  await button("My Space").click();
  await button("My Profile").click();
  const copyLink = button("Copy profile link");
  await copyLink.scrollIntoViewIfNeeded();
  const dialog = page.getByRole("dialog", { name: "Berg, Ada" });
  // 1e5 is far more than the content is long, and the browser stops at the end. So the last button
  // is measured where it comes to rest.
  await dialog.locator(".vl-dialog__content").evaluate((content) => content.scrollTo(0, 1e5));
  await expectInView(
    dialog.getByRole("button", { name: "Close" }),
    dialog.getByRole("button", { name: "Edit", exact: true }),
    dialog.getByRole("button").last(),
  );
});
