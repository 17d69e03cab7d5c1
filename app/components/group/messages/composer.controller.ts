/*
 * Holds the text and files of one message to a group until it is sent. Text is stored as the
 * group's draft with each `write`, and a new controller for the same group starts from it. Files
 * are uploaded as soon as they are attached, and `maySend` holds the message back while one is
 * waiting or running. Sending hands everything over and leaves the composer empty for the next
 * message.
 */
import { shallowReactive } from "vue";
import { storedEntry } from "@/base/storage/stored-entry";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { FileUpload } from "@/common/documents/upload/file-upload";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { chooseFiles } from "@/common/files/choose-files";
import type { ChatMessage } from "@/common/messages/message";
import { MessagesSenderService } from "@/common/messages/messages-sender.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";

/** What people have written and not sent, by group. */
const drafts = storedEntry<Record<string, string>>("newMessage");

/** One message that is being written to a group. */
export class ComposerController extends Controller {
  text: string;
  uploads: FileUpload[] = shallowReactive([]);
  private previews = new Map<number, string>();

  constructor(private readonly groupId: string) {
    super();
    this.text = drafts.value?.[groupId] ?? "";
    this.untilEnd(() => this.forgetPreviews());
  }

  get maySend(): boolean {
    const isUploading = this.uploads.some(
      ({ state }) => state === "waiting" || state === "running",
    );
    return !isUploading && (this.hasText || this.uploads.length > 0);
  }

  write(text: string): void {
    this.text = text;
    drafts.value ??= {};
    // Markup without content leaves no draft: "<p> </p>" deletes the entry instead of storing it.
    if (this.hasText) drafts.value[this.groupId] = text;
    else delete drafts.value[this.groupId];
  }

  /** Answers whether there was something to send. */
  send(quoted?: ChatMessage): boolean {
    if (!this.maySend) return false;
    // Uploads without a document are left out, and `idsOf` relies on that when it reads the
    // `galleryId`.
    const sent = this.uploads.filter(({ document }) => document);
    const idsOf = (uploads: FileUpload[]) => uploads.map(({ document }) => document!.galleryId);
    const attachments = {
      imageEmbeddedGalleryIds: idsOf(sent.filter(({ info }) => info.isImage)),
      documentEmbeddedGalleryIds: idsOf(sent.filter(({ info }) => !info.isImage)),
    };
    const text = this.hasText ? this.text : "";
    // Not awaited: the composer is emptied at once, whatever becomes of the message.
    void inject(MessagesSenderService).sendTextMessage(this.groupId, text, attachments, quoted);
    this.write("");
    // Empties the same array in place, so whoever holds it sees the change.
    this.uploads.splice(0);
    this.forgetPreviews();
    return true;
  }

  async chooseFiles(): Promise<void> {
    await this.attach(await chooseFiles({ multipleUpload: true }));
  }

  async attach(files: File[]): Promise<void> {
    const target = { refType: "refTypeGroupMessage", refId: this.groupId } as const;
    const uploads = await inject(UploadDocumentService).uploadDocuments(target, files, {
      onProgress: (upload) => this.uploads.push(upload),
    });
    // What has failed, the person has been told.
    for (const upload of uploads) if (upload.state === "failed") this.remove(upload);
  }

  remove(upload: FileUpload): void {
    const index = this.uploads.findIndex(({ id }) => id === upload.id);
    if (index >= 0) this.uploads.splice(index, 1);
  }

  previewOf({ id, info, file }: FileUpload): string | undefined {
    if (!info.isImage) return undefined;
    // One address for each upload, however often it is asked for. A new one each time would keep
    // piling up until revoked.
    const preview = this.previews.get(id) ?? URL.createObjectURL(file);
    this.previews.set(id, preview);
    return preview;
  }

  /** An emptied editor leaves an empty paragraph. */
  private get hasText(): boolean {
    // A picture or a line counts without any words: "<p><img></p>" may be sent, "<p></p>" may not.
    return getTextWithoutHtmlTags(this.text).trim() !== "" || /<(img|figure|hr)\b/.test(this.text);
  }

  private forgetPreviews(): void {
    for (const preview of this.previews.values()) URL.revokeObjectURL(preview);
    // A revoked address shows nothing, so `previewOf` must not find it again.
    this.previews.clear();
  }
}
