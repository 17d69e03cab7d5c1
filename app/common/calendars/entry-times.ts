import dayjs from "dayjs";
import { omit } from "@/base/utils/omit";
import { daysElsewhere, dragSeries, ruleElsewhere } from "@/common/recurrence/moved-days";
import {
  dayNumber,
  endOf,
  firstDayOf,
  hasDay,
  type Occurrence,
  occurrencesBetween,
  type Recurrence,
  type RepeatingItem,
} from "@/common/recurrence/series";
import { wallClockOf } from "@/common/recurrence/zone-clock";
import { moveStart } from "@/ui/date/date-span";
import { type ServerDate, toDate, toServerDate } from "@/ui/date/server-date";
import type { CalendarEntry } from "./calendar";

/** A series keeps its times of day on the clocks of this zone, wherever somebody reads it. */
const CALENDAR_ZONE = "Europe/Berlin";

const DAY = 86_400_000;

type EntryTimes = Pick<CalendarEntry, "isAllDay" | "start" | "end">;
type RepeatingEntry = EntryTimes &
  Pick<CalendarEntry, "recurring" | "recurringException" | "recurringExceptionRule">;

/** Start and end as people choose them: the end of whole days is the last of them. */
export interface EntrySpan {
  start: ServerDate;
  end: ServerDate;
}

/** The entry as the reckoning of series wants it. */
function toRepeatingItem(entry: RepeatingEntry): RepeatingItem {
  const { isAllDay, start, end, recurring, recurringException, recurringExceptionRule } = entry;
  return {
    allDay: isAllDay,
    start: isAllDay ? dayOf(start) : new Date(start),
    end: isAllDay ? dayOf(end) : new Date(end),
    recurring,
    recurringException,
    recurringExceptionRule,
  };
}

export function occurrencesOf(entry: RepeatingEntry, from: Date, to: Date): Occurrence[] {
  // Most entries of a year are none of the month that shows. Whole days reach a day beyond their instants.
  const isFar = Date.parse(entry.end) < +from - DAY || Date.parse(entry.start) > +to + DAY;
  if (isFar && !entry.recurring) return [];
  return occurrencesBetween(toRepeatingItem(entry), from, to, CALENDAR_ZONE);
}

/** What a series has on a day, as long as it has that day. */
export function occurrenceOn(entry: RepeatingEntry, day: string): Occurrence | undefined {
  if (!entry.recurring) return undefined;
  const midnight = Date.parse(day);
  const around = occurrencesOf(entry, new Date(midnight - DAY), new Date(midnight + 2 * DAY));
  return around.find((occurrence) => occurrence.day === day);
}

/** The day that an entry begins on, as its rule means it. */
export function startDay({ isAllDay, start }: EntryTimes): string {
  return isAllDay ? dayOf(start) : berlinDay(start);
}

/** The day that it begins on where somebody reads it. */
export function ownDay({ isAllDay, start }: EntryTimes): string {
  return isAllDay ? dayOf(start) : dayjs(start).format("YYYY-MM-DD");
}

/** The rule as people here read it, of an entry that begins then. */
export function ownRule(rule: Recurrence, times: EntryTimes): Recurrence {
  return ruleElsewhere(rule, startDay(times), ownDay(times));
}

export function spanOf({ isAllDay, start, end }: EntryTimes): EntrySpan {
  if (!isAllDay) return { start: toServerDate(dayjs(start)), end: toServerDate(dayjs(end)) };
  const last = dayjs(dayOf(end)).subtract(1, "day").format("YYYY-MM-DD");
  const first = dayOf(start);
  return { start: wholeDay(first), end: wholeDay(last < first ? first : last) };
}

/** What is stored of such a span. */
export function timesOf({ start, end }: EntrySpan): EntryTimes {
  if (start.hour !== undefined) {
    const [from, to] = [toDate(start).toISOString(), toDate(end).toISOString()];
    return { isAllDay: false, start: from, end: to };
  }
  const midnight = ({ year, month, day }: ServerDate, later = 0) =>
    new Date(Date.UTC(year, month, day + later)).toISOString();
  return { isAllDay: true, start: midnight(start), end: midnight(end, 1) };
}

