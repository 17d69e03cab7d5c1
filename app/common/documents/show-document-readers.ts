import { GroupCacheService } from "@/common/groups/group-cache.service";
import { StatisticUserDialogService } from "@/common/statistic-user-dialog/statistic-user-dialog.service";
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
  const group = type === "" ? inject(GroupCacheService).getGroupWrapper(groupId)?.group : undefined;

  inject(StatisticUserDialogService).showReadStatistics({
    readers: reads,
    audience: group && [group.readerRestriction, group.authorRestriction, group.ownerRestriction],
    headerTranslationKey: "statistics.label.opened_by",
    doneTranslationKey: "common.label.opened",
    notDoneTranslationKey: "common.label.not_opened",
    notDoneYetTranslationKey: "statistics.label.not_opened_yet_by",
    async loadReaders() {
      if (!group) return (await inject(DocumentLookupService).findAgain(document))?.reads ?? reads;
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
