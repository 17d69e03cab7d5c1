import { reactive, watch } from "vue";
import { t } from "@/base/language/texts";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { DocumentMetadata } from "@/common/documents/document";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";

/** So long a file keeps its mark at least. */
const MARKED_FOR = 10_000;

/**
 * Answers what stands before the name of a file that is new, or that the person is reminded of. Whoever
 * has the files in front of them has seen what is new: the numbers drop at once, the marks stay a while.
 */
export function markNewDocuments(
  shown: () => GroupWrapper | undefined,
): (document: DocumentMetadata) => string | undefined {
  const badges = inject(BadgeResetService);
  const marks = reactive(new Map<string, "new" | "reminder">());
  let markedAt = 0;

  function clearOld(): void {
    if (Date.now() - markedAt <= MARKED_FOR) return;
    marks.clear();
    markedAt = Date.now();
  }

  function mark(wrapper: GroupWrapper): void {
    const { galleryDocumentNew, galleryDocumentUnread } = wrapper.badgesFromServer ?? {};
    for (const { id } of galleryDocumentNew?.values ?? []) marks.set(id, "new");
    for (const { id } of galleryDocumentUnread?.values ?? []) marks.set(id, "reminder");
    if (wrapper.badges?.galleryDocumentSum) void badges.resetBadgeGalleryDocument(wrapper);
  }

  watch(
    [shown, () => shown()?.badges?.galleryDocumentSum],
    ([wrapper], [before]) => {
      if (!wrapper) return;
      if (wrapper !== before) clearOld();
      mark(wrapper);
    },
    { immediate: true },
  );
  return ({ galleryId }) => {
    const known = marks.get(galleryId);
    return known && (known === "new" ? t("common.label.new") : t("common.label.reminder"));
  };
}
