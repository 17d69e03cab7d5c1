import { mdiContentCopy, mdiPencilOutline, mdiTrashCanOutline } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { getWebBaseUrl } from "@/ui/links/app-links";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import type { CalendarEntry } from "./calendar";
import type { EntryItem } from "./calendar-entries.service";

/** What can be done with an entry. Only who may write in its calendar changes it. */
export function showEntrySheet(
  { entry, editable }: EntryItem,
  event: Event,
  { edit, remove }: { edit: () => void; remove: () => void },
): Promise<unknown> {
  const copy = {
    text: t("common.label.copy_event_link"),
    icon: mdiContentCopy,
    onTap: () => void copyTextToClipboard(linkTo(entry)),
  };
  const changes = [
    { text: t("common.label.edit_event"), icon: mdiPencilOutline, onTap: edit },
    {
      text: t("common.label.delete_event"),
      icon: mdiTrashCanOutline,
      isNegative: true,
      onTap: remove,
    },
  ];
  const buttons = editable ? [copy, ...changes] : [copy];
  return inject(VlActionSheetService).show({ buttons, position: "down-left" }, event);
}

function linkTo({ calendarId, entryId }: CalendarEntry): string {
  const { serverTenantKey: tenantKey } = BASE_CONFIG.settings;
  const query = new URLSearchParams({ calendarId, entryId, tenantKey: tenantKey ?? "" });
  return `${getWebBaseUrl()}/external/calendar/organisation?${query}`;
}
