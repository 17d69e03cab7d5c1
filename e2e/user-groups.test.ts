/*
 * Plays the work of an administrator with profile fields and user groups, from the first click to
 * what others see of it. The first test needs two people at once: Ada makes a field, Anna fills it
 * in, and Ada then builds a group from the answer. The second one follows a group from a refused
 * deletion, through the place that uses it, to its removal. Each step waits for a visible result
 * before the next, since the later steps build on what was saved.
 */
import type { Locator, Page } from "playwright-core";
import { test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

/**
 * Dialogs can lie over one another and carry fields of the same label, such as Title. The last one
 * in the document is taken.
 */
const topmost = (page: Page): Locator => page.getByRole("dialog").last();

test("a new profile field is for those whom it concerns, and its values make a user group", async () => {
  // Both sign in before the field exists, so Anna's open app has to learn of it later.
  const [ada, anna] = await Promise.all(["Ada", "Anna"].map((name) => app.visitAs(name)));
  await go(ada!, "#/app-admin/user-profile-fields");
  await ada!.getByRole("button", { name: "Add profile field" }).click();
  await topmost(ada!).getByLabel("Title").fill("Licences");
  await topmost(ada!).getByLabel("Type").selectOption("multi-select");
  for (const value of ["Forklift", "Crane"]) {
    await ada!.getByRole("button", { name: "Add value" }).click();
    await ada!
      .getByRole("dialog", { name: "Add multi-select value" })
      .getByLabel("Title")
      .fill(value);
    await ada!.getByRole("button", { name: "Done" }).click();
    // The value has to be in the list before the next round opens the same dialog again.
    await ada!.getByRole("button", { name: value, exact: true }).waitFor();
  }
  // Names match in part unless they are exact, and "Save" would also find "Save Changes".
  await ada!.getByRole("button", { name: "Save", exact: true }).click();
  await ada!.getByRole("button", { name: "Save Changes" }).click();
  await ada!.getByRole("button", { name: "Licences", exact: true }).waitFor();

  // She has been signed in all the while.
  await anna!.goto(`${app.address()}/#/user-profile?userId=u3`);
  await anna!.getByRole("button", { name: "Edit", exact: true }).click();
  await anna!.getByRole("button", { name: "Licences" }).click();
  await anna!.getByRole("checkbox", { name: "Crane" }).click();
  await anna!.getByRole("button", { name: "Done" }).click();
  await anna!.getByRole("button", { name: "Save", exact: true }).click();
  // Waits until the answer is shown as saved. Otherwise Ada could count the members before Anna's
  // value has arrived.
  await topmost(anna!).getByText("Crane", { exact: true }).waitFor();

  await go(ada!, "#/app-admin/user-groups");
  await ada!.getByRole("button", { name: "Add user group" }).click();
  await topmost(ada!).getByLabel("Title").fill("Crane drivers");
  await ada!.getByRole("button", { name: "Activate dynamic selection" }).click();
  await ada!.getByRole("button", { name: "Licences" }).click();
  await ada!.getByRole("checkbox", { name: "Crane" }).click();
  await ada!.getByRole("button", { name: "Done" }).click();
  // Anna alone has ticked Crane in this test, hence one user.
  await ada!.getByText("1 users dynamically selected").waitFor();
});

test("a user group that is in use leads to where it is, and can go once it is taken out there", async () => {
  const page = await app.visitAs("Ada");
  await go(page, "#/app-admin/user-groups");
  await page.getByRole("button", { name: "Leadership team", exact: true }).click();
  // A locator looks for its element anew at each use, so this one serves for the refused attempt
  // and for the later one.
  const remove = page.getByRole("button", { name: "Delete user group" });
  await remove.click();
  await page.getByText("The user group is in use and cannot be deleted").waitFor();
  await page.getByRole("button", { name: "OK, got it!" }).click();

  await page.getByRole("button", { name: "Show usages of the user group" }).click();
  const usages = page.getByRole("dialog", { name: "Usages of the user group" });
  // The group is used by a channel of the same name. This button opens the channel, and inside it
  // the button of that name stands for the group.
  await usages.getByRole("button", { name: "Leadership team" }).click();
  const channel = page.getByRole("dialog", { name: "Leadership team" });
  await channel.getByRole("button", { name: "Leadership team" }).first().click();
  await page.getByText("Remove user group from list").click();
  await channel.getByRole("button", { name: "Save", exact: true }).click();
  // The list of usages has stayed open below the channel and has to notice the change by itself.
  await usages.getByText("This user group is not used").waitFor();
  await usages.getByRole("button", { name: "Close" }).click();
  await remove.click();
  await page.getByRole("button", { name: "Yes, Delete" }).click();
  // Another group has to be visible first. Waiting for something to be detached also succeeds
  // while the list is still empty.
  await page.getByRole("button", { name: "Works council", exact: true }).waitFor();
  const deleted = page.getByRole("button", { name: "Leadership team", exact: true });
  await deleted.waitFor({ state: "detached" });
});
