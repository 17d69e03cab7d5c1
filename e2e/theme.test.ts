/*
 * Checks in a browser that the stored look and the colour scheme of the system reach the page, and
 * that a phone screen holds it. Each test opens a page of its own through the shared app and waits
 * for a sign of the finished state. It then reads styles and sizes inside the page, because these
 * are what a person really sees.
 */
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

test("a person who has chosen the dark look never sees a white page, on a bright system too", async () => {
  const page = await app.visit("", { colorScheme: "light" });
  // The setting is stored as JSON, so the inner quotes belong to the value.
  await page.evaluate(() => localStorage.setItem("vl-appTheme", '"DARK"'));
  await page.reload();
  await page.locator("body.dark-mode.body--dark").waitFor();

  // Without its script the page stays as it is painted first.
  await page.route("**/*.js", (route) => route.abort());
  await page.reload();
  const ground = () => getComputedStyle(document.body).backgroundColor;
  // Nothing but the first picture stands in the root, which shows that the app has not started and
  // the colour below is not its work.
  expect(await page.locator("#app > :not(.first-picture)").count()).toBe(0);
  expect(await page.evaluate(ground)).toBe("rgb(22, 24, 26)");
});

test("without a choice the look follows the system at once", async () => {
  const page = await app.visit("", { colorScheme: "light" });
  await page.locator(".public-start").waitFor();
  // Reads the inline style of the root element. A colour that comes from a style sheet would give
  // an empty text here.
  const primary = () =>
    document.documentElement.style.getPropertyValue("--theme-primary-color").trim();
  expect(await page.evaluate(primary)).toBe("#1f6f5c");
  await page.emulateMedia({ colorScheme: "dark" });
  await page.locator("body.dark-mode").waitFor();
  expect(await page.evaluate(primary)).not.toBe("#1f6f5c");
});

test("on a phone nothing is wider than the screen, and what is tapped is large enough", async () => {
  const page = await app.visit("", { width: 360, locale: "de-DE" });
  await page.getByRole("button", { name: "Anmelden" }).first().click();
  await page.getByRole("dialog").waitFor();
  const sizes = await page.evaluate(() => ({
    overflow: document.documentElement.scrollWidth - innerWidth,
    lowest: Math.min(
      ...[...document.querySelectorAll("[role=dialog] .q-btn:not(.q-btn--dense)")].map((button) =>
        Math.round(button.getBoundingClientRect().height),
      ),
    ),
  }));
  // Without a matching button the lowest height would be Infinity, so an empty dialog fails too.
  expect(sizes).toEqual({ overflow: 0, lowest: 44 });
});
