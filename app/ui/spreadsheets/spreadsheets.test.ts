/*
 * Feeds whole files to the parser and compares the texts that come out, or the problem it names.
 * Workbooks are made by the app's own writer or by a library, text files and broken ones byte by
 * byte. Between them they take the ways through the parser: workbook, box of older programs, and
 * text in several encodings and with several separators.
 */
import { strFromU8, unzipSync, zipSync } from "fflate";
import { expect, test, vi } from "vitest";
import writeWorkbook from "write-excel-file/universal";
import { parseSpreadsheet } from "./parse-spreadsheet";
import { writeExcelFile } from "./write-spreadsheet";

test("a spreadsheet is read as it was written, without what is empty", async () => {
  // The writer hands its finished file to this function as a Blob, where the test picks it up.
  const createUrl = vi.spyOn(URL, "createObjectURL").mockReturnValue("blob:1");
  await writeExcelFile("People", [
    {
      name: "First",
      rows: [
        ["Name", "Born", "Floor", ""],
        ["constructor", new Date(1990, 4, 4), 3],
        ["  ", undefined, ""],
        ["=1+1", undefined, 0],
      ],
    },
    { name: "Second", rows: [["Other"]] },
  ]);
  const file = createUrl.mock.lastCall![0] as Blob;
  // The fourth column and the row of blanks hold nothing and fall away, while 0 stays, since as
  // the text "0" it is not empty. Only the first sheet is read.
  expect(await parseSpreadsheet(await file.arrayBuffer())).toEqual({
    columns: ["Name", "Born", "Floor"],
    rows: [
      ["constructor", "1990-05-04", "3"],
      ["=1+1", "", "0"],
    ],
  });
});

/**
 * In UTC, as the reader writes moments, so the zone of the device doesn't matter. The 20 seconds
 * appear only where the format shows seconds.
 */
const MOMENT = new Date(Date.UTC(2026, 4, 4, 14, 30, 20));
test("every column has a width, also beside a first row that is short", async () => {
  const createUrl = vi.spyOn(URL, "createObjectURL").mockReturnValue("blob:1");
  // The first row has one cell and the third has two, so two widths are due.
  await writeExcelFile("Votes", [{ rows: [["Monday"], [], ["ID", "Department"], ["u1", 3]] }]);
  const file = createUrl.mock.lastCall![0] as Blob;
  const parts = unzipSync(new Uint8Array(await file.arrayBuffer()));
  const sheet = strFromU8(parts["xl/worksheets/sheet1.xml"]!);
  expect([...sheet.matchAll(/<col [^>]*width="(\d+)/g)].map(([, width]) => width)).toEqual([
    "7",
    "16",
  ]);
});

// Zeros only fill up: 42 becomes "00042", and a number of seven digits stays whole. "0.00" is not
// among the formats that are imitated, so 12.5 keeps its one decimal. A format with a day but no
// hour gives the day alone, and a time without a day falls in 1899, by which the reader knows it.
test.each([
  { value: 42, format: "00000", shown: "00042" },
  { value: 1_234_567, format: "00000", shown: "1234567" },
  { value: 0.8, format: "0%", shown: "80%" },
  { value: 0.125, format: "0.0%", shown: "12.5%" },
  { value: 12.5, format: "0.00", shown: "12.5" },
  { value: new Date(Date.UTC(1990, 4, 4)), format: "dd.mm.yyyy", shown: "1990-05-04" },
  { value: new Date(Date.UTC(1899, 11, 30, 8, 30)), format: "hh:mm", shown: "08:30" },
  { value: MOMENT, format: "dd.mm.yyyy", shown: "2026-05-04" },
  { value: MOMENT, format: "d/m/yy h:mm AM/PM", shown: "2026-05-04 14:30" },
  { value: MOMENT, format: 'dd.mm.yyyy" um "hh:mm:ss', shown: "2026-05-04 14:30:20" },
])("a cell that a workbook shows as $shown is read so", async ({ value, format, shown }) => {
  const row = ["K", { value, format }];
  const written = await writeWorkbook([{ data: [["Name", "Value"], row] }] as never).toBlob();
  const { rows } = await parseSpreadsheet(await written.arrayBuffer());
  expect(rows).toEqual([["K", shown]]);
});

const bytesOf = (text: string) => new TextEncoder().encode(text);
/** Each letter is one byte, as older programs write them. */
const oldBytesOf = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0));

