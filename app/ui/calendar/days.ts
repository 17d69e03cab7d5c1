import { firstWeekday } from "@/base/language/date-locales";

/** One date on the screen, in the device's time. Whole days go from midnight to midnight. */
export interface CalendarItem {
  key: string;
  title: string;
  color: string;
  allDay: boolean;
  start: Date;
  end: Date;
  /** People may move and delete it. */
  editable: boolean;
  /** Stands in the place of the dot. */
  icon?: string;
  /** Waits for an answer of the person. */
  isOpen?: boolean;
  location?: string;
  /** What else a list says of it. */
  note?: string;
  /** What kind of date it is, or whose. */
  kind?: string;
}

/** Opens what more can be done with an item. Nothing for those that have no such menu. */
export type MenuOf = (item: CalendarItem) => ((event: Event) => void) | undefined;

export const CALENDAR_VIEWS = ["day", "week", "month", "year", "agenda"] as const;
export type CalendarView = (typeof CALENDAR_VIEWS)[number];

export function addDays(date: Date, days: number): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);
}

export function startOfWeek(date: Date): Date {
  return addDays(date, -((date.getDay() - firstWeekday() + 7) % 7));
}

export function dayKey(date: Date): string {
  const two = (value: number) => String(value).padStart(2, "0");
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

/** Clocks change between midnights, so days are counted where none do. */
export function daysBetween(from: Date, to: Date): number {
  return (midnightInUtc(to) - midnightInUtc(from)) / 86_400_000;
}

function midnightInUtc(day: Date): number {
  return Date.UTC(day.getFullYear(), day.getMonth(), day.getDate());
}

export function daysFrom(start: Date, count: number): Date[] {
  return Array.from({ length: count }, (_, index) => addDays(start, index));
}

/** An item that ends at midnight does not touch the day that begins there. */
export function touches(item: CalendarItem, from: Date, to: Date): boolean {
  return item.start < to && (item.end > from || item.start >= from);
}

export function isSameDay(one: Date, other: Date): boolean {
  return (
    one.getDate() === other.getDate() &&
    one.getMonth() === other.getMonth() &&
    one.getFullYear() === other.getFullYear()
  );
}

/** The order of a day: what lasts all of it stands first. */
export function byTime(one: CalendarItem, other: CalendarItem): number {
  return Number(other.allDay) - Number(one.allDay) || one.start.getTime() - other.start.getTime();
}

/** A night shift is short, though it touches two days. */
export function isLong({ allDay, start, end }: CalendarItem): boolean {
  return allDay || daysBetween(start, end) > 1;
}

/** The last day of an item that ends at midnight is the one before. */
export function lastDay({ start, end }: CalendarItem): Date {
  return addDays(new Date(Math.max(start.getTime(), end.getTime() - 1)), 0);
}

/** The days of a period that an item touches. */
export function daysOf(item: CalendarItem, from: Date, to: Date): Date[] {
  const first = item.start < from ? from : addDays(item.start, 0);
  const end = addDays(lastDay(item), 1);
  return daysFrom(first, Math.max(0, daysBetween(first, end < to ? end : to)));
}

/** The first and the excluded last day that a view shows around a date. */
export function periodOf(view: CalendarView, date: Date): [Date, Date] {
  const month = new Date(date.getFullYear(), date.getMonth(), 1);
  const nextMonth = new Date(date.getFullYear(), date.getMonth() + 1, 1);
  switch (view) {
    case "day":
      return [addDays(date, 0), addDays(date, 1)];
    case "week":
      return [startOfWeek(date), addDays(startOfWeek(date), 7)];
    case "month":
      return [startOfWeek(month), addDays(startOfWeek(addDays(nextMonth, -1)), 7)];
    default:
      return [new Date(date.getFullYear(), 0, 1), new Date(date.getFullYear() + 1, 0, 1)];
  }
}

export function stepFrom(view: CalendarView, date: Date, direction: 1 | -1): Date {
  if (view === "day") return addDays(date, direction);
  if (view === "week") return addDays(date, 7 * direction);
  const months = view === "month" ? direction : 12 * direction;
  // Not 31 February, which would be in March.
  const length = new Date(date.getFullYear(), date.getMonth() + months + 1, 0).getDate();
  return new Date(date.getFullYear(), date.getMonth() + months, Math.min(date.getDate(), length));
}
