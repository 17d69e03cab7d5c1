import { download } from "@/base/utils/download";
import { writeCsvFile } from "./write-csv";

export type Cell = string | number | Date | undefined;

interface Sheet {
  /** Missing where there is only one. */
  name?: string;
  /** Stands in large letters above the rows. */
  title?: string;
  /** The first one names the columns. */
  rows: readonly (readonly Cell[])[];
}

/** In characters, as spreadsheets measure. */
const NUMBER_WIDTH = 15;
/** Of a cell. Spreadsheet programs call a file with a longer one broken. */
const LONGEST_TEXT = 32_767;

/** Hands people a spreadsheet. Its package comes with the first one. */
export async function writeExcelFile(filename: string, sheets: readonly Sheet[]): Promise<void> {
  const { default: write } = await import("write-excel-file/universal");
  const written = sheets.map(({ name, title, rows: [head = [], ...others] }) => ({
    sheet: name,
    // A text stays a text, also where it begins as a formula does.
    data: [
      ...(title ? [[{ value: excelCell(title), fontWeight: "bold" as const, fontSize: 14 }]] : []),
      head.map((cell) => ({ value: excelCell(cell), fontWeight: "bold" as const })),
      ...others.map((cells) => cells.map(toCell)),
    ],
    columns: widthsOf([head, ...others]).map((width) => ({ width })),
  }));
  await download(await write(written).toBlob(), `${filename}.xlsx`);
}

/** As text where the name ends so, else as a workbook. */
export async function writeSpreadsheet(filename: string, sheet: Sheet): Promise<void> {
  if (/\.csv$/i.test(filename)) await writeCsvFile(filename.slice(0, -4), sheet.rows);
  else await writeExcelFile(filename.replace(/\.xlsx$/i, ""), [sheet]);
}

function toCell(value: Cell) {
  return value instanceof Date
    ? { value: asInSheet(value), type: Date, format: "yyyy-mm-dd" }
    : { value: excelCell(value) };
}

/** Spreadsheets know no time zones: their package writes a moment as it is in Greenwich. */
function asInSheet(date: Date): Date {
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
}

/**
 * The package that writes the file would take "constructor" for a text that it has written before. A sign
 * that never gets into files keeps the two apart.
 */
function excelCell(value: Cell): string | number | Date {
  if (value instanceof Date) return value;
  if (typeof value === "number") return Number.isFinite(value) ? value : "";
  const text = (value ?? "").slice(0, LONGEST_TEXT);
  return text in Object.prototype ? `${text}\0` : text;
}

/** Of each column, also of those that the first row doesn't have. */
function widthsOf(rows: readonly (readonly Cell[])[]): number[] {
  const widths: number[] = [];
  for (const cells of rows) {
    for (const [column, cell] of cells.entries()) {
      const length = typeof cell === "string" ? cell.length : cell === undefined ? 0 : NUMBER_WIDTH;
      widths[column] = Math.max(widths[column] ?? 0, length + 1);
    }
  }
  return widths;
}
