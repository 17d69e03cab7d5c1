/*
 * Works in the calendars as an administrator: makes a calendar, changes one day of a series, and
 * saves such a change while some of the requests fail. The tests share one demo company, so the
 * last one meets a series of which a day may already bear another name, and takes the first that
 * is left.
 */
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("an administrator makes a calendar, and finds it in the menu", async () => {
  const page = await app.visitAs("ada");
  await page.getByRole("button", { name: "Open menu" }).click();
  const menu = page.getByRole("navigation", { name: "Main menu" });
  await menu.getByRole("button", { name: "Calendars" }).click();
  await menu.getByRole("button", { name: "New Calendar" }).click();

  const settings = page.getByRole("dialog", { name: "Add calendar" });
  await settings.getByRole("button", { name: "Save" }).click();
  // The empty title is refused first, and the dialog stays open for the second try.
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

test("one day of a series is changed, and the others stay", async () => {
  const page = await app.visitAs("ada");
  await go(page, "#/calendar");
  // The locator is looked up anew at each use, so first() means the first day that still bears the
  // old title.
  const days = page.getByRole("button", { name: /^Shift handover/ });
  await days.first().click();
  const card = page.getByRole("dialog", { name: "Shift handover" });
  await card.getByRole("button", { name: "Shift handover" }).click();

  const editor = page.getByRole("dialog", { name: "Edit Event" });
  await editor.getByRole("textbox").first().fill("Handover with cake");
  await editor.getByRole("button", { name: "Save" }).click();
  await page.getByText("Only this event").click();
  await editor.waitFor({ state: "detached" });
  await page.getByRole("button", { name: /^Handover with cake/ }).waitFor();
  // The changed day no longer matches, so a match here is another day of the series that has kept
  // its title.
  await days.first().waitFor();

  await days.first().dblclick();
  await editor.waitFor();
});

test("a day that stands twice since the line dropped is given up whatever is opened next", async () => {
  const page = await app.visitAs("ada");
  await go(page, "#/calendar");
  await page
    .getByRole("button", { name: /^Shift handover/ })
    .first()
    .dblclick();
  const editor = page.getByRole("dialog", { name: "Edit Event" });
  await editor.getByRole("textbox").first().fill("Handover with tea");
  // Matches an address that ends in one entry, such as "/entry/a1", but not "/entry/a1/x" or one
  // with a query. Only such requests fail; others of the same save still get through.
  const series = /\/entry\/\w+$/;
  await page.route(series, (route) => route.abort());
  await editor.getByRole("button", { name: "Save" }).click();
  await page.getByText("Only this event").click();
  await editor.waitFor({ state: "detached" });

  let isGivenUp = false;
  // An aborted request ends in "requestfailed" and does not count here. The listener stands before
  // the route is lifted, so that no success is missed, and ||= keeps the first one.
  page.on("requestfinished", (request) => (isGivenUp ||= series.test(request.url())));
  await page.unroute(series);
  await go(page, "#/tasks");
  // The clock is replaced before the reload, so that the timers of the freshly loaded app already
  // run on it.
  await page.clock.install();
  await page.reload();
  await page.getByRole("button", { name: "Create task" }).waitFor();
  const waitLonger = async () => {
    // Each round of the poll moves the page's time on by 20 seconds and fires what falls due,
    // without waiting that long.
    await page.clock.runFor(20_000);
    return isGivenUp;
  };
  await expect.poll(waitLonger).toBe(true);
});
