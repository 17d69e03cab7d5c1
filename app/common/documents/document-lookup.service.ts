import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { DocumentMetadata } from "./document";
import { DocumentDataService } from "./document-data.service";
import { type DocumentKey, type FormReference, getRefId } from "./document-reference";

/** The files of a post, with how many there are of each kind. */
interface ArticleDocumentsResult {
  images: DocumentMetadata[];
  videos: DocumentMetadata[];
  documents: DocumentMetadata[];
  totalImages?: number;
  totalVideos?: number;
  totalDocs?: number;
}

type Found = Promise<DocumentMetadata | undefined>;

/**
 * Asks for the records of single files, and of a post's. It never fails: what could not be loaded comes
 * as a record that says so, and lists offer to try again. Who isn't signed in gets nothing.
 */
export class DocumentLookupService {
  private readonly data = inject(DocumentDataService);
  private readonly user = inject(UserService);
  private readonly serverErrors = inject(ServerErrorService);
  /** What is said of a task names the same files again and again. */
  private readonly taskDocuments = new Map<string, Found>();

  constructor() {
    afterSignOut(() => this.taskDocuments.clear());
  }

  findMetadataForEventDocument(groupId: string, galleryId: string): Found {
    return this.find({ galleryId, type: "event", groupId }, () =>
      this.data.findMetadataForEventDocument(groupId, galleryId),
    );
  }

  findMetadataForFormDocument(reference: Required<FormReference>, galleryId: string): Found {
    const { templateId, formId, itemId } = reference;
    return this.find({ galleryId, type: "form", ...reference }, () =>
      this.data.findMetadataForFormDocument(templateId, formId, itemId, galleryId),
    );
  }

  findMetadataForTaskDocument(taskId: string, galleryId: string): Found {
    const found = this.find({ galleryId, type: "task", taskId }, () =>
      this.data.findMetadataForTaskDocument(taskId, galleryId),
    );
    this.taskDocuments.set(`${taskId}_${galleryId}`, found);
    return found;
  }

  getCachedMetadataForTaskDocument(taskId: string, galleryId: string): Found {
    const known = this.taskDocuments.get(`${taskId}_${galleryId}`);
    return known ?? this.findMetadataForTaskDocument(taskId, galleryId);
  }

  findMetadataForArticleDocument(channelId: string, galleryId: string): Found {
    return this.find({ galleryId, type: "article", channelId }, () =>
      this.data.findMetadataForArticleDocument(channelId, galleryId),
    );
  }

  /** Nobody hears of who opens the files of posts and events: those are asked for anew. */
  async findAgain(document: DocumentMetadata): Found {
    const { type, galleryId } = document;
    if (type !== "article" && type !== "event") return undefined;
    const ownerId = getRefId(document) as string;
    const found = await (type === "article"
      ? this.findMetadataForArticleDocument(ownerId, galleryId)
      : this.findMetadataForEventDocument(ownerId, galleryId));
    return found?.loadingDocumentError ? undefined : found;
  }

  /** Visitors who aren't signed in see posts of the public area. */
  async findMetadataForArticleDocuments(
    channelId: string,
    galleryIds: string[],
    isForPublicArea = false,
  ): Promise<ArticleDocumentsResult | undefined> {
    const none = { images: [], videos: [], documents: [] };
    if (!isForPublicArea && !this.user.signedIn()) return undefined;
    if (galleryIds.length === 0) return none;
    try {
      const { images, videos, documents, ...totals } = await this.serverErrors.logged(
        "DocumentCacheService, article documents: Error loading metadata",
        this.data.findMetadataForArticleDocuments(channelId, galleryIds, isForPublicArea),
      );
      return {
        images: images.map(recordOf),
        videos: videos.map(recordOf),
        documents: documents.map(recordOf),
        ...totals,
      };
    } catch {
      return { ...none, documents: [missing({ galleryId: "", type: "article", channelId })] };
    }
  }

  /** As the next one, it fails where the list could not be loaded. */
  loadImportantUnreadDocuments(): Promise<DocumentMetadata[]> {
    return this.serverErrors.logged(
      "DocumentCacheService: Error loading important unread documents",
      this.data.loadImportantUnreadDocuments(),
    );
  }

  loadAllUserDocuments(): Promise<DocumentMetadata[]> {
    return this.serverErrors.logged(
      "DocumentCacheService, Error loading all documents for current user.",
      this.data.loadAllUserDocuments(),
    );
  }

  private async find(key: DocumentKey, load: () => Promise<DocumentMetadata>): Found {
    if (!this.user.signedIn()) return undefined;
    const failure = `DocumentCacheService, ${key.type} document: Error loading metadata`;
    try {
      return await this.serverErrors.logged(failure, load());
    } catch {
      return missing(key);
    }
  }
}

const recordOf = ({ documentMetadata }: { documentMetadata: DocumentMetadata }) => documentMetadata;

/** All that is known of a file whose record could not be loaded. */
function missing(key: DocumentKey): DocumentMetadata {
  const rest = { filename: "", mimeType: "", contentSize: 0, uploadAt: "" };
  return { ...rest, ...key, loadingDocumentError: true };
}
