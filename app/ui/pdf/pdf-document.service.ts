import type { Content, TDocumentDefinitions } from "pdfmake/interfaces";
import { ColorService } from "@/base/colors/color.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { download } from "@/base/utils/download";
import { BASE_CONFIG, Config } from "@/config";
import { openDocument } from "@/device/documents";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { toPrintable } from "./printable";
import { renderPdf } from "./render-pdf";

export interface PdfDocument {
  /** Also names the file. */
  title: string;
  content: Content[];
  /** Data addresses by the names under which the content shows them. */
  images?: Record<string, string>;
  isLandscape?: boolean;
}

/** A document, or what is still being put together for one. */
type Upcoming = PdfDocument | Promise<PdfDocument>;

/** Makes every PDF of the app, in one look. */
export class PdfDocumentService {
  private readonly notifications = inject(NotificationFactory);

  /** Rejects when there is no PDF; the person has been told then. */
  async generatePdf(upcoming: Upcoming): Promise<File> {
    this.notifications.showWithSpinner();
    try {
      const document = await upcoming;
      const pdf = await renderPdf(this.definitionOf(document));
      this.notifications.hide();
      return new File([pdf], `${document.title}.pdf`, { type: pdf.type });
    } catch (error) {
      vlRemoteLogger.error("PdfDocumentService: Error creating pdf", error);
      void this.notifications.unexpectedError();
      throw error;
    }
  }

  async generateAndOpenPdf(upcoming: Upcoming): Promise<void> {
    if (!Config.IsBuildTargetBrowser) return this.openOnDevice(upcoming);
    // Browsers let a page open a window only right after the tap.
    const page = window.open("", "_blank");
    const file = await this.generatePdf(upcoming).catch(() => undefined);
    if (!file) page?.close();
    else if (page) page.location.href = URL.createObjectURL(file);
    else await download(file, safeName(file.name));
  }

  async generateAndDownloadPdf(upcoming: Upcoming): Promise<void> {
    if (!Config.IsBuildTargetBrowser) return this.openOnDevice(upcoming);
    const file = await this.generatePdf(upcoming).catch(() => undefined);
    if (file) await download(file, safeName(file.name));
  }

  /** Adds the line that says who wrote something. It takes no room: what follows needs space above it. */
  addUser(content: Content[], name: string, image: string, date: string): void {
    const writtenAt = inject(VlDateFormatService).formatDateAndTime(date, { withYear: true });
    content.push(
      { image, fit: [25, 25], relativePosition: { x: 0, y: 0 } },
      { text: name, fontSize: 10, relativePosition: { x: 40, y: 0 } },
      { text: writtenAt, fontSize: 9, color: "grey", relativePosition: { x: 40, y: 15 } },
    );
  }

  private async openOnDevice(upcoming: Upcoming): Promise<void> {
    const file = await this.generatePdf(upcoming).catch(() => undefined);
    if (!file) return;
    try {
      await openDocument(new File([file], safeName(file.name), { type: file.type }));
    } catch (error) {
      vlRemoteLogger.error("PdfDocumentService: Error opening pdf", error);
      void this.notifications.unexpectedError();
    }
  }

  private definitionOf({ title, content, images, isLandscape }: PdfDocument): TDocumentDefinitions {
    const { primaryColor = "#000000" } = inject(TenantConfigurationService).getTenantProperties();
    return {
      pageSize: "A4",
      pageOrientation: isLandscape ? "landscape" : "portrait",
      info: { title, author: BASE_CONFIG.settings.makerName },
      content: toPrintable(content),
      images,
      styles: {
        header: { fontSize: 24, margin: [0, 0, 0, 35], alignment: "center" },
        subHeader: { fontSize: 16, margin: [0, 40, 0, 30], alignment: "center" },
        field: { fontSize: 11, margin: [0, 3, 0, 3] },
        accountDetailsField: { bold: true, fontSize: 10, color: "#6D7173" },
        tableHeader: {
          bold: true,
          fontSize: 13,
          color: inject(ColorService).getTextColor(primaryColor),
          fillColor: primaryColor,
        },
      },
    };
  }
}

/** As every system takes it. */
const safeName = (name: string) => name.replace(/[^\w.-]/g, "_");
