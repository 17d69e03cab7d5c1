import { watch } from "vue";
import { UserService } from "@/base/session/user.service";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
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

interface StoredDraft extends WrittenMessage {
  /** On their way. The app may end before it is known whether they have arrived. */
  leaving?: WrittenMessage[];
}

/** By the group, post or task for which they were written. */
const entries = storedEntry<Record<string, StoredDraft>>("newMessage");

const hasContent = ({ messageContent, addedDocuments }: WrittenMessage) =>
  hasText(messageContent) || Boolean(addedDocuments?.length);

export const hasDrafts = () =>
  Object.values(plain(entries.value) ?? {}).some(
    (draft) => hasContent(draft) || draft.leaving?.length,
  );

/**
 * What somebody has written and not sent yet. It outlives the screen on which it is written: files that
 * are on their way arrive here, wherever the person is by then.
 */
export class Draft extends Live {
  uploads: FileUpload[] = [];

  constructor(private readonly key: string) {
    super();
    // They left from a page that is gone.
    for (const message of [...this.leaving].reverse()) this.giveBack(message);
  }

  get message(): Readonly<WrittenMessage> {
    return this.stored;
  }

  get isUploading(): boolean {
    return this.uploads.some((upload) => upload.isOnItsWay);
  }

  get isEmpty(): boolean {
    return !hasContent(this.message);
  }

  change(changes: Partial<StoredDraft>): void {
    const message = { ...plain(this.stored), ...changes };
    if (!hasText(message.messageContent)) message.messageContent = "";
    const { messageContent, quoteMessage, addedDocuments, leaving } = message;
    const isNothing = !messageContent && !quoteMessage && !addedDocuments && !leaving;
    entries.value ??= {};
    if (isNothing) delete entries.value[this.key];
    else entries.value[this.key] = message;
  }

  /**
   * Makes room for the next message at once, and takes this one back when it could not be sent. What could
   * not go with it waits for the next one.
   */
  async send(deliver: (message: WrittenMessage) => Promise<boolean>): Promise<void> {
    const { leaving, ...message } = plain(this.stored);
    this.uploads = this.uploads.filter(({ state }) => state === "failed");
    this.change({
      messageContent: "",
      quoteMessage: undefined,
      addedDocuments: undefined,
      leaving: [...(leaving ?? []), message],
    });
    const user = inject(UserService);
    const { signInNumber } = user;
    const isSent = await deliver(message);
    // Whoever signs in next has drafts of his own.
    if (signInNumber !== user.signInNumber) return;
    if (isSent) this.forget(message);
    else this.giveBack(message);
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
  remove(file: AddedDocument | FileUpload, target: UploadTarget): void {
    const galleryId = "galleryId" in file ? file.galleryId : file.document?.galleryId;
    this.uploads = this.uploads.filter((upload) => upload !== file);
    const others = this.message.addedDocuments?.filter((one) => one.galleryId !== galleryId);
    this.change({ addedDocuments: others?.length ? others : undefined });
    const { isImage } = "galleryId" in file ? file : file.info;
    if (galleryId) deleteFile(target, galleryId, isImage);
  }

  private get stored(): Readonly<StoredDraft> {
    return entries.value?.[this.key] ?? { messageContent: "" };
  }

  private get leaving(): WrittenMessage[] {
    return plain(this.stored).leaving ?? [];
  }

  private forget(message: WrittenMessage): void {
    const others = this.leaving.filter((one) => !isEqual(one, message));
    this.change({ leaving: others.length ? others : undefined });
  }

  /** It stands before what was written since. */
  private giveBack(message: WrittenMessage): void {
    const { messageContent, quoteMessage, addedDocuments } = plain(this.stored);
    const documents = [...(message.addedDocuments ?? []), ...(addedDocuments ?? [])];
    this.change({
      messageContent: message.messageContent + messageContent,
      quoteMessage: quoteMessage ?? message.quoteMessage,
      addedDocuments: documents.length ? documents : undefined,
    });
    this.forget(message);
  }

  private arrived(upload: FileUpload, target: UploadTarget): void {
    const { isImage, category, filenameWithoutExtension } = upload.info;
    const galleryId = upload.document?.galleryId;
    if (!galleryId) return this.remove(upload, target);
    // The person may have taken it out meanwhile.
    if (!this.uploads.includes(upload)) return deleteFile(target, galleryId, isImage);
    const imageUrl = isImage ? pictureUrl(target, galleryId) : undefined;
    const added = { galleryId, isImage, imageUrl, category, filenameWithoutExtension };
    this.change({ addedDocuments: [...(this.message.addedDocuments ?? []), added] });
  }
}

/** The files of a group stand among its documents. Pictures nobody else sees until a message has them. */
function deleteFile({ refType, refId }: UploadTarget, galleryId: string, isImage: boolean): void {
  if (refType !== "refTypeGroupMessage" || isImage) return;
  void inject(DocumentCacheService).deleteUnheld(refId, [galleryId]);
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
