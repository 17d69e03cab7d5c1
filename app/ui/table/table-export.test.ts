import { expect, test, vi } from "vitest";
import { exportToCsv } from "./table-export";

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
  expect((await file.text()).replace("\uFEFF", "").split("\r\n")).toEqual([
    `"Name","Note"`,
    `"'=HYPERLINK(""http://evil"")","a ""b"", c"`,
    `"'+49 40 1",-5`,
    `"'@SUM(A1)","a=b"`,
  ]);
});
