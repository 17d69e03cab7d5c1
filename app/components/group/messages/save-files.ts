/*
 * Saves the gallery images of a message first and its documents after them, and waits for each
 * save before it begins the next. A save that rejects ends the run.
 */
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { DocumentOpenerService } from "@/common/documents/document-opener.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import type { ChatMessage } from "@/common/messages/message";
import { inject } from "@/registry";

/** Saves all that a message brings, one after the other: browsers refuse many at once. */
export async function saveFiles(groupId: string, message: ChatMessage): Promise<void> {
  const opener = inject(DocumentOpenerService);
  const documents = inject(DocumentCacheService);
  for (const id of message.imageEmbeddedGalleryIds ?? []) {
    await opener.saveImageInBrowser(inject(ImageUrlService).galleryPreview(groupId, id));
  }
  for (const id of message.documentEmbeddedGalleryIds ?? []) {
    // A document that the cache does not hold is passed over, and those after it still get their
    // turn.
    const document = documents.getDocument(id);
    if (document) await opener.saveFileInBrowser(document);
  }
}
