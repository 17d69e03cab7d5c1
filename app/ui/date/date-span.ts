import type { ServerDate } from "./server-date";

// Lengths are those on the wall: when the clocks change in between, a day stays a day and noon noon.

export function calculateDurationInMinutes(start: ServerDate, end: ServerDate): number {
  return toMinutes(end) - toMinutes(start);
}

/** Puts the end so many minutes after the start. A whole day ends without a time. */
export function moveEndDateRelativeToDuration(
  start: ServerDate,
  end: ServerDate,
  minutes: number,
): void {
  const moment = new Date((toMinutes(start) + minutes) * 60_000);
  end.year = moment.getUTCFullYear();
  end.month = moment.getUTCMonth();
  end.day = moment.getUTCDate();
  if (start.hour === undefined) {
    removeTime(end);
  } else {
    end.hour = moment.getUTCHours();
    end.minute = moment.getUTCMinutes();
  }
}

/** Changes the start. The end moves along. */
export function moveStart(start: ServerDate, end: ServerDate, change: Partial<ServerDate>): void {
  const duration = calculateDurationInMinutes(start, end);
  Object.assign(start, change);
  moveEndDateRelativeToDuration(start, end, duration);
}

/** Nothing ends before it begins: then it lasts an hour, or its one day. */
export function correctEnd(start: ServerDate, end: ServerDate): void {
  const least = start.hour === undefined ? 0 : 1;
  if (calculateDurationInMinutes(start, end) < least) moveEndDateRelativeToDuration(start, end, 60);
}

/** Makes whole days of start and end, or lets them begin at nine. */
export function toggleAllDay(start: ServerDate, end: ServerDate): void {
  if (start.hour === undefined) {
    const duration = calculateDurationInMinutes(start, end);
    Object.assign(start, { hour: 9, minute: 0 });
    moveEndDateRelativeToDuration(start, end, duration || 60);
  } else {
    removeTime(start);
    removeTime(end);
  }
}

function toMinutes({ year, month, day, hour = 0, minute = 0 }: ServerDate): number {
  return Date.UTC(year, month, day, hour, minute) / 60_000;
}

function removeTime(date: ServerDate): void {
  delete date.hour;
  delete date.minute;
}
