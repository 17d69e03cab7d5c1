/*
 * Opens the profiles of colleagues by their address and checks that what one person changes
 * reaches another. Two sessions run side by side: one acts, while the other closes the profile and
 * opens it again to see the new state. The dialogs are locators, looked up anew at each use, so
 * the same constant also serves for a profile that has been reopened.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

async function openProfile(page: Page, userId: string, name: string) {
  await page.goto(`${app.address()}/#/user-profile?userId=${userId}`);
  const profile = page.getByRole("dialog", { name });
  // Returns only when the content is there, so that a count of zero taken right afterwards means
  // something.
  await profile.getByRole("heading", { name: "General" }).waitFor();
  return profile;
}

async function close(profile: Locator) {
  await profile.getByRole("button", { name: "Close" }).click();
  await profile.waitFor({ state: "detached" });
}

test("an administrator changes an account, and its owner has the new rights with the next answer", async () => {
  const [ada, tom] = await Promise.all([app.visitAs("Ada"), app.visitAs("Tom")]);
  const giveRole = { name: "Make App Superior" };
  const anna = await openProfile(tom, "u3", "Müller, Anna");
  expect(await anna.getByRole("button", giveRole).count()).toBe(0);

  const profile = await openProfile(ada, "u4", "Okafor, Tom");
  const question = ada.getByRole("alertdialog");
  // Asked twice: Cancel must leave the role as it was, so that the same button is still there to
  // be pressed.
  await profile.getByRole("button", giveRole).click();
  await question.getByRole("button", { name: "Cancel" }).click();
  await profile.getByRole("button", giveRole).click();
  await question.getByRole("button", { name: "Yes, Make" }).click();
  await profile.getByText("App Superior", { exact: true }).waitFor();

  await close(anna);
  await openProfile(tom, "u3", "Müller, Anna");
  // Tom has been given the role meanwhile, and the button that was missing before now appears for
  // him.
  await anna.getByRole("button", giveRole).waitFor();

  await profile.getByRole("button", { name: "Deactivate user" }).click();
  await question.getByRole("button", { name: "Yes, deactivate" }).click();
  await profile.getByText("Deactivated").waitFor();

  // From here on the change is refused, to see what the profile shows after a failure.
  await ada.route("**/lock", (route) => route.fulfill({ status: 500 }));
  await profile.getByRole("button", { name: "Activate user" }).click();
  await question.getByRole("button", { name: "Yes, activate" }).click();
  await ada.getByRole("alertdialog", { name: "Uh oh, an error occurred!" }).waitFor();
  // Matches any alert dialog, so a count of 1 means that the question has gone and only the error
  // remains.
  await expect.poll(() => question.count()).toBe(1);
  // The account must still be shown as deactivated, as the back end has changed nothing.
  expect(await profile.getByText("Deactivated").count()).toBe(1);
});

test("who pauses notifications on one device is absent to others when they look again", async () => {
  const [anna, samir] = await Promise.all([app.visitAs("Anna"), app.visitAs("Samir")]);
  const profile = await openProfile(samir, "u3", "Müller, Anna");
  expect(await profile.getByText("Notifications paused").count()).toBe(0);

  // Sent from within Anna's page, so that the relative address and her own token apply.
  await anna.evaluate(async () => {
    const headers = {
      "X-AUTH-TOKEN": JSON.parse(localStorage.getItem("vl-auth_token")!),
      "Content-Type": "application/json",
    };
    // 3,600,000 milliseconds make the pause end in one hour; JSON turns the date into an ISO
    // string.
    const body = JSON.stringify({ until: new Date(Date.now() + 3_600_000) });
    await fetch("/service/user/v1/u3/presence/pause", { method: "PUT", headers, body });
  });
  await close(profile);
  await openProfile(samir, "u3", "Müller, Anna");
  await profile.getByText("Notifications paused").waitFor();
});
