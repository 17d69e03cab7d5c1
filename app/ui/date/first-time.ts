import dayjs from "dayjs";
import { isSameDay, type ServerDate, toServerDate } from "./server-date";

/** The time that a newly picked day gets at first: the full hour after the next one, but never one that is over. */
export function withFirstTime(day: ServerDate): ServerDate {
  const now = dayjs();
  const soon = now.add(75, "minute");
  const isOver = !soon.isSame(now, "day") && isSameDay(day, toServerDate(now));
  return { ...day, ...(isOver ? { hour: 23, minute: 59 } : { hour: soon.hour(), minute: 0 }) };
}
