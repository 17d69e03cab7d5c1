import { isEqual } from "@/base/utils/is-equal";
import type { PresenceSchedule, Weekday } from "@/common/users/user";
import type { TimeOfDay } from "@/ui/date/server-date";

export interface TimeSpan {
  from: TimeOfDay;
  until: TimeOfDay;
}

export const DAYS: Weekday[] = [
  "monday",
  "tuesday",
  "wednesday",
  "thursday",
  "friday",
  "saturday",
  "sunday",
];
export const WORKDAYS = DAYS.slice(0, 5);
export const OFFICE_HOURS: TimeSpan = {
  from: { hour: 8, minute: 0 },
  until: { hour: 18, minute: 0 },
};
const MIDNIGHT: TimeOfDay = { hour: 0, minute: 0 };
/** From midnight to midnight. */
export const ALL_DAY: TimeSpan = { from: MIDNIGHT, until: MIDNIGHT };

export const isAllDay = (span: TimeSpan) => isEqual(span, ALL_DAY);

/** The app is never silent: that is how a schedule which is off is stored. */
export const ALWAYS: PresenceSchedule = Object.fromEntries(DAYS.map((day) => [day, ALL_DAY]));

/** The same hours on some days, as the simple form shows a schedule. */
interface SimpleTimes {
  isActive: boolean;
  days: Weekday[];
  span?: TimeSpan;
}

/** Answers also whether the simple form cannot show all that is stored. */
export function readSchedule(schedule: PresenceSchedule): SimpleTimes & { isExtended: boolean } {
  const days = DAYS.filter((day) => schedule[day]?.from);
  const spans = days.map((day) => schedule[day]!);
  const [span, ...others] = spans.filter((one) => !isAllDay(one));
  const isActive = days.length < DAYS.length || span !== undefined;
  const isMixed = spans.some(isAllDay) || others.some((other) => !isEqual(other, span));
  const isExtended = isActive && (isMixed || days.length === 0);
  return { isActive, isExtended, days, span };
}

/** What else the schedule holds, a new one ends. */
export function simpleSchedule(stored: PresenceSchedule, times: SimpleTimes): PresenceSchedule {
  if (!times.isActive) return { ...stored, ...ALWAYS };
  const days = DAYS.map((day) => [day, times.days.includes(day) ? times.span : null]);
  const rest = Object.keys(stored).map((key) => [key, null]);
  return Object.fromEntries([...rest, ...days]) as PresenceSchedule;
}

/**
 * Lays what was set here over what the person has set elsewhere meanwhile: the days and the hours or, extended,
 * day by day.
 */
export function mergeSchedules(
  present: PresenceSchedule,
  before: PresenceSchedule,
  after: PresenceSchedule,
): PresenceSchedule {
  const [there, old, own] = [readSchedule(present), readSchedule(before), readSchedule(after)];
  if (there.isExtended || old.isExtended || own.isExtended) {
    const days = DAYS.map((day) => [day, latest(present[day], before[day], after[day])]);
    return { ...after, ...Object.fromEntries(days) };
  }
  const isChosen = (day: Weekday) =>
    latest(there.days.includes(day), old.days.includes(day), own.days.includes(day));
  return simpleSchedule(present, {
    isActive: latest(there.isActive, old.isActive, own.isActive),
    days: DAYS.filter(isChosen),
    span: latest(there.span, old.span, own.span),
  });
}

const latest = <T>(present: T, before: T, after: T) => (isEqual(before, after) ? present : after);

/** Nothing ends before it begins. Midnight to midnight is the whole day. */
export function isImpossible(span: TimeSpan): boolean {
  const minutes = ({ hour, minute }: TimeOfDay) => 60 * hour + minute;
  return !isAllDay(span) && minutes(span.from) >= minutes(span.until);
}

export function isSameWeek(one: PresenceSchedule, other: PresenceSchedule): boolean {
  return DAYS.every((day) => isEqual(one[day] ?? null, other[day] ?? null));
}
