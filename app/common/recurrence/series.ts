import { instantOf, wallClockOf } from "./zone-clock";

/** How an item repeats. What is missing comes from the item's start. */
export interface Recurrence {
  repeat: "daily" | "weekly" | "monthly" | "yearly";
  interval?: number;
  /** "MO,WE"; a single weekday together with `pos`. */
  weekDays?: string;
  day?: number;
  /** 1 is January. */
  month?: number;
  /** The first to fourth of the month's `weekDays`, or its last (-1). */
  pos?: number;
  /** The last day, "YYYY-MM-DD". */
  until?: string;
  count?: number;
}

/** Whole days are "YYYY-MM-DD" with the end excluded; times are dates of any kind, such as dayjs. */
export interface RepeatingItem {
  allDay: boolean;
  start: string | { valueOf(): number };
  end: string | { valueOf(): number };
  recurring?: Recurrence;
  recurringException?: readonly string[];
  recurringExceptionRule?: Recurrence;
}

export interface Occurrence {
  /** From 0. Left out occurrences keep their number, so it can serve as a key. */
  number: number;
  /** Nothing before it is left of the series. */
  isFirst: boolean;
  /** "YYYY-MM-DD" in the data's zone: what `until` and `recurringException` mean by this occurrence. */
  day: string;
  /** As in the item: a day for whole days, else a moment. */
  start: string | Date;
  end: string | Date;
}

/**
 * The occurrences that touch the time between two moments, in their order; an item that does not
 * repeat has one. Times of day are those of `zone`. Whole days have no zone: they are compared with
 * the days that the device's calendar shows between the two moments.
 */
export function occurrencesBetween(
  item: RepeatingItem,
  from: Date,
  to: Date,
  zone: string,
): Occurrence[] {
  return item.allDay ? wholeDays(item, from, to) : times(item, from, to, zone);
}

function wholeDays(item: RepeatingItem, from: Date, to: Date): Occurrence[] {
  const start = dayNumber(String(item.start));
  const length = Math.max(1, dayNumber(String(item.end)) - start);
  const last = shownDay(new Date(to.getTime() - 1));
  return remainingDays(item, start, shownDay(from) - length + 1, last).map((found) => {
    const { number, isFirst } = found;
    const day = dayText(found.day);
    return { number, isFirst, day, start: day, end: dayText(found.day + length) };
  });
}

function times(item: RepeatingItem, from: Date, to: Date, zone: string): Occurrence[] {
  const start = Number(item.start);
  const length = Math.max(0, Number(item.end) - start);
  const wallClock = wallClockOf(start, zone);
  const startDay = Math.floor(wallClock / DAY);
  const timeOfDay = wallClock - startDay * DAY;

  const first = Math.floor(wallClockOf(from.getTime() - length, zone) / DAY);
  const last = Math.floor(wallClockOf(to.getTime(), zone) / DAY);
  const occurrences: Occurrence[] = [];
  for (const found of remainingDays(item, startDay, first, last)) {
    // Not the wall clock for the first: of an hour that comes twice, the item may mean the second.
    const begin = found.day === startDay ? start : instantOf(found.day * DAY + timeOfDay, zone);
    const end = begin + length;
    if (begin >= to.getTime() || (end <= from.getTime() && begin < from.getTime())) continue;
    const { number, isFirst } = found;
    const day = dayText(found.day);
    occurrences.push({ number, isFirst, day, start: new Date(begin), end: new Date(end) });
  }
  return occurrences;
}

/** From a day on, whenever the rule ends. Nine years may lie between two of February 29. */
export function firstDayOf(rule: Recurrence, from: string): string | undefined {
  const start = dayNumber(from);
  const [first] = daysOf({ ...rule, until: undefined }, start, start, start + 9 * 366);
  return first && dayText(first.day);
}

/** The last day of a rule that ends, and how many it has, if `first` is its first one. */
export function endOf(rule: Recurrence, first: string): { day?: string; count: number } {
  const start = dayNumber(first);
  let last: NumberedDay | undefined;
  for (const found of daysOf(rule, start, start, LAST_DAY)) last = found;
  return last ? { day: dayText(last.day), count: last.number + 1 } : { count: 0 };
}

/** Whether a rule has a day, if one of its days is `start`. The day may also lie before that. */
export function hasDay(rule: Recurrence, start: number, day: number): boolean {
  const periods = periodsOf(rule, start);
  return periods.days(periods.at(day)).includes(day);
}

/** Days are reckoned as whole numbers, 0 being 1 January 1970, which was a Thursday. */
const DAY = 86_400_000;
/** 31 December 9999: later ones can't be written as dates. */
const LAST_DAY = 2_932_896;
export const WEEK_DAYS = ["MO", "TU", "WE", "TH", "FR", "SA", "SU"];

interface NumberedDay {
  day: number;
  number: number;
}

