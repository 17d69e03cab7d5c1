/*
 * Takes a personnel list through the whole import: choosing the file, assigning columns and
 * departments, preview, run and result. The four people in the file are picked so that they end
 * differently, and the counts of the run are compared with that. A search at the end shows that
 * the new person is there and the deleted one is gone.
 */
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

/**
 * Tom is updated, Piotr is deleted by the last column, Ewa is new, and Jo fails for want of a
 * valid address.
 */
const FILE = `Personalnummer;Vorname;Nachname;E-Mail;Abteilung;Aktion
10004;Tom;Okafor;tom@corvane.example;Lager 2;
10018;Piotr;Nowak;piotr@corvane.example;Produktion;delete
90001;Ewa;Żak;ewa.zak@corvane.example;Vertrieb;
90002;Jo;Lee;no address;Vertrieb;`;

test("a list of the personnel office changes, adds and removes people, and says what it could not do", async () => {
  const page = await app.visitAs("ada");
  await page.goto(`${app.address()}/#/app-admin/user-import`);
  await page.getByRole("button", { name: "Import/update users" }).click();
  // The wait begins before the click, or the event could pass unheard.
  const choosing = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Select Excel or CSV file" }).click();
  const buffer = Buffer.from(FILE);
  await (await choosing).setFiles({ name: "personnel.csv", mimeType: "text/csv", buffer });

  // Gives the department of the file one of the app, which the preview then shows as Sales.
  await page.getByLabel("Lager 2", { exact: true }).selectOption("Sales");
  const surname = page.getByLabel("Nachname");
  await surname.selectOption("Do not import");
  await page.getByText("The field 'Surname' still has to be assigned").waitFor();
  const next = page.getByRole("button", { name: "Next" });
  expect(await next.isDisabled()).toBe(true);
  await surname.selectOption("Surname");
  await next.click();

  const preview = page.getByRole("region", { name: "Preview" });
  await preview.getByRole("row", { name: /10004 Tom Okafor .* Sales/ }).waitFor();
  // Names, numbers and the file name must not get into the address, where the browser history
  // would keep them.
  expect(page.url()).not.toMatch(/Okafor|10004|personnel/);
  // A question of the browser on leaving the page is answered with yes, so that the reload goes
  // on.
  page.on("dialog", (dialog) => dialog.accept());
  await page.reload();
  await preview.getByRole("row", { name: /10004 Tom Okafor .* Sales/ }).waitFor();
  await page.getByRole("button", { name: "Import now" }).click();
  await page.getByRole("button", { name: "Yes, Import" }).click();

  const run = page.getByRole("row", { name: "personnel.csv" });
  await run.getByText("Done").waitFor();
  const cells = await run.getByRole("cell").allInnerTexts();
  // Total, new, updated, deactivated, deleted, errors
  expect(cells.slice(2, 8)).toEqual(["4", "1", "1", "0", "1", "1"]);

  await go(page, "#/app-admin/user-administration");
  // Found without the dot on the Ż, and with the first name in front.
  await page.getByLabel("Search users").fill("ewa zak");
  await page.getByRole("row", { name: /Żak, Ewa/ }).waitFor();
  await page.getByLabel("Search users").fill("piotr nowak");
  await page.getByText("No Results").waitFor();
});
