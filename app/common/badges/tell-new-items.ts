import { appEvents } from "@/base/events/app-events";
import type { BadgeKey, BadgesFromServer } from "./badge";
import { EVENT_KEYS } from "./badge-counts";

declare module "@/base/events/app-events" {
  interface AppEvents {
    "badges:documents:new": DocumentNews;
    /** A file that the person is still asked to read. */
    "badges:documents:reminder": DocumentNews;
  }
}

interface DocumentNews {
  groupId: string;
  galleryId: string;
}

/** Tells the caches of events, members and files what is new in a group. */
export function tellNewItems(
  groupId: string,
  record: BadgesFromServer,
  former?: BadgesFromServer,
): void {
  const newIds = (key: BadgeKey) => {
    const values = record[key]?.values;
    if (!values) return [];
    const known = new Set(former?.[key]?.values?.map(({ id, createdAt }) => id + createdAt));
    return values.filter(({ id, createdAt }) => !known.has(id + createdAt)).map(({ id }) => id);
  };
  for (const galleryId of newIds("galleryDocumentNew")) {
    appEvents.emit("badges:documents:new", { groupId, galleryId });
  }
  for (const galleryId of newIds("galleryDocumentUnread")) {
    appEvents.emit("badges:documents:reminder", { groupId, galleryId });
  }
  for (const type of EVENT_KEYS) {
    for (const eventId of newIds(type)) {
      appEvents.emit("badges:event:changed", { groupId, eventId, type });
    }
  }
  // To somebody who has not opened the group yet, all its members are new.
  if (!record.groupSeen) return;
  for (const memberId of [...newIds("memberNew"), ...newIds("memberAdminNew")]) {
    appEvents.emit("badges:member:changed", { groupId, memberId });
  }
}
