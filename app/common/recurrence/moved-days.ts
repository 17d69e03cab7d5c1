import { dayNumber, dayText, hasDay, type Recurrence, WEEK_DAYS, weekDay } from "./series";

/**
 * The same rule by the clocks of another place, where its day `here` is called `there`: Friday at 11 PM
 * in New York is a Saturday in Berlin. All days are "YYYY-MM-DD".
 */
export function ruleElsewhere(rule: Recurrence, here: string, there: string): Recurrence {
  const distance = dayNumber(there) - dayNumber(here);
  if (!distance) return rule;
  const moved = withPlaceOf(there, rule);
  if (rule.weekDays) moved.weekDays = moveWeekDays(rule.weekDays, distance);
  if (rule.until) [moved.until] = daysElsewhere([rule.until], here, there);
  return moved;
}

/** The same days by those clocks. */
export function daysElsewhere(days: readonly string[], here: string, there: string): string[] {
  const distance = dayNumber(there) - dayNumber(here);
  return days.map((day) => dayText(dayNumber(day) + distance));
}

interface DraggedSeries {
  rule: Recurrence;
  /** Its first day. */
  start: string;
  exceptions: string[];
}

/**
 * How a series goes on from its day `from` after that was dragged to `to`: "every Monday and Thursday"
 * becomes "every Tuesday and Thursday", and the second Wednesday of the month perhaps its third Thursday.
 */
export function dragSeries(
  old: Recurrence,
  exceptions: readonly string[],
  from: string,
  to: string,
): DraggedSeries {
  const rule = withPlaceOf(to, old);
  if (old.weekDays) rule.weekDays = replaceWeekDay(old.weekDays, weekDayOf(from), weekDayOf(to));
  const left = moveExceptions(exceptions, rule, from, to).filter((day) => day !== to);
  if (rule.repeat !== "weekly") return { rule, start: to, exceptions: left };

  // Its other weekdays stay where they are, also those that this one was dragged across.
  const goal = dayNumber(to);
  const weeksLater = goal - ((goal - dayNumber(from)) % 7);
  const crossed: string[] = [];
  for (let day = Math.min(goal, weeksLater) + 1; day <= Math.max(goal, weeksLater); day++) {
    if (hasDay(rule, goal, day)) crossed.push(dayText(day));
  }
  if (weeksLater < goal) return { rule, start: crossed[0]!, exceptions: left };
  // What it leaves out counts, too.
  if (rule.count) rule.count += crossed.length;
  return { rule, start: to, exceptions: [...left, ...crossed] };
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
  const move = (exception: string, steps: readonly number[]) => {
    const day = dayNumber(exception);
    return dayText(day + (steps.find((days) => isInSeries(day + days)) ?? steps[0]!));
  };
  if (rule.repeat === "weekly") {
    const distance = start - old;
    const weeks = distance - weekDay(start) + weekDay(old);
    const hasLeft = !isInSeries(old + weeks);
    return exceptions.map((exception) => {
      const isOfMovedWeekDay = hasLeft && (dayNumber(exception) - old) % 7 === 0;
      return move(exception, isOfMovedWeekDay ? [distance % 7, distance] : [0, weeks]);
    });
  }
  let nearest = old;
  while (nearest !== start && !isInSeries(nearest)) nearest += Math.sign(start - old);
  if (nearest === old) return [...exceptions];
  // From month to month, it may be some days more or less.
  const around = rule.repeat === "daily" ? [0] : A_WEEK_AROUND;
  const steps = around.map((days) => nearest - old + days);
  return exceptions.map((exception) => move(exception, steps));
}

const A_WEEK_AROUND = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6, -6, 7, -7];

function moveWeekDays(weekDays: string, distance: number): string {
  const moved = weekDays
    .split(",")
    .map((code) => WEEK_DAYS[(WEEK_DAYS.indexOf(code) + distance + 7) % 7]!);
  return WEEK_DAYS.filter((code) => moved.includes(code)).join(",");
}

function replaceWeekDay(weekDays: string, old: string, wanted: string): string {
  const codes = weekDays.split(",");
  // Dragged onto another of its days, it leaves the rule alone.
  if (codes.includes(wanted)) return weekDays;
  return WEEK_DAYS.filter((code) => code === wanted || (code !== old && codes.includes(code))).join(
    ",",
  );
}

const weekDayOf = (day: string) => WEEK_DAYS[weekDay(dayNumber(day))]!;

/** The rule with the day, the month and the position of another day, as far as it names them. */
function withPlaceOf(text: string, rule: Recurrence): Recurrence {
  const [year, month, day] = text.split("-").map(Number) as [number, number, number];
  const moved = { ...rule };
  if (rule.day) moved.day = day;
  if (rule.month) moved.month = month;
  if (rule.pos) {
    const isLast = day + 7 > new Date(Date.UTC(year, month, 0)).getUTCDate();
    const position = Math.ceil(day / 7);
    moved.pos = position > 4 || (rule.pos < 0 && isLast) ? -1 : position;
  }
  return moved;
}
