/*
 * Opens the action sheet of a calendar entry and ties each button to what it does. Changing and
 * deleting go back to the caller through the two callbacks, while copying the link and handing
 * dates to the phone are done here. The list of buttons is built anew at each call, from the
 * editable flag and the build target. Two helpers turn the entry into a date for the phone and
 * into a web address.
 */
import {
  mdiCalendarImport,
  mdiCalendarMonthOutline,
  mdiContentCopy,
  mdiPencilOutline,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { DeviceCalendarService } from "@/common/device-calendar/device-calendar.service";
import { BASE_CONFIG, Config } from "@/config";
import { type NewDeviceDate, openDeviceCalendar } from "@/device/calendar";
import { inject } from "@/registry";
import { offered } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { getWebBaseUrl } from "@/ui/links/app-links";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import type { CalendarEntry } from "./calendar";
import type { EntryItem } from "./calendar-entries.service";

/** What can be done with an entry. Only who may write in its calendar changes it. */
export function showEntrySheet(
  item: EntryItem,
  event: Event,
  { edit, remove }: { edit: () => void; remove: () => void },
): Promise<unknown> {
  const { entry, editable } = item;
  const copy = {
    text: t("common.label.copy_event_link"),
    icon: mdiContentCopy,
    onTap: () => void copyTextToClipboard(linkTo(entry)),
  };
  const change = { text: t("common.label.edit_event"), icon: mdiPencilOutline, onTap: edit };
  const deletion = {
    text: t("common.label.delete_event"),
    icon: mdiTrashCanOutline,
    isNegative: true,
    onTap: remove,
  };
  const inPhone = [
    {
      text: t("events.button.save_to_smartphone_calendar"),
      icon: mdiCalendarImport,
      onTap: () => void inject(DeviceCalendarService).save(toDeviceDate(item)),
    },
    {
      text: t("events.button.view_in_smartphone_calendar"),
      icon: mdiCalendarMonthOutline,
      // Opens at the start of the item itself. Saving, by contrast, takes start, end and rule from
      // the stored entry.
      onTap: () => void openDeviceCalendar(item.start),
    },
  ];
  // Without the right to edit, false stands in the place of two of the buttons, and offered gets
  // the list like that. A build for the browser has neither of the phone buttons.
  const buttons = offered([
    copy,
    editable && change,
    ...(Config.IsBuildTargetBrowser ? [] : inPhone),
    editable && deletion,
  ]);
  return inject(VlActionSheetService).show({ buttons, position: "down-left" }, event);
}

/** The phone knows less of series: neither on which days of the week they are nor when there is none. */
function toDeviceDate({ entry, title, description = "" }: EntryItem): NewDeviceDate {
  // An interval of 0 or none becomes 1. The last day gets a time without a zone, so "2026-03-05"
  // means midnight on the phone's own clock; the bare date would be read as midnight in UTC.
  const { isAllDay, start, end, recurring } = entry;
  return {
    title,
    notes: description,
    isAllDay,
    start: new Date(start),
    end: new Date(end),
    reminderMinutes: 30,
    recurrence: recurring && {
      repeat: recurring.repeat,
      interval: recurring.interval || 1,
      until: recurring.until ? new Date(`${recurring.until}T00:00`) : undefined,
    },
  };
}

function linkTo({ calendarId, entryId }: CalendarEntry): string {
  const { serverTenantKey: tenantKey } = BASE_CONFIG.settings;
  // URLSearchParams escapes the values. Without a tenant key the parameter stays empty, where it
  // would otherwise read "undefined".
  const query = new URLSearchParams({ calendarId, entryId, tenantKey: tenantKey ?? "" });
  return `${getWebBaseUrl()}/external/calendar/organisation?${query}`;
}