// The "ü" of older programs is no valid UTF-8, which makes the reader fall back to windows-1252.
// With tabs, the names hold one tab and one comma, and the tab wins the tie because it is tried
// first. A quotation mark counts only at the start of a cell, so 5" stays as it is. Four cells
// under one name shrink to two, as the last two are empty.
test.each([
  { name: "commas", bytes: bytesOf("Name,Ort\nAnna,Köln"), cells: ["Anna", "Köln"] },
  {
    name: "a mark at its beginning",
    bytes: bytesOf("\uFEFFName;Ort\r\nAnna;Köln\r\n"),
    cells: ["Anna", "Köln"],
  },
  {
    name: "letters of Windows",
    bytes: oldBytesOf("Name;Ort\r\nJürgen;Köln"),
    cells: ["Jürgen", "Köln"],
  },
  { name: "tabs", bytes: bytesOf("Name\tOrt, Land\nAnna\tKöln"), cells: ["Anna", "Köln"] },
  {
    name: "quotations",
    bytes: bytesOf('"Name, full",Note\n"Müller, ""Anna""","two\nlines"'),
    cells: ['Müller, "Anna"', "two\nlines"],
  },
  {
    name: "a sign of inches",
    bytes: bytesOf('Name,Size\nAnna,5" tall'),
    cells: ["Anna", '5" tall'],
  },
  { name: "what would run as a formula", bytes: bytesOf("A;B\n'+4917;'s"), cells: ["+4917", "'s"] },
  {
    name: "empty lines above",
    bytes: bytesOf("\n,\nName,Ort\nAnna,Köln"),
    cells: ["Anna", "Köln"],
  },
  { name: "a line for Excel", bytes: bytesOf("sep=,\r\nA,B;C;D\r\n1,2;3"), cells: ["1", "2;3"] },
  { name: "more cells than names", bytes: bytesOf("A\n1;2;;\n;;;"), cells: ["1", "2"] },
])("a text file with $name is read", async ({ bytes, cells }) => {
  const sheet = await parseSpreadsheet(bytes.buffer);
  expect(sheet.rows).toEqual([cells]);
  expect(sheet.columns).toHaveLength(2);
});

// The problem is undefined where a plain error comes through, from unpacking or from a quotation
// without an end. The farthest corner, XFD1048576, is column 16,384, and times 1,048,576 rows that
// is over 17 billion cells, where 10 million are allowed.
test.each([
  { name: "damaged workbook", bytes: bytesOf("PK no spreadsheet"), problem: undefined },
  { name: "picture", bytes: oldBytesOf("\x89PNG\0\0\0"), problem: "damaged" },
  { name: "text whose rows run into one", bytes: bytesOf('A;B\n"1;2\n3;4'), problem: undefined },
  {
    name: "workbook from before 2007",
    bytes: oldBytesOf("\xd0\xcf\x11\xe0W\0o\0r\0k\0b\0o\0o\0k\0"),
    problem: "old",
  },
  { name: "file without anything", bytes: bytesOf(""), problem: "empty" },
  { name: "file that only names its columns", bytes: bytesOf("Name;Ort\n;"), problem: "empty" },
  {
    name: "protected workbook",
    bytes: oldBytesOf(`\xd0\xcf${[..."EncryptedPackage"].join("\0")}\0`),
    problem: "protected",
  },
  {
    name: "file that would fill the memory",
    bytes: withSize(zipSync({ "xl/worksheets/sheet1.xml": new Uint8Array(1000) }), 2 ** 31),
    problem: "too large",
  },
  {
    name: "workbook with a text in its farthest corner",
    bytes: zipSync({
      "xl/worksheets/sheet1.xml": bytesOf('<c t="str" r="XFD1048576"><v>x</v></c>'),
    }),
    problem: "too large",
  },
  {
    name: "text with thousands of columns",
    bytes: bytesOf("A;".repeat(9999)),
    problem: "too large",
  },
])("a $name is refused", async ({ bytes, problem }) => {
  // The refusal becomes a value here, so a file that is read after all fails the next check.
  const refusal = await parseSpreadsheet(bytes.buffer as ArrayBuffer).catch((error) => error);
  expect(refusal).toBeInstanceOf(Error);
  expect(refusal.problem).toBe(problem);
});

/** Changes how large the one file of an archive is, as its list of files says. */
function withSize(archive: Uint8Array, size: number): Uint8Array {
  // The array may begin inside a larger buffer, so places are counted from its own first byte.
  const view = new DataView(archive.buffer, archive.byteOffset);
  const isEntry = (at: number) => view.getUint32(at, true) === 0x02014b50;
  // Four bytes are read at a time, and the bound keeps the last reading within the archive.
  const at = archive.findIndex((_, index) => index < archive.length - 4 && isEntry(index));
  // Only the stated size grows to 2 GB, while the content stays at 1000 bytes: the refusal has to
  // come from the statement, before anything is unpacked.
  view.setUint32(at + 24, size, true);
  return archive;
}
