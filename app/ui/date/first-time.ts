import dayjs from "dayjs";
import type { DateBounds } from "./picker/vl-picker.service";
import { isSameDay, type ServerDate, toDate, toServerDate } from "./server-date";

/** The time that a newly picked day gets at first: the full hour after the next one, but never one that is over. */
export function withFirstTime(day: ServerDate): ServerDate {
  const now = dayjs();
  const soon = now.add(75, "minute");
  const isOver = !soon.isSame(now, "day") && isSameDay(day, toServerDate(now));
  return { ...day, ...(isOver ? { hour: 23, minute: 59 } : { hour: soon.hour(), minute: 0 }) };
}

/** The date or, on the day of a bound, the nearest time within. What ends is there for a while before. */
export function withinBounds(date: ServerDate, { min, max }: DateBounds): ServerDate {
  if (max && toDate(date) > toDate(max)) return { ...max };
  if (!min || toDate(date) > toDate(min)) return date;
  const next = dayjs(toDate(min)).startOf("hour").add(1, "hour");
  return next.isSame(toDate(min), "day") ? toServerDate(next) : { ...min, hour: 23, minute: 59 };
}
