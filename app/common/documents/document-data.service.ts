/*
 * Builds the addresses of the document service, sends the requests and hands back the server's
 * promises. Nothing is caught here, so callers such as the lookup service and the opener decide
 * what a failure means. Single records arrive wrapped in a `documentMetadata` field, which the
 * private `find` (reading) and `put` (changing) take off. No records are kept; the person's id is
 * read from the session when a call needs it.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient, orGone } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { DocumentFlags, DocumentMetadata } from "./document";
import type { DocumentKey } from "./document-reference";
import { formUrl, getDocumentUrl } from "./document-urls";

/**
 * Words such as `group/` are joined straight to it, so it has to end with a slash.
 */
const ROOT = BaseUrl.document;
/** More than any post has. */
const ALL_FILES = { fetchLimitImages: 999, fetchLimitVideos: 999, fetchLimitDocuments: 999 };

/**
 * `find` and `put` unwrap this, so their callers get the bare record.
 */
interface OneDocument {
  documentMetadata: DocumentMetadata;
}

interface ManyDocuments {
  documentMetadata: DocumentMetadata[];
}

interface DocumentChanges extends ManyDocuments {
  /** To be sent with the next question. */
  lastUpdate: string;
}

/** The files of a post, by what they are. */
interface ArticleDocuments {
  images: OneDocument[];
  videos: OneDocument[];
  documents: OneDocument[];
  /**
   * The lookup service passes these totals on as they come and does not count the lists.
   */
  totalImages: number;
  totalVideos: number;
  totalDocs: number;
}

/** What its owner may say of a group's file. */
export type DocumentDetails = Pick<
  DocumentFlags,
  "important" | "comment" | "dueDate" | "reminders" | "active"
>;

/** The calls of the document service. */
export class DocumentDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  /** The file itself. */
  getDocument(document: DocumentKey, isForPublicArea = false): Promise<Blob> {
    const url = getDocumentUrl(document, "stream", isForPublicArea);
    // The answer's own type doesn't matter to the opener: it wraps this blob in a new one, with
    // the type taken from the record or the file name.
    return this.http.get(url!, { responseType: "blob", isPrivate: true });
  }

  /** All that have reached the person, from everywhere. */
  loadAllUserDocuments(): Promise<DocumentMetadata[]> {
    return this.http.get(`${BaseUrl.content}search/document`, { isPrivate: true, isLarge: true });
  }

  /** Those among them that the person is asked to read. */
  loadImportantUnreadDocuments(): Promise<DocumentMetadata[]> {
    const url = `${BaseUrl.content}search/document/important/unread`;
    return this.http.get(url, { isPrivate: true });
  }

  /**
   * Name and details travel together in one body. The result is the record as the server answers
   * it, not the values passed in.
   */
  async updateDocument(
    groupId: string,
    galleryId: string,
    name: string,
    meta: DocumentDetails,
  ): Promise<DocumentMetadata> {
    return this.put(path`${ROOT}group/${groupId}/gallery/${galleryId}`, { name, meta });
  }

  /**
   * Deleting is a PUT that marks the file as trash under the person's own id, not an HTTP DELETE.
   * `isUnasked` can only be `true` or left out, and goes to the request unchanged.
   */
  deleteDocument(
    groupId: string,
    galleryId: string,
    options?: { isUnasked: true },
  ): Promise<unknown> {
    const me = this.user.getUserId();
    const url = path`${ROOT}group/${groupId}/gallery/${galleryId}/user/${me}`;
    return orGone(this.http.put(url, { markedAsTrash: true }, options));
  }

  /**
   * The address names only the file; whose reading is meant stands in the body, so `userId` can
   * differ from the signed-in person. With `read` false the file counts as unread again.
   */
  putDocumentOfAnotherUserAsReadOrUnread(
    groupId: string,
    galleryId: string,
    userId: string,
    read: boolean,
  ): Promise<DocumentMetadata> {
    return this.put(path`${ROOT}group/${groupId}/gallery/${galleryId}/read`, { userId, read });
  }

  setActiveStateOfDocument(
    groupId: string,
    galleryId: string,
    enabled: boolean,
  ): Promise<DocumentMetadata> {
    return this.put(path`${ROOT}group/${groupId}/gallery/${galleryId}/active`, { enabled });
  }

  async findGroupGalleryMetadata(groupId: string): Promise<DocumentMetadata[]> {
    const url = path`${ROOT}group/${groupId}/gallery/metadata`;
    // `find` doesn't fit here, as the field holds a list. The inner parentheses matter: the field
    // belongs to the awaited answer, not to the promise.
    return (await this.http.get<ManyDocuments>(url)).documentMetadata;
  }

  /** What has changed in all groups since an earlier answer, deleted files included; without one, everything. */
  loadDocumentsSinceLastUpdate(lastUpdate?: string): Promise<DocumentChanges> {
    // The wrapper stays on, unlike in the other lists, because the caller needs its `lastUpdate`
    // for the next call.
    return this.http.get(path`${ROOT}user/${this.user.getUserId()}`, { params: { lastUpdate } });
  }

  findMetadataForEventDocument(groupId: string, galleryId: string): Promise<DocumentMetadata> {
    return this.find(path`${ROOT}group/${groupId}/gallery/${galleryId}/event/metadata`);
  }

  findMetadataForFormDocument(
    templateId: string,
    formId: string,
    itemId: string,
    galleryId: string,
  ): Promise<DocumentMetadata> {
    // The form's address takes the place that `ROOT` has in the other calls.
    const item = formUrl({ templateId, formId, itemId });
    return this.find(path`${item}/gallery/${galleryId}/metadata`);
  }

  findMetadataForTaskDocument(taskId: string, galleryId: string): Promise<DocumentMetadata> {
    return this.find(path`${ROOT}task/${taskId}/gallery/${galleryId}/metadata`);
  }

  findMetadataForArticleDocument(channelId: string, galleryId: string): Promise<DocumentMetadata> {
    return this.find(path`${ROOT}channel/${channelId}/article/gallery/${galleryId}/metadata`);
  }

  /**
   * A PUT that only reads: the wanted ids go in the body, along with limits of 999 for each kind
   * of file. For the public area the address ends in `/metadata/public`, otherwise in `/metadata`.
   */
  findMetadataForArticleDocuments(
    channelId: string,
    galleryIds: string[],
    isForPublicArea = false,
  ): Promise<ArticleDocuments> {
    const url = path`${ROOT}channel/${channelId}/article/gallery/priority/metadata`;
    const body = { galleryIds, ...ALL_FILES };
    return this.http.put(isForPublicArea ? `${url}/public` : url, body, { isUnasked: true });
  }

  private async find(url: string): Promise<DocumentMetadata> {
    // A failed request rejects before the field is read, so the error reaches the caller as it is.
    return (await this.http.get<OneDocument>(url)).documentMetadata;
  }

  private async put(url: string, body: object): Promise<DocumentMetadata> {
    return (await this.http.put<OneDocument>(url, body)).documentMetadata;
  }
}
