/*
 * Sends payslips from an administrator to two members and follows the files to their own document
 * pages. Files are matched to people by the number in their names, and a number that belongs to
 * nobody is reported in its row. After the delivery each member must find just the own file, and
 * after its deletion Anna must find none. The three people have a page each, and the order of
 * steps between these pages matters.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { go, useApp } from "./app";

const app = useApp();

test("payslips reach their people, each only the own one, and a wrong one is gone from where it was", async () => {
  // Promise.all keeps the order of the names, whichever page is ready first, so the three
  // variables fit their people.
  const [ada, anna, tom] = await Promise.all(
    ["Ada", "Anna", "Tom"].map((name) => app.visitAs(name)),
  );
  await ada!.getByRole("button", { name: "Open menu" }).click();
  await ada!.getByRole("button", { name: "Documents" }).click();
  await ada!.getByRole("link", { name: "Payslips" }).click();
  await ada!.getByRole("button", { name: "Prepare dispatch" }).click();
  await ada!.getByLabel("Name of the dispatch").fill("Bonus");
  await ada!.getByRole("button", { name: "Next" }).click();
  // The button that led there has gone: the new page is read from its heading.
  await ada!.locator("h1:focus", { hasText: "Bonus" }).waitFor();

  await ada!.getByRole("button", { name: "Add documents" }).click();
  // The waiting begins before the click, as the event could otherwise pass unheard. It is awaited
  // only when the files are handed over.
  const choosing = ada!.waitForEvent("filechooser");
  await ada!.getByRole("button", { name: "Select files" }).click();
  const names = ["bonus_10003.pdf", "bonus_10004.pdf", "bonus_99999.pdf"];
  const file = { mimeType: "application/pdf", buffer: Buffer.from("%PDF") };
  await (await choosing).setFiles(names.map((name) => ({ name, ...file })));
  const rowOf = (page: Page, name: string) => page.getByRole("row", { name });
  // Both rows must have been judged before delivery: 99999 has no owner, while 10003 has been
  // matched to Müller.
  await rowOf(ada!, "99999").getByText("Nobody has this identifier").waitFor();
  await rowOf(ada!, "10003").getByText("A Müller").waitFor();
  await ada!.getByRole("button", { name: "Deliver documents" }).click();
  await ada!.getByRole("button", { name: "Yes, deliver" }).click();
  await rowOf(ada!, "10003").getByText("Delivered").waitFor();

  const found = async (page: Page) => {
    await go(page, "#/my-documents");
    await page.getByRole("searchbox").fill("bonus");
    // The row texts are read without waiting, also when there are none. This line shows that the
    // filter has taken effect, so an empty answer means that nothing was found.
    await page.getByText(/filtered from/).waitFor();
    return page.getByRole("rowheader").allInnerTexts();
  };
  expect(await found(anna!)).toEqual(["bonus_10003.pdf"]);
  expect(await found(tom!)).toEqual(["bonus_10004.pdf"]);

  await ada!.getByRole("button", { name: "Delete: bonus_10003.pdf" }).click();
  await ada!.getByRole("button", { name: "Yes, Delete" }).click();
  // Anna may look again only after the row has gone; before that, the deletion could still be on
  // its way.
  await rowOf(ada!, "10003").waitFor({ state: "detached" });
  await anna!.reload();
  expect(await found(anna!)).toEqual([]);
});
