/*
 * Loads the answers to many forms, has toExportTable make rows of them, and hands those over as an
 * Excel file or a PDF. Each way in shows the spinner while loading, and write hides it once the
 * spreadsheet is done. A single export passes its failure straight to the caller, while
 * exportSendings collects failures and reports them together after the last file.
 */
import dayjs from "dayjs";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { loadTenantLogo } from "@/common/images/picture-data";
import { toTypedNumber } from "@/common/profile-fields/decimal-number";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type PdfDocument, PdfDocumentService } from "@/ui/pdf/pdf-document.service";
import { type Cell, writeExcelFile } from "@/ui/spreadsheets/write-spreadsheet";
import type { FormExportData, FormSending, FormTemplate } from "../form";
import { FormDataService } from "../form-data.service";
import { textOf } from "../questions/question-types";
import { toExportTable } from "./export-table";

/** Hands people the answers to many forms at once. It rejects where they get none, and has told them so. */
export class FormExportService {
  private readonly data = inject(FormDataService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  async generateExportFileAllForms({ id, title, items }: FormTemplate): Promise<void> {
    const data = await this.load("all forms", this.data.loadAllFormsExport(id));
    // The answers bring their words: what could be chosen then may be gone from the template.
    const questions = items.map((item) => ({ ...item, choices: undefined, columns: undefined }));
    // Titles and rows of the questions still come from the template. Only choices and columns are
    // gone, so an id without words in the answer is written as it is and not as unknown.
    await this.write(textOf(title), toExportTable(data, questions));
  }

  async generateExportFileCampaignOrSurvey(sending: FormSending, asPdf = false): Promise<void> {
    const title = textOf(sending.title);
    const data = await this.load("multiple", this.loadSending(sending));
    // Here the questions keep their choices and columns, since the sending has its own items to
    // look ids up in.
    const table = toExportTable(data, sending.items);
    if (!asPdf) return this.write(title, table);
    await inject(PdfDocumentService).generateAndDownloadPdf(toPdf(title || "Export", table));
  }

  /** Each in a file of its own. Where one fails, the others arrive all the same. */
  async exportSendings(sendings: FormSending[]): Promise<void> {
    const missing: string[] = [];
    // One after the other: each file is written before the next sending is loaded.
    for (const sending of sendings) {
      const title = textOf(sending.title);
      this.notifications.showWithSpinner();
      const doing = "FormCacheService: Error loading multiple export";
      try {
        const data = await this.serverErrors.logged(doing, this.loadSending(sending));
        // When writing fails, write shows a message of its own and throws again, so that sending
        // is listed among the missing too.
        await this.write(title, toExportTable(data, sending.items));
      } catch {
        missing.push(title || t("common.label.no_title"));
      }
    }
    if (missing.length === 0) return;
    const text = t("form-view-answers.notification.title.not_exported");
    void this.notifications.error(missing.join(", "), text);
    // Thrown only after every sending has had its turn, so a rejection doesn't mean that no file
    // arrived.
    throw new Error(text);
  }

  private loadSending({ templateId, refId }: FormSending): Promise<FormExportData> {
    return this.data.loadMultipleExport(templateId, refId.id);
  }

  /**
   * The request is already under way when it is passed in; this adds the spinner and the handling
   * of a failure.
   */
  private load(which: string, answer: Promise<FormExportData>): Promise<FormExportData> {
    this.notifications.showWithSpinner();
    return this.serverErrors.told(`FormCacheService: Error loading ${which} export`, answer);
  }

  private async write(title: string, rows: Cell[][]): Promise<void> {
    try {
      // The time in the name tells apart exports that share a title, or have none.
      await writeExcelFile(`Export ${dayjs().format()} - ${title}`, [{ name: "Export", rows }]);
      this.notifications.hide();
    } catch (error) {
      vlRemoteLogger.error("FormExportService: Error writing a spreadsheet", error);
      void this.notifications.unexpectedError();
      // Callers depend on this: exportSendings notes the sending as missing, and the other exports
      // reject.
      throw error;
    }
  }
}

/**
 * The first row becomes the head of the table and the others its body. The widths are made from
 * the head, so every row needs as many cells as it has, which toExportTable ensures.
 */
async function toPdf(title: string, [head = [], ...rows]: Cell[][]): Promise<PdfDocument> {
  // The PDF takes text only. Empty cells become "" because String would otherwise write
  // "undefined", and numbers are turned into text before toTypedNumber gets them.
  const written = (cells: Cell[]) =>
    cells.map((cell) => (typeof cell === "number" ? toTypedNumber(`${cell}`) : String(cell ?? "")));
  return {
    title,
    isLandscape: true,
    images: { logo: await loadTenantLogo() },
    content: [
      {
        margin: [0, 0, 0, 20],
        columns: [
          { text: title, fontSize: 18, alignment: "left" },
          { image: "logo", fit: [70, 70], alignment: "right" },
        ],
      },
      {
        table: {
          headerRows: 1,
          dontBreakRows: true,
          widths: head.map(() => "auto"),
          body: [
            written(head).map((text) => ({ text, style: "tableHeader" })),
            ...rows.map(written),
          ],
        },
        layout: {
          // Row 0 is the head, so it is shaded, and after it every second row: 2, 4 and so on.
          // With both line widths at 0, the shading alone separates the rows.
          fillColor: (row) => (row % 2 === 0 ? "#CCCCCC" : null),
          hLineWidth: () => 0,
          vLineWidth: () => 0,
        },
      },
    ],
  };
}