function remainingDays(item: RepeatingItem, start: number, from: number, to: number) {
  const { recurring, recurringExceptionRule: exceptionRule } = item;
  if (!recurring) {
    return start >= from && start <= to ? [{ day: start, number: 0, isFirst: true }] : [];
  }
  const exceptions = new Set(item.recurringException?.map(dayNumber));
  const remains = ({ day }: NumberedDay) =>
    !exceptions.has(day) && !(exceptionRule && daysOf(exceptionRule, start, day, day).next().value);

  const days: (NumberedDay & { isFirst: boolean })[] = [];
  for (const found of daysOf(recurring, start, from, to)) {
    if (remains(found)) days.push({ day: found.day, number: found.number, isFirst: false });
  }
  if (days[0]) {
    days[0].isFirst = true;
    for (const earlier of daysOf(recurring, start, start, days[0].day - 1)) {
      if (!remains(earlier)) continue;
      days[0].isFirst = false;
      break;
    }
  }
  return days;
}

/** The days of a rule between two days, both included. What lies before is counted, not visited. */
function* daysOf(
  rule: Recurrence,
  start: number,
  from: number,
  to: number,
): Generator<NumberedDay> {
  const periods = periodsOf(rule, start);
  const until = rule.until ? Math.min(to, dayNumber(rule.until)) : to;
  const count = rule.count ?? Infinity;
  const firstPeriod = Math.max(0, periods.at(from));
  const lastPeriod = periods.at(until);

  let number = 0;
  if (firstPeriod > 0) {
    number = periods.days(0).filter((day) => day >= start).length;
    if (periods.areAlike) number += (firstPeriod - 1) * periods.days(1).length;
    else for (let i = 1; i < firstPeriod; i++) number += periods.days(i).length;
  }
  for (let period = firstPeriod; period <= lastPeriod; period++) {
    for (const day of periods.days(period)) {
      if (day < start) continue;
      if (day > until || number >= count) return;
      if (day >= from) yield { day, number };
      number++;
    }
  }
}

/** The days, weeks, months or years in which a rule has its days, from that of the start on. */
interface Periods {
  /** The number of the period in which a day lies, or of the last one before it. */
  at(day: number): number;
  days(period: number): number[];
  /** Every period but the first has the same number of days. */
  areAlike: boolean;
}

function periodsOf(rule: Recurrence, start: number): Periods {
  const interval = rule.interval || 1;
  const codes = rule.weekDays ? rule.weekDays.split(",") : [WEEK_DAYS[weekDay(start)]!];

  if (rule.repeat === "daily") {
    return {
      at: (day) => Math.floor((day - start) / interval),
      days: (period) => [start + period * interval],
      areAlike: true,
    };
  }
  if (rule.repeat === "weekly") {
    const monday = start - weekDay(start);
    const chosen = WEEK_DAYS.flatMap((code, index) => (codes.includes(code) ? [index] : []));
    return {
      at: (day) => Math.floor((day - monday) / 7 / interval),
      days: (period) => chosen.map((index) => monday + period * interval * 7 + index),
      areAlike: true,
    };
  }

  const startMonth = monthNumber(start);
  const isYearly = rule.repeat === "yearly";
  const firstMonth =
    isYearly && rule.month ? startMonth - (startMonth % 12) + rule.month - 1 : startMonth;
  const step = isYearly ? interval * 12 : interval;
  const dayOfMonth = rule.day ?? (rule.pos ? undefined : start - firstDay(startMonth) + 1);
  return {
    at: (day) => Math.floor((monthNumber(day) - firstMonth) / step),
    days(period) {
      const month = firstMonth + period * step;
      const day = dayOfMonth
        ? firstDay(month) + dayOfMonth - 1
        : weekDayOfMonth(month, WEEK_DAYS.indexOf(codes[0]!), rule.pos!);
      return day < firstDay(month + 1) ? [day] : [];
    },
    areAlike: !dayOfMonth || dayOfMonth <= 28,
  };
}

function weekDayOfMonth(month: number, wanted: number, position: number): number {
  if (position < 0) {
    const last = firstDay(month + 1) - 1;
    return last - ((weekDay(last) - wanted + 7) % 7);
  }
  const first = firstDay(month);
  return first + ((wanted - weekDay(first) + 7) % 7) + (position - 1) * 7;
}

/** 0 is Monday. */
export function weekDay(day: number): number {
  return (((day + 3) % 7) + 7) % 7;
}

/** Months since year 0, so that they are never negative. */
function monthNumber(day: number): number {
  const date = new Date(day * DAY);
  return date.getUTCFullYear() * 12 + date.getUTCMonth();
}

function firstDay(month: number): number {
  return Date.UTC(1970, month - 1970 * 12) / DAY;
}

export function dayNumber(text: string): number {
  return Date.parse(text.slice(0, 10)) / DAY;
}

const dayTexts = new Map<number, string>();

/** Kept, since writing a date takes longer than all the rest of an occurrence. */
export function dayText(day: number): string {
  let text = dayTexts.get(day);
  if (!text) dayTexts.set(day, (text = new Date(day * DAY).toISOString().slice(0, 10)));
  return text;
}

/** The day that the device's calendar shows at a moment. */
function shownDay(date: Date): number {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY;
}
