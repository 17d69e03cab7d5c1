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
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "Forms", exact: true }).click();
  await page.getByRole("button", { name: "Sick note" }).click();
  const begin = page.getByRole("button", { name: "Fill out new form" });
  await begin.click();

  const words = page.getByRole("textbox", { name: "What has to be taken over?" });
  const saved = page.getByText("Changes saved");
  await words.fill("The early shift");
  await saved.waitFor();
  await page.context().setOffline(true);
  await words.fill("The early shift on Monday");
  await page.getByRole("radio", { name: "I am" }).check();
  await saved.waitFor({ state: "detached" });
  await page.context().setOffline(false);
  await saved.waitFor();

  await page.reload();
  await begin.click();
  await expect.poll(() => words.inputValue()).toBe("The early shift on Monday");
  const send = page.getByRole("button", { name: "Send form" });
  await send.click();
  const day = page.getByRole("button", { name: "First day (Required) Select date" });
  await expect.poll(() => day.evaluate((field) => field === document.activeElement)).toBe(true);
  await day.click();
  await page
    .getByRole("dialog", { name: "Choose a date" })
    .getByRole("button", { name: /^15 / })
    .click();
  await send.dblclick();
  await page.getByText("In process").first().waitFor();
  expect(asked.filter((path) => path === "action")).toHaveLength(1);
});
