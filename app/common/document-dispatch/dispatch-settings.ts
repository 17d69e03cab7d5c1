/*
 * Picks the settings that a definition and a mapping share out of either one, so that ids,
 * position and statistics stay behind.
 */
import { plain } from "@/base/storage/stored-entry";
import { completeRestriction } from "@/common/users/restriction";
import type { DispatchSettings } from "./dispatch";

/** What a dispatch has from its kind, and what people edit of both. */
export function dispatchSettingsOf(record: DispatchSettings): DispatchSettings {
  const { title, description, documentMarker, documentMarkerPrefixEnabled } = plain(record);
  const { important, documentsProtected, notification, ownerRestriction } = plain(record);
  // An absent description becomes an empty container; an absent restriction is spread into an
  // empty object before it is completed.
  return {
    title,
    description: description ?? {},
    documentMarker,
    documentMarkerPrefixEnabled,
    important,
    documentsProtected,
    notification,
    ownerRestriction: completeRestriction({ ...ownerRestriction }),
  };
}
