import type { Content } from "pdfmake/interfaces";
import { t } from "@/base/language/texts";
import { EditedRecord } from "@/base/records/edited-record";
import { UserService } from "@/base/session/user.service";
import { toDataUrl } from "@/base/utils/data-url";
import { chooseFiles } from "@/common/files/choose-files";
import { loadTenantLogo, showable } from "@/common/images/picture-data";
import { UserCacheService } from "@/common/users/user-cache.service";
import { getUserBase64Image } from "@/common/users/user-picture";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";
import { type PdfDocument, PdfDocumentService } from "@/ui/pdf/pdf-document.service";

/** Makes a PDF document of a message, so that its sender learns who has opened it. */
export class ImportantMessageController extends DialogController<{ groupId: string }, File> {
  private readonly pdf = inject(PdfDocumentService);
  private readonly me = inject(UserService).getUserId()!;

  readonly edited = new EditedRecord({ subject: "", content: "" });
  /**
   * The key contains the group's id, so drafts for two groups don't share an entry.
   */
  readonly kept = keepChanges(`important-message/${this.parameters.groupId}`, this.edited);
  /** A data address, as the document needs it. */
  base64ImageUrl?: string;
  isSending = false;

  get maySend(): boolean {
    const { subject, content } = this.edited.draft;
    // A subject alone is not enough, nor is a text alone; a picture is, with or without words.
    return Boolean((subject && content) || this.base64ImageUrl);
  }

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges || Boolean(this.base64ImageUrl);
  }

  async uploadImage(): Promise<void> {
    const [imageFile] = await chooseFiles({ onlyImages: true });
    // If nothing is chosen here, or cropping gives nothing below, the earlier picture stays.
    if (!imageFile) return;
    const picture = await inject(VlModalService).showImageCrop({ imageFile });
    if (picture) this.base64ImageUrl = await toDataUrl(picture);
  }

  showPreview(): void {
    // Hands over the promise, not the finished document: the service is called while logo and user
    // are still loading.
    void this.pdf.generateAndOpenPdf(this.toDocument());
  }

  async sendImportantMessage(): Promise<void> {
    // `isSending` stops a second tap from making a second file while the first is in the works.
    if (!this.maySend || this.isSending) return;
    this.isSending = true;
    try {
      // The file is awaited before the dialog closes, so a failure leaves the dialog open with
      // everything in it.
      this.closeModal(await this.pdf.generatePdf(this.toDocument()));
    } catch {
      // The person has been told, and may try again.
    } finally {
      this.isSending = false;
    }
  }

  private async toDocument(): Promise<PdfDocument> {
    // Without the user's picture the document is still made; if the logo or the user can't be
    // loaded, the whole of it fails.
    const [logo, currentUser, { smallProfile }] = await Promise.all([
      loadTenantLogo(),
      getUserBase64Image(this.me).catch(() => ""),
      inject(UserCacheService).getUser(this.me),
    ]);
    const { subject, content: text } = this.edited.draft;
    const content: Content[] = [];
    // Only a text brings the logo and a large subject: size 18 with 30 above it. Without a text
    // the subject is set at 12, with no space above.
    if (text) content.push({ image: "logo", fit: [65, 65], alignment: "center" });
    if (subject) {
      content.push({ text: subject, fontSize: text ? 18 : 12, margin: [0, text ? 30 : 0, 0, 0] });
    }
    if (text) content.push({ text, fontSize: 12, margin: [0, 20, 0, 40] });
    if (this.base64ImageUrl) {
      const image = this.base64ImageUrl;
      content.push({ image, fit: [380, 450], alignment: "center", margin: [0, 10, 0, 10] });
    }
    const now = new Date().toISOString();
    // Comes last, after all other content. The name "currentUser" has to match the key in `images`
    // below, as "logo" does above.
    this.pdf.addUser(content, smallProfile.userDisplayName, "currentUser", now);
    const images = { logo, currentUser: showable(currentUser) };
    return { title: subject || t("common.label.image"), content, images };
  }
}
