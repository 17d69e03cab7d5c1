/*
 * Connects an event's files with the lookup that loads them and with the group that decides who
 * owns them.
 */
import type { DocumentHolder } from "@/common/documents/attached-documents";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import type { GroupEvent } from "@/common/group-events/group-event";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";

/** The files that an event names, to look at. */
export function documentsOf(
  groupId: string,
  getEvent: () => GroupEvent | undefined,
): Pick<DocumentHolder, "getIds" | "load" | "isOwner"> {
  const lookup = inject(DocumentLookupService);
  const groups = inject(GroupCacheService);
  return {
    // Asks for the event on each call, so a reloaded one is followed; while there is none, the
    // list is empty.
    getIds: () => getEvent()?.documentGalleryIds ?? [],
    load: (id) => lookup.findMetadataForEventDocument(groupId, id),
    // A group that the cache does not know counts as not owned.
    isOwner: () => Boolean(groups.getGroupWrapper(groupId)?.isCurrentUserGroupOwner),
  };
}
