/*
 * Edits profiles in the dialog and checks both what is sent and what other people get to see. Two
 * helpers open the dialog and pick a picture made on the spot in one plain colour, so that it can
 * be recognised later. The first test saves everything, notes the writing requests in their order
 * and lets a colleague load the result. The second dismisses its changes and makes sure that the
 * picked picture is shown nowhere on the page.
 */
import type { Page } from "playwright-core";
import sharp from "sharp";
import { expect, test } from "vitest";
import { useApp } from "./app";

const app = useApp();

async function editProfile(page: Page, userId: string) {
  await page.goto(`${app.address()}/#/user-profile?userId=${userId}`);
  await page.getByRole("button", { name: "Edit", exact: true }).click();
  const dialog = page.getByRole("dialog", { name: "Profile", exact: true });
  // The dialog may be there before its fields are; callers fill them and count buttons at once, so
  // they get it only when a field has come.
  await dialog.getByLabel("Given name").waitFor();
  return dialog;
}

async function pickPicture(page: Page, background: string): Promise<void> {
  await page.getByRole("button", { name: "Profile Image" }).click();
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Select Image file" }).click();
  const picture = sharp({ create: { width: 300, height: 200, channels: 3, background } });
  const buffer = await picture.png().toBuffer();
  await (await chooser).setFiles({ name: "me.png", mimeType: "image/png", buffer });
  const done = page.getByRole("button", { name: "Done" });
  // Waits until the button that is called Done also has the focus, and then uses the key. If the
  // focus were elsewhere, this would time out.
  await done.and(page.locator(":focus")).press("Enter");
  await done.waitFor({ state: "detached" });
}

test("with a thumb: a member changes the own profile and picture, and a colleague sees both", async () => {
  const page = await app.visitAs("Tom", { width: 360 });
  const requests: string[] = [];
  page.on("request", (request) => {
    // The start page asks for names meanwhile.
    if (["PUT", "POST"].includes(request.method()) && !request.url().endsWith("/search")) {
      // Keeps the method and what follows "/service/", which makes entries such as "PUT
      // user/v1/u4/profile" that don't depend on the server's address.
      requests.push(`${request.method()} ${request.url().split("/service/")[1]}`);
    }
  });
  const dialog = await editProfile(page, "u4");
  const title = dialog.getByLabel("Job title");
  await title.fill("Warehouse Lead");
  expect(await title.getAttribute("aria-required")).toBeNull();

  const course = dialog.getByRole("button", { name: "First-aid course valid until" });
  // The date belongs to a duty: its field must be missing until the duties are chosen, and be
  // there afterwards.
  expect(await course.count()).toBe(0);
  await dialog.getByRole("button", { name: "Duties" }).click();
  await page.getByRole("button", { name: "All", exact: true }).click();
  await page.getByRole("button", { name: "Done" }).click();
  await dialog.getByRole("button", { name: "Duties First aider, Fire warden" }).waitFor();
  await course.waitFor();

  // Emptied in place, because the listener above goes on adding to this very array.
  requests.length = 0;
  await dialog.getByRole("button", { name: "Save" }).click();
  await dialog.getByText("This field must be filled.").waitFor();
  // The date that came with the duties is still empty, so saving must stop at the form without
  // sending anything.
  expect(requests).toEqual([]);
  await course.click();
  // Every month has a 28th, and the anchors keep other texts with these digits out.
  await page.locator(".q-date__calendar-item button", { hasText: /^28$/ }).click();
  await pickPicture(page, "#0000ff");
  await dialog.getByRole("button", { name: "Save" }).click();
  await dialog.waitFor({ state: "detached" });
  // The order is checked too: the profile, then the picture, then the profile once more.
  expect(requests).toEqual([
    "PUT user/v1/u4/profile",
    "POST image/v1/user/u4",
    "PUT user/v1/u4/profile",
  ]);

  const anna = await app.visitAs("Anna");
  // Has to be set up before the page is opened, or the answer with the picture could be missed.
  const loading = anna.waitForResponse(/user\/u4\/preview/);
  await anna.goto(`${app.address()}/#/user-profile?userId=u4`);
  await anna.getByText("First aider, Fire warden").waitFor();
  await anna.getByText("Warehouse Lead").waitFor();
  // The picture was plain #0000ff. The dominant colour comes from a coarse histogram, so blue and
  // red are held to bounds, not to exactly 255 and 0.
  const { dominant } = await sharp(await (await loading).body()).stats();
  expect(dominant.b).toBeGreaterThan(200);
  expect(dominant.r).toBeLessThan(50);
});

test("nothing is lost without a question, and a dismissed picture is nowhere", async () => {
  const page = await app.visitAs("Anna");
  const dialog = await editProfile(page, "u3");
  const whyNot = dialog.getByText("The email address cannot be changed by you.");
  expect(await whyNot.isVisible()).toBe(false);
  await dialog.getByLabel("Login email").click();
  await whyNot.waitFor();

  // What the former fields say goes, and comes, while somebody slow presses the button below them.
  await dialog.getByLabel("Given name").fill("A");
  // The button is held for 600 ms, so messages around it can come or go between press and release.
  // The click must still reach the button and open the choices.
  await dialog.getByRole("button", { name: "Department" }).click({ delay: 600 });
  const choices = page.getByRole("dialog", { name: "Department" });
  await choices.getByRole("button", { name: "Cancel" }).click();
  await dialog.getByText("Given name must be 2 characters at least.").waitFor();

  const picture = dialog.getByRole("img", { name: "Profile Image" });
  await pickPicture(page, "#ff0000");
  const picked = await picture.getAttribute("src");
  const dismiss = page.getByRole("menuitem", { name: "Dismiss Changes" });
  // With a change in the dialog, Escape first asks by a menu. A second Escape closes that menu
  // alone, and the picture must still be the picked one; the third brings the menu back for the
  // real dismissal.
  await page.keyboard.press("Escape");
  await dismiss.waitFor();
  await page.keyboard.press("Escape");
  await dismiss.waitFor({ state: "detached" });
  expect(await picture.getAttribute("src")).toBe(picked);
  await page.keyboard.press("Escape");
  await dismiss.click();
  await dialog.waitFor({ state: "detached" });
  const shown = await page
    .locator("img")
    .evaluateAll((all) => all.map((image) => image.getAttribute("src")));
  // Goes through all images of the page, as the profile behind the dialog could show the dismissed
  // picture as well.
  expect(shown).not.toContain(picked);
});
