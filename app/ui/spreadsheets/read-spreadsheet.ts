/** A sheet that somebody has made elsewhere. Its first row names the columns. */
export interface XlsxSheetData {
  cols: { fieldId: number; fieldName: string }[];
  /** By the number of the column. Empty cells and rows are missing. */
  data: Record<number, { fieldName: string; value: string }>[];
}

export class UnreadableSpreadsheet extends Error {
  constructor(readonly isPasswordProtected: boolean) {
    super("This file can't be read as a spreadsheet");
  }
}

/** Reads the first sheet of a file. */
export async function readSpreadsheet(file: Blob): Promise<XlsxSheetData> {
  const bytes = await file.arrayBuffer();
  const rows = await readRows(bytes).catch(() => undefined);
  if (!rows?.[0]) throw new UnreadableSpreadsheet(isEncrypted(bytes));
  const [head, ...rest] = rows;
  const cols = head.map((fieldName, fieldId) => ({ fieldId, fieldName }));
  const data = rest.map((cells) => {
    const filled = cols.filter(({ fieldId }) => cells[fieldId]);
    return Object.fromEntries(
      filled.map(({ fieldId, fieldName }) => [fieldId, { fieldName, value: cells[fieldId]! }]),
    );
  });
  return { cols, data: data.filter((row) => Object.keys(row).length > 0) };
}

async function readRows(bytes: ArrayBuffer): Promise<string[][] | undefined> {
  const { default: read } = await import("read-excel-file/universal");
  const [sheet] = await read(bytes);
  return sheet?.data.map((row) => row.map(textOf));
}

function textOf(cell: unknown): string {
  // The day as it stands there, whatever the clock of this device says.
  if (cell instanceof Date) return cell.toISOString().slice(0, 10);
  return String(cell ?? "").trim();
}

/** A protected spreadsheet is a box of another kind, with a part of this name. */
function isEncrypted(bytes: ArrayBuffer): boolean {
  return new TextDecoder("utf-16le")
    .decode(bytes.slice(0, bytes.byteLength & ~1))
    .includes("EncryptedPackage");
}
