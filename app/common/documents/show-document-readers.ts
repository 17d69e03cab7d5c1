import { GroupCacheService } from "@/common/groups/group-cache.service";
import { StatisticUserDialogService } from "@/common/statistic-user-dialog/statistic-user-dialog.service";
import { inject } from "@/registry";
import type { DocumentMetadata } from "./document";
import { VlDocumentCacheService } from "./document-cache.service";
import { getRefType, groupOf } from "./document-reference";

/** Of a group's own files one also sees who has not opened them, and owners may say it for others. */
export function showDocumentReaders(document: DocumentMetadata, isOwner = false): void {
  const statistics = inject(StatisticUserDialogService);
  const cache = inject(VlDocumentCacheService);
  const { galleryId, reads = [] } = document;
  const groupId = groupOf(document);
  const wrapper = inject(GroupCacheService).getGroupWrapper(groupId);
  if (getRefType(document) !== "refTypeGroupMessage" || !wrapper) {
    const readers = reads.map(({ userId }) => userId);
    return statistics.showUsers(readers, "statistics.label.opened_by");
  }

  const { readerRestriction, authorRestriction, ownerRestriction } = wrapper.group;
  statistics.showReadStatistics({
    readers: reads,
    audience: [readerRestriction, authorRestriction, ownerRestriction],
    headerTranslationKey: "statistics.label.opened_by",
    doneTranslationKey: "common.label.opened",
    notDoneTranslationKey: "common.label.not_opened",
    notDoneYetTranslationKey: "statistics.label.not_opened_yet_by",
    async loadReaders() {
      await cache.refreshAllDocuments(false, galleryId);
      return cache.getDocument(galleryId)?.reads ?? reads;
    },
    setRead: isOwner
      ? (userId, isRead) =>
          cache.putDocumentOfAnotherUserAsReadOrUnread(groupId, galleryId, userId, isRead)
      : undefined,
  });
}
