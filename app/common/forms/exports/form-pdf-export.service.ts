/*
 * Turns one form into a pdfmake document, which is then opened or downloaded. The course of the
 * form gives a block for each station and the known questions give a block each; title, logo,
 * status and a dashed line are put around them in a fixed order. Pictures are loaded while the
 * blocks are built, so the PDF service receives a promise that settles once everything is there.
 */
import type { Content } from "pdfmake/interfaces";
import { colon } from "@/base/language/colon";
import { t } from "@/base/language/texts";
import { isPicture } from "@/common/documents/document-facts";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { getDocumentUrl } from "@/common/documents/document-urls";
import { loadPictureData, loadTenantLogo, showable } from "@/common/images/picture-data";
import { UserCacheService } from "@/common/users/user-cache.service";
import { getUserBase64Image } from "@/common/users/user-picture";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type PdfDocument, PdfDocumentService } from "@/ui/pdf/pdf-document.service";
import type { FormFieldConfig, FormInstance } from "../form";
import { courseOf, type Station } from "../form-course";
import { countFiles, countImages, isKnown, textOf, writeAnswer } from "../questions/question-types";

/** Puts one form on paper: who has had it, and every question with its answer and pictures. */
export class FormPdfExportService {
  private readonly pdf = inject(PdfDocumentService);

  /** Of a failure, the person is told. */
  async generateFormPdf(form: FormInstance, opens = false): Promise<void> {
    // Handed on without await: the PDF service gets the promise before the data is loaded, and a
    // failure while loading surfaces there.
    const document = this.toDocument(form);
    await (opens
      ? this.pdf.generateAndOpenPdf(document)
      : this.pdf.generateAndDownloadPdf(document));
  }

  private async toDocument(form: FormInstance): Promise<PdfDocument> {
    const { stations, status } = courseOf(form);
    // All is loaded side by side, yet Promise.all keeps stations and questions in their order,
    // whichever is ready first. A single rejection fails the whole document.
    const [logo, people, questions] = await Promise.all([
      loadTenantLogo(),
      Promise.all(stations.map((station) => this.describeStation(station))),
      Promise.all(form.items.filter(isKnown).map((item) => describeQuestion(form, item))),
    ]);
    const title = textOf(form.title);
    // The image name "logo" refers to the entry under images in the returned document. Its
    // relative position takes it out of the flow, so the title starts at the same height.
    const content: Content[] = [
      { image: "logo", fit: [65, 65], relativePosition: { x: 420, y: 0 } },
      {
        columns: [{ text: title, width: 250, fontSize: 18, margin: [0, 10, 0, 10] }, { text: "" }],
      },
      ...people.flat(),
    ];
    if (status) {
      const name = { text: `${t("common.label.status")}${colon()} `, bold: true };
      content.push({ text: [name, status], fontSize: 12 });
    }
    content.push(SEPARATOR, ...questions.flat());
    return { title, content, images: { logo } };
  }

  private async describeStation({ label, step: { userId, at } }: Station): Promise<Content[]> {
    // A step without a user id leaves no block at all, not even the heading.
    if (!userId) return [];
    // A portrait that cannot be loaded becomes an empty string and the person is still printed,
    // while a failing user lookup fails the document.
    const [{ smallProfile }, picture] = await Promise.all([
      inject(UserCacheService).getUser(userId),
      getUserBase64Image(userId).catch(() => ""),
    ]);
    const content: Content[] = [heading(t(label))];
    this.pdf.addUser(content, smallProfile.userDisplayName, showable(picture), at);
    // The person takes no room of his own.
    content.push({ text: "", fontSize: 12, margin: [0, 40, 0, 0] });
    return content;
  }
}

const SEPARATOR: Content = {
  margin: [0, 10, 0, 10],
  canvas: [
    {
      type: "line",
      x1: 0,
      y1: 0,
      x2: 485,
      y2: 0,
      dash: { length: 5 },
      lineWidth: 0.5,
      lineColor: "#A0A2A5",
    },
  ],
};

const heading = (text: string): Content => ({
  text,
  fontSize: 12,
  bold: true,
  margin: [0, 0, 0, 5],
});

async function describeQuestion(form: FormInstance, item: FormFieldConfig): Promise<Content[]> {
  const title = heading(textOf(item.title));
  // Questions of other types get an empty list here, and so do uploads without one usable picture.
  // Both are then written as plain text.
  const pictures = await loadPictures(form, item);
  if (pictures.length === 0) {
    const text = answerOf(item) || `[${t("common.label.empty")}]`;
    return [title, { text, fontSize: 10, margin: [0, 0, 0, 15] }];
  }
  // What was uploaded but is not shown as a picture. Of five ids with three pictures, two are
  // left, so the line counts two files and three images.
  const others = filesOf(item).length - pictures.length;
  const counts = [...(others > 0 ? [countFiles(others)] : []), countImages(pictures.length)];
  return [
    title,
    { text: counts.join(", "), fontSize: 9, margin: [0, 0, 0, 15] },
    ...pictures.map((image): Content => {
      return { image, fit: [440, 420], alignment: "center", margin: [0, 10, 0, 10] };
    }),
  ];
}

const filesOf = ({ values }: FormFieldConfig) =>
  (values ?? []).filter((id) => typeof id === "string");

function answerOf(item: FormFieldConfig): string {
  const { type, year, month, day, hour, minute, values } = item;
  // A year is enough for a date: a missing month becomes January, as Date counts months from 0,
  // and a missing day the first. Year 2026 with month 4 and no day is 1 May 2026.
  if (type === "DATE" && year) {
    const date = new Date(year, month ?? 0, day ?? 1);
    return inject(VlDateFormatService).formatDate(date, { withYear: true });
  }
  // Hour 0 is midnight and a proper answer, hence the comparison with null. Hour 9 with minute 5
  // gives 9:05, without a minute 9:00.
  if (type === "TIME" && hour != null) return `${hour}:${String(minute ?? 0).padStart(2, "0")}`;
  // An empty list is still written as a count; only missing values fall through to writeAnswer.
  if (type === "UPLOAD_DOCUMENT" && values) return countFiles(filesOf(item).length);
  if (type === "UPLOAD_IMAGE" && values) return countImages(filesOf(item).length);
  return writeAnswer(item);
}

/** As they were uploaded. A file that is not to be had counts among those that are no pictures. */
async function loadPictures(
  { templateId, id: formId }: FormInstance,
  item: FormFieldConfig,
): Promise<string[]> {
  if (item.type !== "UPLOAD_DOCUMENT" && item.type !== "UPLOAD_IMAGE") return [];
  const reference = { templateId, formId, itemId: item.id! };
  const lookup = inject(DocumentLookupService);
  // Each id yields one picture or an empty array. flat() drops the empty arrays and keeps the
  // order of the ids.
  const pictures = await Promise.all(
    filesOf(item).map(async (id) => {
      const file = await lookup.findMetadataForFormDocument(reference, id);
      if (!file || file.loadingDocumentError || !isPicture(file)) return [];
      const picture = loadPictureData(getDocumentUrl(file, "large")!);
      return picture.then(showable).catch(isGone);
    }),
  );
  return pictures.flat();
}

/**
 * Turns "not found" into no picture. Any other error is thrown again and ends the export, so that
 * no picture is silently missing for a passing reason.
 */
function isGone(error: unknown): [] {
  if (inject(ServerErrorService).notFound(error)) return [];
  throw error;
}
