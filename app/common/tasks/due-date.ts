import dayjs, { type Dayjs } from "dayjs";
import { RecurringEventService } from "@/common/recurrence/recurring-event.service";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import type { EditableTask } from "./task";

/** Midnight stands for the whole day before. */
export function isAllDay(dueDate: string): boolean {
  const moment = dayjs(dueDate);
  return moment.hour() === 0 && moment.minute() === 0;
}

/** The day on which something is due. */
export function dueDayOf(dueDate: string): Dayjs {
  return (isAllDay(dueDate) ? dayjs(dueDate).subtract(1, "day") : dayjs(dueDate)).startOf("day");
}

/** As it is stored. Without a time, or at midnight, the whole day is meant. */
export function toDueDate(day: Dayjs, time?: { hour: number; minute: number }): string {
  const start = day.startOf("day");
  const moment =
    time && (time.hour || time.minute)
      ? start.hour(time.hour).minute(time.minute)
      : start.add(1, "day");
  return moment.toISOString();
}

/** "Monthly on day 5" */
export function describeRecurrence({ recurring, dueDate }: EditableTask): string | undefined {
  return inject(RecurringEventService).getRecurrenceText(recurring, dueDate && dueDayOf(dueDate));
}

/** "Tomorrow at 2:00 PM", or "Fri, 6th Mar 2:00 PM" with the full date. */
export function formatDueDate(dueDate: string, withFullDate = false): string {
  const formats = inject(VlDateFormatService);
  if (isAllDay(dueDate)) {
    const day = dueDayOf(dueDate);
    return withFullDate ? formats.formatDate(day) : formats.formatAsCalendarWithoutTime(day);
  }
  return withFullDate
    ? formats.formatDateAndTime(dueDate)
    : formats.formatAsCalendarWithTime(dueDate);
}
