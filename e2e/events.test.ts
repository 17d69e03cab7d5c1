/*
 * Follows an event poll through two browsers: Tom proposes two dates and publishes, Anna votes,
 * Tom settles on a date, and Anna finds the event in her calendar. The two pages take turns, and
 * each turn needs the result of the one before. The proposed days lie in the next month, so they
 * are in the future on whatever day the test runs, and the calendar has to be moved on by one
 * month at the end.
 */
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("a poll goes from the idea to the date in everybody's calendar", async () => {
  const [tom, anna] = await Promise.all([app.visitAs("Tom"), app.visitAs("Anna")]);
  await go(tom, "#/group/events?groupId=g1");
  await tom.getByRole("button", { name: "Create Event" }).click();
  await tom.getByText("Create Event Poll").click();
  const editor = tom.getByRole("dialog", { name: "New Event Poll" });
  await editor.getByLabel("Event Title").fill("Barbecue");
  await editor.getByText("Propose date").click();
  const today = new Date();
  for (const days of [1, 2]) {
    // Gives the 13th and the 14th of the next month. In December the month becomes 12, which Date
    // turns into January of the following year.
    const day = new Date(today.getFullYear(), today.getMonth() + 1, 12 + days);
    // Turned once, before the first day; the second day is in the same month.
    if (days === 1) await tom.getByRole("button", { name: "Next month" }).click();
    // Builds the button's name in the British long form, such as "13 January" followed by the
    // year.
    const name = day.toLocaleDateString("en-GB", { dateStyle: "long" });
    await tom.getByRole("button", { name, exact: true }).click();
  }
  await tom.getByRole("button", { name: "Done" }).click();

  // Whoever types a time stays in its field, also after a second click.
  await editor.getByRole("button", { name: /13th/ }).click();
  await editor.getByRole("button", { name: "choose time" }).click();
  await editor.getByLabel("Hours").first().click();
  await editor.getByLabel("Hours").first().click();
  // Four digits in one go: 11 goes to the hours and 30 must move on to the minutes. The end
  // follows one hour later, at 12:30 PM.
  await tom.keyboard.type("1130");
  await editor.getByText("11:30 AM — 12:30 PM").waitFor();
  await editor.getByRole("button", { name: "Save & Publish" }).click();
  await tom.getByRole("button", { name: "Yes, publish" }).click();
  await editor.waitFor({ state: "detached" });

  await go(anna, "#/group/events?groupId=g1");
  await anna.getByRole("button", { name: "Barbecue" }).click();
  await anna.getByRole("button", { name: "Vote", exact: true }).click();
  await anna.getByRole("button", { name: /13th.*No response/ }).click();
  await anna.getByRole("button", { name: "Save Votes" }).click();
  await anna.getByText("2 / 7").waitFor();

  await tom.getByRole("button", { name: "Barbecue" }).click();
  await tom.getByText("2 / 7").waitFor();
  await tom.getByRole("button", { name: "Finalize Event Poll" }).click();
  await tom.getByRole("radio").first().click();
  await tom.getByRole("button", { name: "Save Selection" }).click();
  // The button in the question has the same name as the one that opened this step, so the search
  // is narrowed to the question.
  await tom.getByRole("alertdialog").getByRole("button", { name: "Finalize Event Poll" }).click();

  // What she looks at has become an event, to which she has said yes, and stands in her calendar.
  await anna.getByRole("dialog").getByRole("button", { name: "Change" }).waitFor();
  await anna.keyboard.press("Escape");
  await go(anna, "#/calendar");
  await anna.getByRole("button", { name: "Next", exact: true }).click();
  await anna.getByRole("button", { name: /^Barbecue/ }).waitFor();
  // Two dates were proposed, but one event may remain. The count doesn't wait and therefore comes
  // after the entry has appeared.
  expect(await anna.getByRole("button", { name: /^Barbecue/ }).count()).toBe(1);
});
