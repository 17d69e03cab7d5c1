/*
 * Writes real files through the exports and reads them back. The spy on createObjectURL catches
 * the Blob that a download is made of, so the tests can look into it.
 */
import readExcelFile from "read-excel-file/universal";
import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { exportToCsv, exportToExcel } from "./table-export";

test("no text runs as a formula where a spreadsheet program opens the file", async () => {
  const createUrl = vi.spyOn(URL, "createObjectURL").mockReturnValue("blob:1");
  exportToCsv({
    title: "People",
    columns: ["Name", "Note"],
    rows: [
      ['=HYPERLINK("http://evil")', 'a "b", c'],
      ["+49 40 1", -5],
      ["@SUM(A1)", "a=b"],
    ],
  });
  const file = createUrl.mock.lastCall![0] as Blob;
  // A number such as -5 goes out bare, without quotes or apostrophe; a=b doesn't begin with the
  // sign and stays as it is.
  expect((await file.text()).replace("\uFEFF", "").split("\r\n")).toEqual([
    `"Name","Note"`,
    `"'=HYPERLINK(""http://evil"")","a ""b"", c"`,
    `"'+49 40 1",-5`,
    `"'@SUM(A1)","a=b"`,
  ]);
});

test("a spreadsheet holds every text and number of the table", async () => {
  const createUrl = vi.spyOn(URL, "createObjectURL").mockReturnValue("blob:2");
  provide(NotificationFactory, { showWithSpinner: vi.fn(), hide: vi.fn() });
  // The first two are names in Object.prototype, as are toString and valueOf: excelCell adds a
  // sign to them that must not show up on reading. NaN becomes an empty cell, read as null.
  const rows = [
    ["constructor", 12.5],
    ["__proto__", -1],
    ["=1+1", Number.NaN],
  ];
  await exportToExcel({ title: "toString", columns: ["valueOf", "Size"], rows });
  const file = createUrl.mock.lastCall![0] as Blob;
  const [sheet] = await readExcelFile(await file.arrayBuffer());
  expect(sheet!.data).toEqual([
    ["toString", null],
    ["valueOf", "Size"],
    ["constructor", 12.5],
    ["__proto__", -1],
    ["=1+1", null],
  ]);
});
