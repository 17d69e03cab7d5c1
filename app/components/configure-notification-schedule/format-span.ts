/*
 * Puts hours into words: a time in the app's format, and a span as two times or, for whole and
 * silent days, as a text of its own.
 */
import dayjs from "dayjs";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import type { TimeOfDay } from "@/ui/date/server-date";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { isAllDay, type TimeSpan } from "./weekly-times";

export function formatTimeOfDay({ hour, minute }: TimeOfDay): string {
  // Today's date only carries the hour and the minute to the formatter.
  return inject(VlDateFormatService).formatTime(dayjs().hour(hour).minute(minute));
}

/** A day without hours is one without notifications. */
export function formatSpan(span?: TimeSpan | null): string {
  if (!span) return t("notification-schedule.extended-mode.label.notifications_all_day_paused");
  // Has to come before the times are written out, or a whole day would read as midnight to
  // midnight.
  if (isAllDay(span)) {
    return t("notification-schedule.extended-mode.label.notifications_all_day_activated");
  }
  return `${formatTimeOfDay(span.from)} – ${formatTimeOfDay(span.until)}`;
}
