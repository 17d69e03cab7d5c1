import { test } from "vitest";
import { useApp } from "./app";

const app = useApp();

test("an administrator makes a calendar, and finds it in the menu", async () => {
  const page = await app.visitAs("ada");
  await page.getByRole("button", { name: "Open menu" }).click();
  const menu = page.getByRole("navigation", { name: "Main menu" });
  await menu.getByRole("button", { name: "Calendars" }).click();
  await menu.getByRole("button", { name: "New Calendar" }).click();

  const settings = page.getByRole("dialog", { name: "Add calendar" });
  await settings.getByRole("button", { name: "Save" }).click();
  await settings.getByText("This field must be filled.").waitFor();
  await settings.getByLabel("Title", { exact: true }).fill("Tides");
  await settings.getByRole("button", { name: "Save" }).click();
  // Only its owner would see it.
  const question = page.getByRole("alertdialog");
  await question.getByRole("button").last().click();
  await settings.waitFor({ state: "detached" });

  await page.getByRole("button", { name: "Open menu" }).click();
  await menu.getByRole("button", { name: "Tides" }).click();
  await page.getByRole("heading", { name: "Tides" }).waitFor();
});
