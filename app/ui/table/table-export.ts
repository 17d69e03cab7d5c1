import { vlRemoteLogger } from "@/base/log/remote-logger";
import { download } from "@/base/utils/download";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { reportMissingCode } from "@/ui/notification/report-missing-code";
import { PdfDocumentService } from "@/ui/pdf/pdf-document.service";

/** What goes into a file: the titles of the columns, and what the rows hold in them. */
export interface TableContent {
  title: string;
  columns: string[];
  rows: (string | number)[][];
}

/** In characters, as spreadsheets measure. */
const NUMBER_WIDTH = 15;
/** Of a cell. Spreadsheet programs call a file with a longer one broken. */
const LONGEST_TEXT = 32_767;

export async function exportToExcel({ title, columns, rows }: TableContent): Promise<void> {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner();
  try {
    const { default: writeExcelFile } = await import("write-excel-file/universal");
    // A text stays a text, also where it begins as a formula does.
    const file = await writeExcelFile(
      [
        [{ value: excelCell(title), fontWeight: "bold", fontSize: 14 }],
        columns.map((column) => ({ value: excelCell(column), fontWeight: "bold" })),
        ...rows.map((cells) => cells.map(excelCell)),
      ],
      {
        columns: columns.map((column, index) => ({
          width: widthOf([column, ...rows.map((row) => row[index]!)]),
        })),
      },
    ).toBlob();
    download(file, `${title}.xlsx`);
    notifications.hide();
  } catch (error) {
    vlRemoteLogger.error("Table: Error writing a spreadsheet", error);
    void reportMissingCode();
  }
}

export function exportToCsv({ title, columns, rows }: TableContent): void {
  const lines = [columns, ...rows].map((cells) => cells.map(csvCell).join(","));
  // The mark at the beginning tells spreadsheet programs how letters beyond English are written.
  download(new Blob(["\uFEFF", lines.join("\r\n")], { type: "text/csv" }), `${title}.csv`);
}

export function exportToPdf({ title, columns, rows }: TableContent): Promise<void> {
  return inject(PdfDocumentService).generateAndDownloadPdf({
    title,
    isLandscape: true,
    content: [
      { text: title, style: "header" },
      {
        layout: "lightHorizontalLines",
        table: {
          headerRows: 1,
          body: [columns.map((text) => ({ text, style: "tableHeader" })), ...rows],
        },
      },
    ],
  });
}

/**
 * A spreadsheet program would run a text that begins as a formula does, whoever has written it. It takes
 * the apostrophe for the sign that it is a text.
 */
function csvCell(value: string | number): string {
  if (typeof value === "number") return String(value);
  const text = /^[=+\-@\t\r]/.test(value) ? `'${value}` : value;
  return `"${text.replaceAll('"', '""')}"`;
}

/**
 * The package that writes the file would take "constructor" for a text that it has written before. A sign
 * that never gets into files keeps the two apart.
 */
function excelCell(value: string | number): string | number {
  if (typeof value === "number") return Number.isFinite(value) ? value : "";
  const text = value.slice(0, LONGEST_TEXT);
  return text in Object.prototype ? `${text}\0` : text;
}

function widthOf(cells: (string | number)[]): number {
  const lengths = cells.map((cell) => (typeof cell === "number" ? NUMBER_WIDTH : cell.length));
  return lengths.reduce((most, length) => Math.max(most, length), 0) + 1;
}
