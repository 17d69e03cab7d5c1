import dayjs, { type Dayjs } from "dayjs";
import type { PresenceSchedule, UserPresence, Weekday } from "./user";

const WEEKDAYS: Weekday[] = [
  "sunday",
  "monday",
  "tuesday",
  "wednesday",
  "thursday",
  "friday",
  "saturday",
];

interface Absence {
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

/** Whether somebody wants to hear nothing at a moment. Who never does is not absent: he has no time to be back. */
export function isOffDuty(presence: UserPresence | undefined, now: Dayjs): boolean {
  return absenceAt(presence, now).until !== undefined || isNever(presence?.schedule, now);
}

function isNever(schedule: PresenceSchedule | undefined, now: Dayjs): boolean {
  if (!schedule || futureMoment(schedule.availableUntil, now)) return false;
  const days = WEEKDAYS.filter((day) => day in schedule);
  return days.length > 0 && days.every((day) => !schedule[day]?.from);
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
  const { start, end } = window;
  return moment.isBefore(start) ? { absentUntil: start } : { presentUntil: end };
}

/** The first window that is not over at the moment. */
function nextWindow(schedule: PresenceSchedule, moment: Dayjs): Window | undefined {
  // That of the day before may last past midnight.
  for (let offset = -1; offset <= 7; offset++) {
    const day = moment.startOf("day").add(offset, "day");
    const hours = schedule[WEEKDAYS[day.day()]!];
    if (!hours?.from) continue;
    const start = day.hour(hours.from.hour).minute(hours.from.minute);
    const until = day.hour(hours.until.hour).minute(hours.until.minute);
    // From midnight to midnight is the whole day.
    const end = until.isAfter(start) ? until : until.add(1, "day");
    if (end.isAfter(moment)) return { start, end };
  }
  return undefined;
}

function futureMoment(text: string | null | undefined, now: Dayjs): Dayjs | undefined {
  const moment = text ? dayjs(text) : undefined;
  return moment?.isAfter(now) ? moment : undefined;
}
