/*
 * Turns the file ids that a draft holds into metadata, and keeps track of the uploads begun while
 * the post is written. What is known of a file lies in one map by gallery id, filled from the
 * stored post, from a lookup and from uploads that arrive. The lists for the view are read from
 * the draft's ids on each access, so removing a file changes only the draft. An id without
 * metadata is left out until it is learned.
 */
import type { LanguageContainer } from "@/base/language/vl-language.service";
import { plain } from "@/base/storage/stored-entry";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { type ChannelWrapper, isChannelEditor } from "@/common/channels/channel-wrapper";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentActionSheetService } from "@/common/documents/document-action-sheet.service";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import type { FileUpload } from "@/common/documents/upload/file-upload";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { chooseAttachments } from "@/common/files/choose-attachments";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { ArticleDraft } from "./article-draft";

/** The files of a post that is being written. The draft holds their ids, a list for each language. */
export class ArticleFiles extends Live {
  /**
   * Each upload keeps the language in which it was begun. Entries are not taken out when they
   * arrive, so whether one still counts as pending is asked of the upload itself.
   */
  private readonly begun: { language: string; upload: FileUpload }[] = [];
  private readonly known: Record<string, DocumentMetadata> = {};

  constructor(
    private readonly draft: ArticleDraft,
    private readonly channelWrapper: ChannelWrapper,
    private readonly stored?: ArticleWrapper,
  ) {
    super();
    this.learnStored();
  }

  /** Those of the language that is being written, in the order of their author. */
  get documents(): DocumentMetadata[] {
    return this.find(this.draft.galleryIds);
  }

  get byLanguage(): LanguageContainer<DocumentMetadata[]> {
    const lists = Object.entries(this.draft.article.languagesDocumentGalleryIds);
    return Object.fromEntries(lists.map(([language, ids]) => [language, this.find(ids)]));
  }

  /** Those for the language that is being written. */
  get uploads(): FileUpload[] {
    const { language } = this.draft;
    return this.begun.flatMap((one) => (one.language === language ? one.upload : []));
  }

  /**
   * Looks at every language, not just the current one, because a post is saved with all its
   * languages at once.
   */
  get areOnTheirWay(): boolean {
    return this.begun.some(({ upload }) => upload.isOnItsWay);
  }

  async choose(): Promise<void> {
    // Read before the first await: the author may turn to another language while choosing or
    // uploading, and the files belong to the one where the choice began.
    const { language } = this.draft;
    const files = await chooseAttachments();
    if (files.length === 0) return;
    const target = { refType: "refTypeChannel", refId: this.channelWrapper.channel.id } as const;
    await inject(UploadDocumentService).uploadDocuments(target, files, {
      showDetails: true,
      onProgress: (upload) => this.begun.push({ language, upload }),
      onArrived: (document) => this.attach(language, document),
    });
  }

  /** Tries once more to load what could not be loaded. */
  async reload(): Promise<void> {
    // Needs a stored post. The documents are then read again from the same wrapper.
    await inject(ArticleCacheService).refreshDocumentInfos(this.stored!);
    this.learnStored();
  }

  /** Of those that come back with what was written before, only the ids are known. */
  async learnMissing(): Promise<void> {
    const galleryIds = Object.values(this.draft.article.languagesDocumentGalleryIds).flat();
    // Empty ids and those already known fall out, duplicates do not: with d1 known, the lists [d1,
    // d2] and [d2] give [d2, d2].
    const missing = galleryIds.filter((id) => id && !this.known[id]) as string[];
    const lookup = inject(DocumentLookupService);
    const { id } = this.channelWrapper.channel;
    const found = await lookup.findMetadataForArticleDocuments(id, missing);
    const { images = [], videos = [], documents = [] } = found ?? {};
    for (const one of [...images, ...videos, ...documents]) this.known[one.galleryId] = one;
  }

  showMenu(document: DocumentMetadata, event?: Event): void {
    const sheets = inject(DocumentActionSheetService);
    const actions = {
      isOwner: isChannelEditor(this.channelWrapper),
      maySeeStatistics: true,
      onDelete: () => {
        // The list is that of the language being written when the file is deleted, which need not
        // be the one from when the menu opened.
        this.draft.galleryIds = this.draft.galleryIds.filter((id) => id !== document.galleryId);
      },
    };
    sheets.showDocumentActionSheet(document, actions, event);
  }

  private learnStored(): void {
    const documents = Object.values(plain(this.stored?.languagesArticleDocuments) ?? {}).flat();
    for (const document of documents) this.known[document.galleryId] = document;
  }

  private find(galleryIds: readonly string[]): DocumentMetadata[] {
    // An unknown id adds nothing, so the result can be shorter than the list of ids but keeps its
    // order.
    return galleryIds.flatMap((id) => this.known[id] ?? []);
  }

  private attach(language: string, document: DocumentMetadata): void {
    this.known[document.galleryId] = document;
    this.draft.attach(language, document.galleryId);
  }
}
