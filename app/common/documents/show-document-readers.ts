/*
 * Opens the dialog that tells who has read a document, and hands it the functions to load the
 * readers again and to change somebody's mark. For a document of type "" whose group is found,
 * readers come from the refreshed cache; for others the document is looked up anew. Both ways fall
 * back to the reads it came with.
 */
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { restrictionsOf } from "@/common/users/restriction";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { DocumentMetadata } from "./document";
import { DocumentCacheService } from "./document-cache.service";
import { DocumentLookupService } from "./document-lookup.service";
import { groupOf } from "./document-reference";

/** Of a group's own files one also sees who has not opened them, and owners may say it for others. */
export function showDocumentReaders(document: DocumentMetadata, isOwner = false): void {
  const cache = inject(DocumentCacheService);
  const { galleryId, type, reads = [] } = document;
  const groupId = groupOf(document);
  // Without a group, audience and setRead stay undefined too, so even an owner cannot change
  // marks.
  const group = type === "" ? inject(GroupCacheService).getGroupWrapper(groupId)?.group : undefined;

  void inject(VlModalService).showReadStatistics({
    readers: reads,
    audience: group && restrictionsOf(group),
    headerTranslationKey: "statistics.label.opened_by",
    doneTranslationKey: "common.label.opened",
    notDoneTranslationKey: "common.label.not_opened",
    notDoneYetTranslationKey: "statistics.label.not_opened_yet_by",
    async loadReaders() {
      if (!group) return (await inject(DocumentLookupService).findAgain(document))?.reads ?? reads;
      // Has to end before the cache is read below, or the dialog would get the old readers.
      await cache.refreshAllDocuments(false, galleryId);
      return cache.getDocument(galleryId)?.reads ?? reads;
    },
    setRead:
      group && isOwner
        ? (userId, isRead) =>
            cache.putDocumentOfAnotherUserAsReadOrUnread(groupId, galleryId, userId, isRead)
        : undefined,
  });
}
