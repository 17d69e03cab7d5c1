import dayjs, { type Dayjs } from "dayjs";
import type { PresenceSchedule, UserPresence, Weekday } from "./user";

const WEEKDAYS: Weekday[] = [
  "monday",
  "tuesday",
  "wednesday",
  "thursday",
  "friday",
  "saturday",
  "sunday",
];

export interface Absence {
  /** The end of the absence. Without it the person is there. */
  until?: Dayjs;
  /** When to look again. */
  nextChange?: Dayjs;
}

interface Window {
  start: Dayjs;
  end: Dayjs;
}

/** Whether somebody is absent at a moment: by a pause, or outside of the weekly schedule. */
export function absenceAt(presence: UserPresence | undefined, now: Dayjs): Absence {
  const pauseEnd = futureMoment(presence?.pause?.until, now);
  const reference = pauseEnd ?? now;
  const current = scheduleAt(presence?.schedule, reference);
  const until = current.absentUntil ?? pauseEnd;
  return { until, nextChange: until ?? current.presentUntil };
}

/** What the schedule alone says of a moment. */
function scheduleAt(
  schedule: PresenceSchedule | undefined,
  moment: Dayjs,
): { absentUntil?: Dayjs; presentUntil?: Dayjs } {
  if (!schedule) return {};
  const availableUntil = futureMoment(schedule.availableUntil, moment);
  if (availableUntil) return { presentUntil: availableUntil };
  const window = nextWindow(schedule, moment);
  if (!window) return {};
  if (moment.isBefore(window.start)) return { absentUntil: window.start };
  if (moment.isBefore(window.end)) return { presentUntil: window.end };
  return { absentUntil: nextWindow(schedule, moment.add(1, "day").startOf("day"))?.start };
}

/** The first window on the day of the moment or after it. */
function nextWindow(schedule: PresenceSchedule, moment: Dayjs): Window | undefined {
  const weekday = (moment.day() + 6) % 7;
  for (let offset = 0; offset <= 7; offset++) {
    const hours = schedule[WEEKDAYS[(weekday + offset) % 7]!];
    if (!hours) continue;
    const day = moment.startOf("day").add(offset, "day");
    const start = day.hour(hours.from.hour).minute(hours.from.minute);
    const end = day.hour(hours.until.hour).minute(hours.until.minute);
    // From midnight to midnight is the whole day.
    return { start, end: end.isAfter(start) ? end : end.add(1, "day") };
  }
  return undefined;
}

function futureMoment(text: string | null | undefined, now: Dayjs): Dayjs | undefined {
  const moment = text ? dayjs(text) : undefined;
  return moment?.isAfter(now) ? moment : undefined;
}
