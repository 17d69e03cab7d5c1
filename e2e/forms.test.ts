import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

test("a form that is filled in without a line loses no word, and is sent once", async () => {
  const page = await app.visitAs("Anna");
  const asked: string[] = [];
  page.on("request", (request) => {
    const [, path] = request.url().split("/flow/v1/form/");
    if (path && request.method() === "PUT") asked.push(path);
  });
  await page.locator(".waiting").first().waitFor();
  await page.evaluate(() => (location.hash = "#/favorites"));
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "Forms" }).click();
  await page.getByRole("link", { name: "Sick note" }).click();
  await page.getByRole("button", { name: "Fill out new form" }).click();

  const words = page.getByRole("textbox", { name: "What has to be taken over?" });
  await words.fill("The early shift");
  await page.getByText("Changes saved").waitFor();
  await page.context().setOffline(true);
  await words.fill("The early shift on Monday");
  await page.getByRole("radio", { name: "I am" }).check();
  await page.getByRole("button", { name: "Select date" }).first().click();
  await page.getByRole("button", { name: /24/ }).first().click();
  await page.context().setOffline(false);
  await page.getByText("Changes saved").waitFor();

  await page.reload();
  await page.getByRole("button", { name: "Fill out new form" }).click();
  await expect.poll(() => words.inputValue()).toBe("The early shift on Monday");
  asked.length = 0;
  await page.getByRole("button", { name: "Send form" }).dblclick();
  await page.getByText("In process").first().waitFor();
  expect(asked.filter((path) => path === "action")).toHaveLength(1);
  await page.getByText("Today").first().waitFor();
});
