import { watch } from "vue";
import { UserService } from "@/base/session/user.service";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import type { UploadTarget } from "@/common/documents/document-reference";
import { getChannelCommentDocumentUrl } from "@/common/documents/document-urls";
import type { FileUpload } from "@/common/documents/upload/file-upload";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import type { FileCategory } from "@/common/files/mime-types";
import { ImageUrlService } from "@/common/images/image-url.service";
import type { Message } from "@/common/messages/message";
import { hasText } from "@/common/rich-text/has-text";
import { Live } from "@/live";
import { inject } from "@/registry";

/** A file that goes with the message. The back end has it already. */
export interface AddedDocument {
  galleryId: string;
  isImage: boolean;
  imageUrl?: string;
  category: FileCategory;
  filenameWithoutExtension: string;
}

export interface WrittenMessage {
  /** Rich text. */
  messageContent: string;
  /** The message that it answers. */
  quoteMessage?: Message;
  addedDocuments?: AddedDocument[];
}

/** By the group, post or task for which they were written. */
const entries = storedEntry<Record<string, WrittenMessage>>("newMessage");

export const hasDrafts = () =>
  Object.values(plain(entries.value) ?? {}).some(
    ({ messageContent, addedDocuments }) => hasText(messageContent) || addedDocuments?.length,
  );

/**
 * What somebody has written and not sent yet. It outlives the screen on which it is written: files that
 * are on their way arrive here, wherever the person is by then.
 */
export class Draft extends Live {
  uploads: FileUpload[] = [];

  constructor(private readonly key: string) {
    super();
  }

  get message(): Readonly<WrittenMessage> {
    return entries.value?.[this.key] ?? { messageContent: "" };
  }

  get isUploading(): boolean {
    return this.uploads.some((upload) => upload.isOnItsWay);
  }

  get isEmpty(): boolean {
    const { messageContent, addedDocuments } = this.message;
    return !hasText(messageContent) && !addedDocuments?.length;
  }

  change(changes: Partial<WrittenMessage>): void {
    const message = { ...plain(this.message), ...changes };
    if (!hasText(message.messageContent)) message.messageContent = "";
    const isNothing = !message.messageContent && !message.quoteMessage && !message.addedDocuments;
    entries.value ??= {};
    if (isNothing) delete entries.value[this.key];
    else entries.value[this.key] = message;
  }

  /** The message was sent. What could not go with it waits for the next one. */
  clear(): void {
    this.uploads = this.uploads.filter(({ state }) => state === "failed");
    this.change({ messageContent: "", quoteMessage: undefined, addedDocuments: undefined });
  }

  async attach(
    target: UploadTarget,
    files: readonly File[],
    wish: { showDetails?: boolean; showImportantFlag?: boolean; groupName?: string } = {},
  ): Promise<void> {
    const user = inject(UserService);
    const { signInNumber } = user;
    const takeOver = (upload: FileUpload) => {
      this.uploads.push(upload);
      const stop = watch(
        () => upload.state,
        (state) => {
          // One that has failed stays for another try: of what the camera took there is no copy.
          if (upload.isOnItsWay || state === "failed") return;
          stop();
          if (signInNumber === user.signInNumber) this.arrived(upload, target);
        },
        { flush: "sync" },
      );
    };
    const uploads = inject(UploadDocumentService);
    await uploads.uploadDocuments(target, files, { ...wish, onProgress: takeOver });
  }

  /** Takes a file out, whether it has arrived or not. */
  remove(file: AddedDocument | FileUpload): void {
    const galleryId = "galleryId" in file ? file.galleryId : file.document?.galleryId;
    this.uploads = this.uploads.filter((upload) => upload !== file);
    const others = this.message.addedDocuments?.filter((one) => one.galleryId !== galleryId);
    this.change({ addedDocuments: others?.length ? others : undefined });
  }

  private arrived(upload: FileUpload, target: UploadTarget): void {
    // The person may have taken it out meanwhile.
    if (!this.uploads.includes(upload)) return;
    if (!upload.document) return this.remove(upload);
    const { galleryId } = upload.document;
    const { isImage, category, filenameWithoutExtension } = upload.info;
    const imageUrl = isImage ? pictureUrl(target, galleryId) : undefined;
    const added = { galleryId, isImage, imageUrl, category, filenameWithoutExtension };
    this.change({ addedDocuments: [...(this.message.addedDocuments ?? []), added] });
  }
}

function pictureUrl({ refType, refId }: UploadTarget, galleryId: string): string | undefined {
  if (refType === "refTypeGroupMessage") {
    return inject(ImageUrlService).galleryMediumPreview(refId, galleryId);
  }
  if (refType === "refTypeChannelArticleComment") {
    return getChannelCommentDocumentUrl(refId, galleryId);
  }
  return undefined;
}
