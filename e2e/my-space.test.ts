/*
 * Checks the dialog My Space: where it lies on a wide and on a narrow screen, how it closes and
 * where the focus goes then, and what a sign-out does to it. The last test also follows a setting
 * through a reload and compares the browser's storage before and after the sign-out. Dialogs are
 * found by role and name, and a closed one has to be gone from the document, not just hidden.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { signOut, useApp } from "./app";

const app = useApp();

const mySpace = (page: Page) => page.getByRole("dialog", { name: "My Space" });
const opener = (page: Page) => page.getByRole("button", { name: "My Space" });
const choose = (page: Page, name: string) => page.getByRole("button", { name }).click();

/** Everything that the browser keeps for the app, as text. */
function readStorage(page: Page): Promise<string> {
  // Runs inside the page, so it can use nothing from this module; that is why its helper is
  // defined within it.
  return page.evaluate(async () => {
    const answer = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    // Opened without a version, the database keeps the one it has, and no upgrade is started.
    const database = await answer(indexedDB.open("vl-db"));
    // Each store is read in a transaction of its own, and all reads are under way before the first
    // is awaited.
    const stores = [...database.objectStoreNames].map((name) =>
      answer(database.transaction(name).objectStore(name).getAll()),
    );
    const records = await Promise.all(stores);
    // An open connection would block the app from deleting or upgrading the database.
    database.close();
    return JSON.stringify([records, { ...localStorage }, { ...sessionStorage }]);
  });
}

test("My Space opens beside the page, and closes by a key or a click beside it", async () => {
  const page = await app.visitAs("Anna", { width: 768 });
  const isShown = async () => {
    await mySpace(page).getByRole("heading", { name: "Müller, Anna" }).waitFor();
    // The dialog keeps 12 pixels from the right edge: 768 - 336 - 12 puts its left side at 420.
    expect(await mySpace(page).boundingBox()).toMatchObject({ width: 336, x: 768 - 336 - 12 });
    expect(await page.getByRole("heading", { name: "Start", exact: true }).isVisible()).toBe(true);
  };
  const isClosed = async () => {
    await mySpace(page).waitFor({ state: "detached" });
    // The focus must be back on the button, as the test goes on by pressing Enter there.
    await page.locator("#header-my-space-button:focus").waitFor();
  };
  await opener(page).click();
  await isShown();
  await page.keyboard.press("Escape");
  await isClosed();
  // Sooner, the app would take it for a double click.
  await page.waitForTimeout(500);
  await page.keyboard.press("Enter");
  await isShown();
  // At x = 100 the click is well to the left of the dialog, which begins at 420.
  await page.mouse.click(100, 600);
  await isClosed();
});

test("on a phone it fills the screen, and what opens from it leads back to it", async () => {
  const page = await app.visitAs("Anna", { width: 360 });
  await choose(page, "Open menu");
  await opener(page).click();
  await expect
    .poll(() => mySpace(page).boundingBox())
    .toEqual({ x: 0, y: 0, width: 360, height: 800 });
  await choose(page, "My Settings");
  await page.getByRole("dialog", { name: "Account Settings" }).waitFor();
  await page.keyboard.press("Escape");
  await page.locator("#my-space-account-settings:focus").waitFor();
});

test("a sign-out in another window leaves no dialog open", async () => {
  const page = await app.visitAs("Anna");
  // A page of the same context shares its storage, so it is signed in as the same person.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await opener(other).click();
  await mySpace(other).waitFor();
  await signOut(page);
  await other.waitForURL(/#\/public\/start/);
  await mySpace(other).waitFor({ state: "detached" });
});

test("the appearance changes at once and stays; after the sign-out nothing of the person is left", async () => {
  const page = await app.visitAs("Anna");
  const isDark = () => page.locator("html").evaluate((html) => html.matches(".dark-mode"));
  await opener(page).click();
  await choose(page, "My Settings");
  await mySpace(page).waitFor({ state: "detached" });
  await choose(page, "Appearance");
  await page.getByText("Dark", { exact: true }).click();
  // Choosing alone changes nothing yet; the page turns dark only after Save.
  expect(await isDark()).toBe(false);
  await choose(page, "Save");
  await expect.poll(isDark).toBe(true);
  await page.reload();
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  expect(await isDark()).toBe(true);

  // Proves that the name can be found in the storage at all. Otherwise its absence after the
  // sign-out would say nothing.
  await expect.poll(() => readStorage(page)).toContain("Müller");
  // Parsing takes off the quotes, which readStorage would show escaped; the bare token is found in
  // either form.
  const token = await page.evaluate(() => JSON.parse(localStorage.getItem("vl-auth_token")!));
  // Listens from before the sign-out, to catch requests that are still sent when the session has
  // ended. Refused pictures don't count.
  const refused: string[] = [];
  page.on("response", (answer) => {
    const isPicture = answer.url().includes("/service/image/");
    if (answer.status() === 401 && !isPicture) refused.push(answer.url());
  });
  await signOut(page);
  await page.getByText("You have successfully signed out").waitFor();
  expect(new URL(page.url()).hash).toMatch("#/public/start");
  const left = await readStorage(page);
  for (const trace of ["Müller", token, "userWrapperMap"]) expect(left).not.toContain(trace);
  // As text, the report names them.
  expect(refused.join()).toBe("");
});
