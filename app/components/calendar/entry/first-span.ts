import dayjs from "dayjs";
import type { EntrySpan } from "@/common/calendars/entry-times";
import { type ServerDate, toDate, toServerDate } from "@/ui/date/server-date";

/**
 * The hour that a new entry gets at first: the one that was chosen; on a day alone 9 o'clock or, where
 * that is over, the next full hour.
 */
export function firstSpan(chosen: ServerDate): EntrySpan {
  const start = dayjs(toDate({ ...chosen, minute: 0 })).set(
    "hour",
    chosen.hour || firstHour(chosen),
  );
  return { start: toServerDate(start), end: toServerDate(start.add(1, "hour")) };
}

function firstHour(day: ServerDate): number {
  const now = dayjs();
  const isLate = now.isSame(toDate({ ...day, hour: 0 }), "day") && now.hour() > 8;
  return isLate ? now.hour() + 1 : 9;
}
