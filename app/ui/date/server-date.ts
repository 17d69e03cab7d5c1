import type { Dayjs } from "dayjs";

/** In local time. */
export interface TimeOfDay {
  hour: number;
  minute: number;
}

/**
 * A date and time as they stand on the wall where they were written, without a zone. One without a
 * time is a whole day.
 */
export interface ServerDate extends Partial<TimeOfDay> {
  year: number;
  /** 0 to 11. */
  month: number;
  day: number;
}

export function isServerDate(value: unknown): value is ServerDate {
  return typeof (value as ServerDate | undefined)?.year === "number";
}

export function toDate({ year, month, day, hour = 0, minute = 0 }: ServerDate): Date {
  return new Date(year, month, day, hour, minute);
}

export function toServerDate(moment: Dayjs): ServerDate & TimeOfDay {
  return {
    year: moment.year(),
    month: moment.month(),
    day: moment.date(),
    hour: moment.hour(),
    minute: moment.minute(),
  };
}

export function isSameDay(one: ServerDate, other: ServerDate): boolean {
  return one.year === other.year && one.month === other.month && one.day === other.day;
}

/** Moves a date to another day and leaves its time. */
export function updateDateWithoutTime(date: ServerDate, { year, month, day }: ServerDate): void {
  Object.assign(date, { year, month, day });
}
