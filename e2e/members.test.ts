/*
 * Two owners of one group add members from separate sessions while their requests are held back,
 * and both must end up with the same list. After that, one promotes a member, and the other's page
 * has to follow without a reload. The helpers find things by the section's heading, so a name
 * counts only where it stands.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("two owners change the members at the same time, and nobody gets lost", async () => {
  const owners = await Promise.all([app.visitAs("Tom"), app.visitAs("Kwame")]);
  for (const owner of owners) {
    await go(owner, "#/group/members?groupId=g1");
    await members(owner).getByText("Müller, Anna").waitFor();
  }
  const [tom, kwame] = owners;
  // Both are still waiting for their answers while they go on.
  for (const owner of owners) {
    await owner.route("**/member/restriction", async (route) => {
      // Holds each request for half a second. As add does not wait for an answer, the next
      // addition can begin meanwhile.
      await new Promise((resolve) => setTimeout(resolve, 500));
      await route.continue();
    });
  }
  await add(tom, "Fischer, Lena");
  await add(tom, "Petersen, Uwe");
  await add(kwame, "Castillo, Rosa");

  const everybody = ["Castillo, Rosa", "Fischer, Lena", "Petersen, Uwe"];
  for (const owner of owners) {
    for (const name of everybody) await members(owner).getByText(name).waitFor();
  }

  await members(tom).getByText("Petersen, Uwe").click();
  await tom.getByRole("menu").getByText("Make group admin").click();
  await members(kwame).getByText("Petersen, Uwe").waitFor({ state: "detached" });
  // count does not wait; it relies on the line above, which has seen the name leave the other
  // section.
  expect(await section(kwame, "Group admins").getByText("Petersen, Uwe").count()).toBe(1);
});

/**
 * The test above can use these constants, because its body runs only after the whole module has
 * been evaluated.
 */
const section = (page: Page, name: string) =>
  page.locator("section", { has: page.getByRole("heading", { name, exact: true }) });
const members = (page: Page) => section(page, "Members");

async function add(page: Page, name: string): Promise<void> {
  await members(page).getByRole("button", { name: "Add: Members" }).click();
  const dialog = page.getByRole("dialog");
  // Searches by the part before the comma, "Fischer" for "Fischer, Lena"; the exact full name then
  // picks the person.
  await dialog.getByRole("searchbox").fill(name.split(",")[0]!);
  await dialog.getByRole("button", { name, exact: true }).click();
  await dialog.getByRole("button", { name: /^Add/ }).click();
}
