/*
 * Turns the titles and rows of a table into a workbook, a CSV file or a PDF. Each export puts the
 * column titles before the rows and leaves the writing to another module. The workbook alone shows
 * a spinner and reports its own failure; the other two hand their promise to the caller.
 */
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { PdfDocumentService } from "@/ui/pdf/pdf-document.service";
import { writeCsvFile } from "@/ui/spreadsheets/write-csv";
import { writeExcelFile } from "@/ui/spreadsheets/write-spreadsheet";

/** What goes into a file: the titles of the columns, and what the rows hold in them. */
export interface TableContent {
  title: string;
  columns: string[];
  /**
   * Cells stand in the order of the columns, as nothing else links them.
   */
  rows: (string | number)[][];
}

/**
 * Resolves also when writing fails, since the error is caught here: a caller can't tell from the
 * promise.
 */
export async function exportToExcel({ title, columns, rows }: TableContent): Promise<void> {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner();
  try {
    await writeExcelFile(title, [{ title, rows: [columns, ...rows] }]);
    notifications.hide();
  } catch (error) {
    vlRemoteLogger.error("Table: Error writing a spreadsheet", error);
    void notifications.unexpectedError();
  }
}

export function exportToCsv({ title, columns, rows }: TableContent): Promise<void> {
  return writeCsvFile(title, [columns, ...rows]);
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
