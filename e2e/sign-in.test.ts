import { expect, test } from "vitest";
import { signIn, useApp } from "./app";

const app = useApp();

test("a member signs in from the start page and is still signed in after a reload", async () => {
  const page = await app.visit();
  await page.getByRole("button", { name: "Log in" }).first().click();

  await signIn(page, "anna@corvane.example", "not the password");
  await page.getByText("Something seems to be wrong!").waitFor();
  await signIn(page, "anna@corvane.example");
  await page.waitForURL(/#\/dashboard/);

  await page.reload();
  await page.waitForURL(/#\/dashboard/);
  expect(await page.getByRole("dialog").count()).toBe(0);
});
