import { expect, test, vi } from "vitest";
import { readSpreadsheet } from "./read-spreadsheet";
import { writeExcelFile } from "./write-spreadsheet";

test("a spreadsheet is read as it was written, without what is empty", async () => {
  const createUrl = vi.spyOn(URL, "createObjectURL").mockReturnValue("blob:1");
  await writeExcelFile("People", [
    {
      name: "First",
      rows: [
        ["Name", "Born", "Floor"],
        ["constructor", new Date(1990, 4, 4), 3],
        ["  ", undefined, ""],
        ["=1+1", undefined, 0],
      ],
    },
    { name: "Second", rows: [["Other"]] },
  ]);
  expect(await readSpreadsheet(createUrl.mock.lastCall![0] as Blob)).toEqual({
    cols: [
      { fieldId: 0, fieldName: "Name" },
      { fieldId: 1, fieldName: "Born" },
      { fieldId: 2, fieldName: "Floor" },
    ],
    data: [
      {
        0: { fieldName: "Name", value: "constructor" },
        1: { fieldName: "Born", value: "1990-05-04" },
        2: { fieldName: "Floor", value: "3" },
      },
      { 0: { fieldName: "Name", value: "=1+1" }, 2: { fieldName: "Floor", value: "0" } },
    ],
  });
});

test.each([
  { name: "damaged", bytes: "PK no spreadsheet", isPasswordProtected: false },
  {
    name: "protected",
    bytes: [..."EncryptedPackage"].join("\0") + "\0",
    isPasswordProtected: true,
  },
])("a $name file is refused with its reason", async ({ bytes, isPasswordProtected }) => {
  await expect(readSpreadsheet(new Blob([bytes]))).rejects.toMatchObject({ isPasswordProtected });
});
