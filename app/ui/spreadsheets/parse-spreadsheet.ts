import { parseCsv } from "./parse-csv";
import { type ReadSheet, UnreadableSpreadsheet } from "./read-spreadsheet";
import { takeNumbersAsShown } from "./shown-numbers";

/** Unpacked. A few bytes can be packed so that they fill the memory. */
const LARGEST_CONTENT = 200 * 1024 * 1024;
/** Up to the last that holds something, with all that are empty before it. */
const MOST_CELLS = 10_000_000;
/** Each is a line on the page. */
const MOST_COLUMNS = 500;

/** Rejects with an UnreadableSpreadsheet, or whatever else is wrong with a file. */
export async function parseSpreadsheet(bytes: ArrayBuffer): Promise<ReadSheet> {
  const cells = await readCells(bytes);
  const width = cells.reduce((most, row) => Math.max(most, row.findLastIndex(Boolean) + 1), 0);
  if (width > MOST_COLUMNS) throw new UnreadableSpreadsheet("too large");
  const places = Array.from({ length: width }, (_, place) => place);
  // Else the names of the columns would be a person where something empty stands above them.
  const filled = cells.filter((row) => row.some(Boolean));
  const [columns, ...rows] = filled.map((row) => places.map((place) => row[place] ?? ""));
  if (rows.length === 0) throw new UnreadableSpreadsheet("empty");
  return { columns: columns!, rows };
}

async function readCells(bytes: ArrayBuffer): Promise<string[][]> {
  const [first, second] = new Uint8Array(bytes);
  if (first === 0x50 && second === 0x4b) return readWorkbook(bytes);
  if (first === 0xd0 && second === 0xcf) throw new UnreadableSpreadsheet(problemOfBox(bytes));
  const text = decode(bytes);
  if (text.includes("\0")) throw new UnreadableSpreadsheet("damaged");
  return parseCsv(text);
}

async function readWorkbook(bytes: ArrayBuffer): Promise<string[][]> {
  const [{ strFromU8, unzipSync, zipSync }, { readSheet }] = await Promise.all([
    import("fflate"),
    import("read-excel-file/universal"),
  ]);
  let size = 0;
  const parts = unzipSync(new Uint8Array(bytes), {
    filter: ({ name, originalSize }) => {
      size += originalSize;
      if (size > LARGEST_CONTENT) throw new UnreadableSpreadsheet("too large");
      return /\.(xml|rels)$/.test(name);
    },
  });
  const isTooLarge = Object.values(parts).some((part) => countCells(strFromU8(part)) > MOST_CELLS);
  if (isTooLarge) throw new UnreadableSpreadsheet("too large");
  const workbook = takeNumbersAsShown(parts) ? zipSync(parts, { level: 0 }).buffer : bytes;
  return (await readSheet(workbook)).map((row) => row.map(textOf));
}

/** One text in the farthest corner makes a sheet as large as it can be. */
function countCells(xml: string): number {
  let [columns, rows] = [0, 0];
  for (const [, letters, row] of xml.matchAll(
    /<(?:\w+:)?c\s[^>]*?\br="([A-Z]+)(\d+)"[^>]*(?<!\/)>/g,
  )) {
    const column = [...letters!].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0);
    columns = Math.max(columns, column);
    rows = Math.max(rows, Number(row));
  }
  return columns * rows;
}

function textOf(cell: unknown): string {
  if (cell instanceof Date) {
    // As it stands there, whatever the clock of this device says. A time of day has no year.
    const text = cell.toISOString();
    return text < "1900" ? text.slice(11, 16) : text.slice(0, 10);
  }
  return String(cell ?? "").trim();
}

/** Protected workbooks are boxes of another kind, and so are those of programs from before 2007. */
function problemOfBox(bytes: ArrayBuffer): UnreadableSpreadsheet["problem"] {
  const text = new TextDecoder("utf-16le").decode(bytes.slice(0, bytes.byteLength & ~1));
  if (text.includes("EncryptedPackage")) return "protected";
  return /Workbook|Book\0/.test(text) ? "old" : "damaged";
}

/** Programs write text in the letters of the world or, on older ways, in those of western Windows. */
function decode(bytes: ArrayBuffer): string {
  const [first, second] = new Uint8Array(bytes);
  if (first === 0xff && second === 0xfe) return new TextDecoder("utf-16le").decode(bytes);
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder("windows-1252").decode(bytes);
  }
}