/** The entry as it is on one of its days. */
export function timesOfOccurrence({ start, end }: Occurrence): Omit<EntryTimes, "isAllDay"> {
  const instant = (time: string | Date) => new Date(time).toISOString();
  return { start: instant(start), end: instant(end) };
}

/** The times of an entry that somebody has moved to another day or hour. */
export function movedTo({ isAllDay }: CalendarEntry, { start, end }: Occurrence, to: Date) {
  const length = new Date(end).getTime() - new Date(start).getTime();
  const begin = isAllDay ? Date.UTC(to.getFullYear(), to.getMonth(), to.getDate()) : to.getTime();
  return {
    start: new Date(begin).toISOString(),
    end: new Date(begin + length).toISOString(),
  };
}

/**
 * What is stored of an entry that repeats by a rule as people here read it. It begins on the first day of
 * the rule. A series that would end before has this one day: without any, nobody would ever see it again.
 */
export function seriesOf(
  { start, end }: EntrySpan,
  recurring: Recurrence,
  chosen = dayjs(toDate(start)).format("YYYY-MM-DD"),
): EntryTimes & { recurring: Recurrence } {
  const day = firstDayOf(recurring, chosen) ?? chosen;
  const [from, to] = [{ ...start }, { ...end }];
  moveStart(from, to, wholeDay(day));
  const times = timesOf({ start: from, end: to });
  const endsTooEarly = recurring.until && recurring.until < day;
  const rule = endsTooEarly ? { ...recurring, until: day } : recurring;
  return { ...times, recurring: ruleElsewhere(rule, day, startDay(times)) };
}

/** What is stored of a series whose day `old` somebody has dragged elsewhere. It has as many days as before. */
export function draggedSeries(
  old: EntryTimes,
  dragged: EntryTimes,
  recurring: Recurrence,
  exceptions?: readonly string[],
): RepeatingEntry {
  const { until, ...rule } = recurring;
  if (!until) return draggedCounted(old, dragged, recurring, exceptions);
  const first = startDay(old);
  const { count } = endOf(recurring, first);
  const series = draggedCounted(old, dragged, { ...rule, count }, exceptions);
  const { day: end = until } = endOf(series.recurring, startDay(series));
  // Of several weekdays, the others stay where they are: none of them comes after the old end.
  const isOther = rule.weekDays?.includes(",") && hasDay(rule, dayNumber(first), dayNumber(end));
  const isTooLate = isOther && end > until;
  return {
    ...series,
    recurring: { ...omit(series.recurring, "count"), until: isTooLate ? until : end },
  };
}

/** The same for one that ends after a number of days, or never. */
function draggedCounted(
  old: EntryTimes,
  dragged: EntryTimes,
  recurring: Recurrence,
  exceptions: readonly string[] = [],
) {
  const day = ownDay(old);
  const {
    rule,
    start,
    exceptions: left,
  } = dragSeries(
    ownRule(recurring, old),
    daysElsewhere(exceptions, startDay(old), day),
    day,
    ownDay(dragged),
  );
  const series = seriesOf(spanOf(dragged), rule, start);
  const recurringException = daysElsewhere(left, ownDay(series), startDay(series));
  return { ...series, recurringException };
}

/** Midnight in UTC means that day everywhere, any other time the day that it has in the zone. */
function dayOf(instant: string): string {
  return instant.includes("T00:") ? instant.slice(0, 10) : berlinDay(instant);
}

function berlinDay(instant: string): string {
  const clock = wallClockOf(Date.parse(instant), CALENDAR_ZONE);
  return new Date(clock).toISOString().slice(0, 10);
}

function wholeDay(text: string): ServerDate {
  const [year, month, day] = text.split("-").map(Number) as [number, number, number];
  return { year, month: month - 1, day };
}
