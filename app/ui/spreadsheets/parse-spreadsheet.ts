import { parseCsv } from "./parse-csv";
import { type ReadSheet, UnreadableSpreadsheet } from "./read-spreadsheet";

/** Unpacked. A few bytes can be packed so that they fill the memory. */
const LARGEST_CONTENT = 400 * 1024 * 1024;

/** Rejects with an UnreadableSpreadsheet, or whatever else is wrong with a file. */
export async function parseSpreadsheet(bytes: ArrayBuffer): Promise<ReadSheet> {
  const cells = await readCells(bytes);
  const width = cells.reduce((most, row) => Math.max(most, row.findLastIndex(Boolean) + 1), 0);
  if (width === 0) throw new UnreadableSpreadsheet("damaged");
  const places = Array.from({ length: width }, (_, place) => place);
  const [columns, ...rows] = cells.map((row) => places.map((place) => row[place] ?? ""));
  return { columns: columns!, rows: rows.filter((row) => row.some(Boolean)) };
}

async function readCells(bytes: ArrayBuffer): Promise<string[][]> {
  const [first, second] = new Uint8Array(bytes);
  if (first === 0x50 && second === 0x4b) return readWorkbook(bytes);
  // A protected workbook is a box of another kind. So are those of programs from before 2007.
  if (first === 0xd0 && second === 0xcf) {
    throw new UnreadableSpreadsheet(isEncrypted(bytes) ? "protected" : "damaged");
  }
  const text = decode(bytes);
  if (text.includes("\0")) throw new UnreadableSpreadsheet("damaged");
  return parseCsv(text);
}

async function readWorkbook(bytes: ArrayBuffer): Promise<string[][]> {
  const [{ unzipSync }, { readSheet }] = await Promise.all([
    import("fflate"),
    import("read-excel-file/universal"),
  ]);
  let size = 0;
  unzipSync(new Uint8Array(bytes), {
    filter: ({ originalSize }) => {
      size += originalSize;
      return false;
    },
  });
  if (size > LARGEST_CONTENT) throw new UnreadableSpreadsheet("too large");
  return (await readSheet(bytes)).map((row) => row.map(textOf));
}

function textOf(cell: unknown): string {
  // The day as it stands there, whatever the clock of this device says.
  if (cell instanceof Date) return cell.toISOString().slice(0, 10);
  return String(cell ?? "").trim();
}

function isEncrypted(bytes: ArrayBuffer): boolean {
  return new TextDecoder("utf-16le")
    .decode(bytes.slice(0, bytes.byteLength & ~1))
    .includes("EncryptedPackage");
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
