import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

test("the menu lies over the page until it is locked open, which stays after a reload", async () => {
  const page = await app.visitAs("Anna");
  const menu = page.getByRole("navigation", { name: "Main menu" });
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "Keep menu open" }).click();
  await page.reload();
  await menu.getByRole("button", { name: "User Directory" }).click();
  await page.waitForURL(/#\/userdirectory/);
  expect(await menu.isVisible()).toBe(true);

  // A narrow window has no room beside the page.
  await page.setViewportSize({ width: 1130, height: 800 });
  await menu.waitFor({ state: "hidden" });
  await page.getByRole("button", { name: "Open menu" }).click();
  await menu.waitFor();
  await page.keyboard.press("Escape");
  await menu.waitFor({ state: "hidden" });
});

test("people go back and forward through the places where they have been", async () => {
  const page = await app.visitAs("Anna");
  const back = page.getByRole("button", { name: "Go back" });
  const forward = page.getByRole("button", { name: "Go forward" });
  expect([await back.isEnabled(), await forward.isEnabled()]).toEqual([false, false]);

  await page.getByText("User", { exact: true }).click();
  await page.waitForURL(/#\/userdirectory/);
  await back.click();
  await page.waitForURL(/#\/dashboard/);
  await forward.click();
  await page.waitForURL(/#\/userdirectory/);
});

test("only administrators see the way to the administration", async () => {
  for (const [name, count] of [
    ["Anna", 0],
    ["Ada", 1],
  ] as const) {
    const page = await app.visitAs(name);
    await page.getByRole("button", { name: "Open menu" }).click();
    await page.getByRole("button", { name: "User Directory" }).waitFor();
    expect(await page.getByRole("button", { name: "Administration" }).count()).toBe(count);
  }
});
