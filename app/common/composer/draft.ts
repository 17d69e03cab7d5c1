import { watch } from "vue";
import { UserService } from "@/base/session/user.service";
import { nameOfWindow, otherOpenWindows } from "@/base/storage/open-windows";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { generateUuid } from "@/base/utils/generate-uuid";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import type { UploadTarget } from "@/common/documents/document-reference";
import { getChannelCommentDocumentUrl } from "@/common/documents/document-urls";
import type { FileUpload } from "@/common/documents/upload/file-upload";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import type { FileCategory } from "@/common/files/mime-types";
import { ImageUrlService } from "@/common/images/image-url.service";
import type { Message } from "@/common/messages/message";
import { hasText } from "@/common/rich-text/has-text";
import { linesOf } from "@/common/rich-text/lines-of";
import { Live } from "@/live";
import { inject } from "@/registry";
import { hasVoiceDrafts } from "./voice-drafts";

/** A file that goes with the message. The back end has it already. */
interface AddedDocument {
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

/** A message on its way. The app may end before it is known whether it has arrived. */
interface Leaving {
  /** Where it was written. */
  key: string;
  /** The window that is sending it. */
  sender: string;
  message: WrittenMessage;
}

type FormerDraft = WrittenMessage & { leaving?: WrittenMessage[] };

/** By the group, post or task for which they were written. */
const entries = storedEntry<Record<string, WrittenMessage>>("newMessage");
const leaving = storedEntry<Record<string, Leaving>>("leavingMessages");

const hasContent = ({ messageContent, addedDocuments }: WrittenMessage) =>
  hasText(messageContent) || Boolean(addedDocuments?.length);

export const hasDrafts = () =>
  Object.values(plain(entries.value) ?? {}).some(hasContent) ||
  Object.keys(plain(leaving.value) ?? {}).length > 0 ||
  hasVoiceDrafts();

export function wordsOfDrafts(): string {
  const onTheirWay = Object.values(plain(leaving.value) ?? {}).map(({ message }) => message);
  return [...onTheirWay, ...Object.values(plain(entries.value) ?? {})]
    .map(({ messageContent }) => linesOf(messageContent))
    .filter(Boolean)
    .join("\n\n");
}

/**
 * What somebody has written and not sent yet. It outlives the screen on which it is written: files that
 * are on their way arrive here, wherever the person is by then.
 */
export class Draft extends Live {
  uploads: FileUpload[] = [];
  /** Those that this page is sending. */
  private readonly underway = new Set<string>();

  constructor(private readonly key: string) {
    super();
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

  change(changes: Partial<WrittenMessage>): void {
    const message = { ...plain(this.stored), ...changes };
    if (!hasText(message.messageContent)) message.messageContent = "";
    const { messageContent, quoteMessage, addedDocuments } = message;
    const isNothing = !messageContent && !quoteMessage && !addedDocuments;
    entries.value ??= {};
    if (isNothing) delete entries.value[this.key];
    else entries.value[this.key] = message;
  }

  /**
   * Makes room for the next message at once, and takes this one back when it could not be sent. What could
   * not go with it waits for the next one.
   */
  async send(deliver: (message: WrittenMessage) => Promise<boolean>): Promise<void> {
    const message = plain(this.stored);
    this.uploads = this.uploads.filter(({ state }) => state === "failed");
    const sign = generateUuid();
    this.underway.add(sign);
    leaving.value ??= {};
    leaving.value[sign] = { key: this.key, sender: nameOfWindow(), message };
    this.change({ messageContent: "", quoteMessage: undefined, addedDocuments: undefined });
    const user = inject(UserService);
    const { signInNumber } = user;
    const isSent = await deliver(message);
    this.underway.delete(sign);
    // Whoever signs in next has drafts of his own.
    if (signInNumber !== user.signInNumber) return;
    if (isSent) delete leaving.value[sign];
    else this.giveBack(sign);
  }

  /** Takes back what was on its way from pages that are gone. Whoever shows the draft is to `prepare` for it. */
  async takeLeft(prepare?: () => void): Promise<void> {
    this.nameFormer();
    const ofOthers = () =>
      Object.entries(plain(leaving.value) ?? {}).filter(
        ([sign, { key }]) => key === this.key && !this.underway.has(sign),
      );
    if (ofOthers().length === 0) return;
    const windows = await otherOpenWindows();
    const left = ofOthers().filter(([, { sender }]) => !windows.has(sender));
    if (left.length > 0) prepare?.();
    for (const [sign] of left.reverse()) this.giveBack(sign);
  }

  /** The version before kept what was on its way with the draft, and did not know which window sent it. */
  private nameFormer(): void {
    const { leaving: former, ...draft } = plain(this.stored) as FormerDraft;
    if (!former) return;
    leaving.value ??= {};
    for (const message of former) {
      leaving.value[generateUuid()] = { key: this.key, sender: "", message };
    }
    entries.value![this.key] = draft;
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

  private get stored(): Readonly<WrittenMessage> {
    return entries.value?.[this.key] ?? { messageContent: "" };
  }

  /** It stands before what was written since. */
  private giveBack(sign: string): void {
    const { message } = plain(leaving.value)![sign]!;
    const { messageContent, quoteMessage, addedDocuments } = plain(this.stored);
    const documents = [...(message.addedDocuments ?? []), ...(addedDocuments ?? [])];
    this.change({
      messageContent: message.messageContent + messageContent,
      quoteMessage: quoteMessage ?? message.quoteMessage,
      addedDocuments: documents.length ? documents : undefined,
    });
    delete leaving.value![sign];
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
