import { vlRemoteLogger } from "@/base/log/remote-logger";
import { download } from "@/base/utils/download";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { reportMissingCode } from "@/ui/notification/report-missing-code";
import { PdfDocumentService } from "@/ui/pdf/pdf-document.service";
import { writeExcelFile } from "@/ui/spreadsheets/write-spreadsheet";

/** What goes into a file: the titles of the columns, and what the rows hold in them. */
export interface TableContent {
  title: string;
  columns: string[];
  rows: (string | number)[][];
}

export async function exportToExcel({ title, columns, rows }: TableContent): Promise<void> {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner();
  try {
    await writeExcelFile(title, [{ title, rows: [columns, ...rows] }]);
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
