import type { Dayjs } from "dayjs";

/** A date and time as they stand on the wall where they were written, without a zone. */
export interface ServerDate {
  year: number;
  /** 0 to 11. */
  month: number;
  day: number;
  hour?: number;
  minute?: number;
}

export function isServerDate(value: unknown): value is ServerDate {
  return typeof (value as ServerDate | undefined)?.year === "number";
}

export function toDate({ year, month, day, hour = 0, minute = 0 }: ServerDate): Date {
  return new Date(year, month, day, hour, minute);
}

/** Moves a date to another day and leaves its time. */
export function updateDateWithoutTime(date: ServerDate, day: Dayjs): void {
  Object.assign(date, { year: day.year(), month: day.month(), day: day.date() });
}
