import { GroupCacheService } from "@/common/groups/group-cache.service";
import { StatisticUserDialogService } from "@/common/statistic-user-dialog/statistic-user-dialog.service";
import { makeKnown } from "@/common/users/listed-users";
import { inject } from "@/registry";
import type { DocumentMetadata } from "./document";
import { VlDocumentCacheService } from "./document-cache.service";
import { DocumentLookupService } from "./document-lookup.service";
import { getRefType, groupOf } from "./document-reference";

/** Of a group's own files one also sees who has not opened them, and owners may say it for others. */
export async function showDocumentReaders(
  document: DocumentMetadata,
  isOwner = false,
): Promise<void> {
  const statistics = inject(StatisticUserDialogService);
  const cache = inject(VlDocumentCacheService);
  const { galleryId, reads = [] } = document;
  const groupId = groupOf(document);
  const wrapper = inject(GroupCacheService).getGroupWrapper(groupId);
  if (getRefType(document) !== "refTypeGroupMessage" || !wrapper) {
    const found = await inject(DocumentLookupService).findAgain(document);
    const readers = (found?.reads ?? reads).map(({ userId }) => userId);
    // People who are not known yet would be missing.
    await makeKnown(readers).catch(() => undefined);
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
