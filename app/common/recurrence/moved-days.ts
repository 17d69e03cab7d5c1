import { dayNumber, dayText, hasDay, type Recurrence, WEEK_DAYS } from "./series";

/**
 * The same rule by the clocks of another place, where its day `here` is called `there`: Friday at 11 PM
 * in New York is a Saturday in Berlin. All days are "YYYY-MM-DD".
 */
export function ruleElsewhere(rule: Recurrence, here: string, there: string): Recurrence {
  const distance = dayNumber(there) - dayNumber(here);
  if (!distance) return rule;
  const [year, month, day] = there.split("-").map(Number) as [number, number, number];
  const moved = { ...rule };
  if (rule.weekDays) moved.weekDays = moveWeekDays(rule.weekDays, distance);
  if (rule.day) moved.day = day;
  if (rule.month) moved.month = month;
  if (rule.pos) {
    const isLast = day + 7 > new Date(Date.UTC(year, month, 0)).getUTCDate();
    const position = Math.ceil(day / 7);
    moved.pos = position > 4 || (rule.pos < 0 && isLast) ? -1 : position;
  }
  if (rule.until) moved.until = dayText(dayNumber(rule.until) + distance);
  return moved;
}

/**
 * The days that a series leaves out, after its day `from` has moved to `to`, which its rule names now.
 * They move as far as its other days: not at all when "every Tuesday" just begins a week later.
 */
export function moveExceptions(
  exceptions: readonly string[],
  rule: Recurrence,
  from: string,
  to: string,
): string[] {
  const [old, start] = [dayNumber(from), dayNumber(to)];
  const isInSeries = (day: number) => hasDay(rule, start, day);
  let nearest = old;
  while (nearest !== start && !isInSeries(nearest)) nearest += Math.sign(start - old);
  if (nearest === old) return [...exceptions];
  // From month to month, it may be some days more or less.
  const isMonthly = rule.repeat === "monthly" || rule.repeat === "yearly";
  const steps = isMonthly ? A_WEEK_AROUND : [0];
  return exceptions.map((exception) => {
    const moved = dayNumber(exception) + nearest - old;
    return dayText(steps.map((days) => moved + days).find(isInSeries) ?? moved);
  });
}

const A_WEEK_AROUND = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6, -6, 7, -7];

function moveWeekDays(weekDays: string, distance: number): string {
  const moved = weekDays
    .split(",")
    .map((code) => WEEK_DAYS[(WEEK_DAYS.indexOf(code) + distance + 7) % 7]!);
  return WEEK_DAYS.filter((code) => moved.includes(code)).join(",");
}
