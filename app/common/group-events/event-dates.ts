import dayjs from "dayjs";
import { inject } from "@/registry";
import { type ServerDate, toDate, toServerDate } from "@/ui/date/server-date";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import type { GroupEvent } from "./group-event";

interface DateSpan {
  start: ServerDate;
  end: ServerDate;
}

/** When it begins; a poll counts by the earliest of its dates, and without one as now. */
export function startOf({ selectedDate, possibleEventDates }: GroupEvent): Date {
  const date = selectedDate ?? datesInOrder(possibleEventDates ?? [])[0]?.date;
  return date ? toDate(date) : new Date();
}

/** By day and time; on one day, whole days come after the times. */
export function datesInOrder<T extends { date: ServerDate }>(dates: readonly T[]): T[] {
  const moment = ({ date }: T) => toDate({ ...date, hour: date.hour ?? 24 }).getTime();
  return dates.toSorted((one, other) => moment(one) - moment(other));
}

/** An event without an end lasts an hour, or its one day. */
export function endOf(start: ServerDate, end?: ServerDate): ServerDate {
  if (end) return end;
  if (start.hour === undefined) return start;
  return toServerDate(dayjs(toDate(start)).add(1, "hour"));
}

/** "Tue, 12th May", "6:00 PM — 7:00 PM": the parts of a span that stand apart. */
export function spanTexts({ start, end }: DateSpan): { date: string; rest: string } {
  const formats = inject(VlDateFormatService);
  const [startDate, endDate] = [formats.formatDate(start), formats.formatDate(end)];
  const isOneDay = startDate === endDate;
  if (start.hour === undefined) return { date: startDate, rest: isOneDay ? "" : `› ${endDate}` };
  if (end.hour === undefined) return { date: startDate, rest: "" };
  const [startTime, endTime] = [formats.formatTime(start), formats.formatTime(end)];
  const rest = isOneDay ? `${startTime} — ${endTime}` : `${startTime} › ${endDate} ${endTime}`;
  return { date: startDate, rest };
}
