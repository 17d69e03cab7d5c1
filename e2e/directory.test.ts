/*
 * Checks the user directory: searching by parts of a name, working from the stored list without a
 * connection, the advanced search and what screen readers are told. The tests steer the network by
 * routes on the page, which abort requests or hold them back until the test lets them go. Several
 * checks read the list at once without waiting, so a visible sign that the list is ready has to be
 * awaited before them.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { readStored, useApp } from "./app";

const app = useApp();

const people = (page: Page) => page.getByRole("listitem");

/** Waits for the list of all: some people are known before it has come. */
const everybodyIsThere = (page: Page) =>
  expect.poll(() => readStored(page, "cache", "userDirectory")).toBeDefined();

/** Gives somebody another name, as an administrator does. */
async function rename(userId: string, lastname: string): Promise<void> {
  // The request is sent from a second page, so routes set on the member's page don't stop it. It
  // works while that page is cut off.
  const page = await app.visitAs("ada");
  await page.evaluate(
    async ([address, lastname]) => {
      const token = JSON.parse(localStorage.getItem("vl-auth_token")!);
      const headers = { "X-AUTH-TOKEN": token, "Content-Type": "application/json" };
      const body = JSON.stringify({ firstname: "Tom", lastname, username: "tom@corvane.example" });
      await fetch(address!, { method: "PUT", headers, body });
    },
    [`${app.address()}/service/user/v1/${userId}/profile`, lastname],
  );
}

test("a member finds colleagues, also without a connection, and sees what has changed", async () => {
  const page = await app.visitAs("anna");
  await page.goto(`${app.address()}/#/userdirectory`);
  await page
    .getByRole("listitem")
    .filter({ hasText: /Berg, Ada.*App Admin/s })
    .waitFor();
  // The stored list must be complete before the connection is cut below; after the reload, it is
  // the one source left for the search.
  await everybodyIsThere(page);
  // Two beginnings in any case of letters: "mü" fits Müller and "an" fits Anna. The comparison
  // with a list of one also proves that nobody else is left.
  await page.getByLabel("Search users").fill("mü an");
  expect(await people(page).allInnerTexts()).toEqual([expect.stringContaining("Müller, Anna")]);

  await page.route("**/service/**", (route) => route.abort());
  await page.reload();
  await page.getByText("Users could not be refreshed!").waitFor();
  await page.getByLabel("Search users").fill("oka");
  await expect.poll(() => people(page).count()).toBe(1);

  // The name changes while the member is still offline, so the new one can't appear before "Try
  // again" has really fetched the list.
  await rename("u4", "Okafor-Lindt");
  await page.unroute("**/service/**");
  await page.getByRole("button", { name: "Try again" }).click();
  await page.getByText("Okafor-Lindt, Tom").waitFor();
  // The first names are there before the last ones have come.
  await page.getByText("Users could not be refreshed!").waitFor({ state: "detached" });
});

test("the advanced search forgives blanks and waits for nobody else; on the way back, everybody is there at once", async () => {
  const page = await app.visitAs("anna");
  let letEverybodyCome = () => {};
  const isSearched = new Promise<void>((resolve) => (letEverybodyCome = resolve));
  // Holds back the advanced searches that carry no lastname in their query, among them the one for
  // everybody. The lookahead stands right after the question mark and so covers the whole query; a
  // search by surname passes at once.
  await page.route(/search\/advanced\?(?!.*lastname)/, async (route) => {
    await isSearched;
    await route.continue();
  });
  await page.goto(`${app.address()}/#/userdirectory`);
  await page.getByRole("button", { name: "Advanced" }).click();
  // The blank at the end is intended: the search has to ignore it and still find Müller.
  await page.getByLabel("Surname").fill("müll ");
  await page.keyboard.press("Enter");
  // The result must come while the list of all is still held. Letting that go any earlier would no
  // longer show that the search doesn't wait for it.
  await page.getByText("(1)").waitFor();
  expect(await people(page).allInnerTexts()).toEqual([expect.stringContaining("Müller, Anna")]);
  letEverybodyCome();
  await everybodyIsThere(page);

  await page.getByLabel("Surname").fill("nobody");
  await page.keyboard.press("Enter");
  await page.getByText("No Results").waitFor();
  await page.getByRole("button", { name: "Back", exact: true }).click();
  // The count is taken once, without polling, so everybody has to be there at the moment the
  // search is left.
  expect(await people(page).count()).toBeGreaterThan(5);
  // No click comes before this key: the focus must have returned to where Enter opens the results
  // again.
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Back", exact: true }).waitFor();
});

test("screen readers are told which page has opened, and how many people a search has found", async () => {
  const page = await app.visitAs("anna");
  // Looks in elements with the role status, whose changes screen readers announce, so that the
  // same words in a heading or a list don't count.
  const isSaid = (text: string | RegExp) =>
    page.getByRole("status").filter({ hasText: text }).waitFor();
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "User Directory" }).click();
  await isSaid("User Directory");
  await page.getByLabel("Search users").fill("müller");
  await isSaid(/Search results\s*\(1\)/);
  await page.getByLabel("Search users").fill("nobody");
  await isSaid("No Results");
});
