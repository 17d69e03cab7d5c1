import { vlRemoteLogger } from "@/base/log/remote-logger";
import { BaseUrl } from "@/base/requests/base-url";
import { path } from "@/base/requests/path";
import { type DocumentKey, type FormReference, getRefId } from "./document-reference";

const ROOT = BaseUrl.document;

/**
 * What is wanted of a file: the whole one ("stream", "large" for pictures), a small picture of it, or
 * the still of a video.
 */
export type DocumentView = "small" | "large" | "stream" | "poster";

const ENDINGS: Record<DocumentView, string> = {
  small: "",
  large: "",
  stream: "/stream",
  poster: "/poster",
};

/** Where a file is read. Visitors who aren't signed in read it in the public area. */
export function getDocumentUrl(
  document: DocumentKey,
  view: DocumentView,
  isForPublicArea = false,
): string | undefined {
  const { galleryId } = document;
  // The kind comes as the back end has stored it, in either case.
  const type = document.type.toLowerCase() as DocumentKey["type"];
  if (!galleryId) {
    throw new Error(`DocumentDataService: Gallery id is null, type ${document.type}`);
  }
  const size = view === "small" ? "?size=410" : "";
  if (type === "dispatch_mapping") return path`${ROOT}dispatch/document/${galleryId}` + size;

  const address = ownerUrl({ ...document, type });
  if (!address) {
    vlRemoteLogger.error(`DocumentDataService: Unsupported document type ${type}`);
    return undefined;
  }
  return address + ENDINGS[view] + (isForPublicArea ? "/public" : "") + size;
}

function ownerUrl(document: DocumentKey): string | undefined {
  const { galleryId, type } = document;
  switch (type) {
    case "article":
      return getChannelDocumentUrl(getRefId(document) as string, galleryId);
    case "task":
      return path`${ROOT}task/${getRefId(document) as string}/gallery/${galleryId}`;
    case "form":
    case "campaign":
    case "survey":
      return getFormDocumentUrl(getRefId(document) as FormReference, galleryId);
    case "":
      return getGroupDocumentUrl(getRefId(document) as string, galleryId);
    case "event":
      return `${getGroupDocumentUrl(getRefId(document) as string, galleryId)}/event`;
    default:
      return undefined;
  }
}

function getGroupDocumentUrl(groupId: string, galleryId: string): string {
  return path`${ROOT}group/${groupId}/gallery/${galleryId}`;
}

export function getChannelDocumentUrl(channelId: string, galleryId: string): string {
  return path`${ROOT}channel/${channelId}/article/gallery/${galleryId}`;
}

export function getChannelCommentDocumentUrl(channelId: string, galleryId: string): string {
  return path`${ROOT}channel/${channelId}/article/comment/gallery/${galleryId}`;
}

export function getFormDocumentUrl(reference: FormReference, galleryId: string): string {
  return path`${formUrl(reference)}/gallery/${galleryId}`;
}

/** The template, the form or the item that a file belongs to. */
export function formUrl({ templateId, formId, itemId }: FormReference): string {
  if (!templateId) throw new Error("DocumentDataService: Template id is not set");
  const template = path`${ROOT}template/${templateId}`;
  if (!formId) return template;
  const form = path`${template}/form/${formId}`;
  return itemId ? path`${form}/item/${itemId}` : form;
}
