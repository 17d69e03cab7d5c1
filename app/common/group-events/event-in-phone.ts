/*
 * Puts an event into the calendar of the phone and remembers its id in a stored list, so that
 * others can ask whether it is there. The event is first translated into the form that the device
 * calendar takes.
 */
import { storedEntry } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { DeviceCalendarService } from "@/common/device-calendar/device-calendar.service";
import type { NewDeviceDate } from "@/device/calendar";
import { inject } from "@/registry";
import { type ServerDate, toDate } from "@/ui/date/server-date";
import { getWebBaseUrl } from "@/ui/links/app-links";
import { endOf } from "./event-dates";
import type { GroupEvent } from "./group-event";

/** The events that the person has put into the calendar of the phone. */
const savedIds = storedEntry<string[]>("eventsInDeviceCalendar");

export const isEventInPhone = ({ id }: GroupEvent) => Boolean(savedIds.value?.includes(id));

export async function saveEventInPhone(event: GroupEvent): Promise<void> {
  const isSaved = await inject(DeviceCalendarService).save(toDeviceDate(event), event.id);
  // The id is noted only once saving has succeeded, and saving an event again doesn't list it
  // twice.
  if (isSaved && !isEventInPhone(event)) savedIds.value = [...(savedIds.value ?? []), event.id];
}

function toDeviceDate(event: GroupEvent): NewDeviceDate {
  const { id, name, description, selectedDate, selectedEnd, selectedLocation } = event;
  // The event must have a selectedDate; for a poll without one, reading its hour throws.
  const start = selectedDate!;
  const end = endOf(start, selectedEnd);
  const isAllDay = start.hour === undefined;
  const midnight = ({ year, month, day }: ServerDate) => new Date(Date.UTC(year, month, day));
  const { title } = inject(TenantConfigurationService).getTenantProperties();
  const address = `${getWebBaseUrl()}/external/calendar?eventId=${id}`;
  // Whole days run from midnight to midnight in UTC, and the end is the day after the last one:
  // 31st March alone ends at day 32, which Date.UTC turns into 1st April.
  return {
    title: `${name} [${title}]`,
    notes: description ? `${description}\n\n${address}` : address,
    location: selectedLocation,
    isAllDay,
    start: isAllDay ? midnight(start) : toDate(start),
    end: isAllDay ? midnight({ ...end, day: end.day + 1 }) : toDate(end),
    reminderMinutes: 120,
  };
}
