import dayjs from "dayjs";
import { download } from "@/base/utils/download";
import type { Cell } from "./write-spreadsheet";

/** Hands people a table as text. The first row names the columns. */
export function writeCsvFile(name: string, rows: readonly (readonly Cell[])[]): Promise<void> {
  const lines = rows.map((cells) => cells.map(csvCell).join(","));
  // The mark at the beginning tells spreadsheet programs how letters beyond English are written.
  return download(new Blob(["\uFEFF", lines.join("\r\n")], { type: "text/csv" }), `${name}.csv`);
}

/**
 * A spreadsheet program would run a text that begins as a formula does, whoever has written it. It takes
 * the apostrophe for the sign that it is a text.
 */
function csvCell(value: Cell): string {
  if (typeof value === "number") return String(value);
  const text = value instanceof Date ? dayjs(value).format("YYYY-MM-DD") : (value ?? "");
  return `"${(/^[=+\-@\t\r]/.test(text) ? `'${text}` : text).replaceAll('"', '""')}"`;
}
