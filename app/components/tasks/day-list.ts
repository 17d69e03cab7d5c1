import dayjs, { type Dayjs } from "dayjs";
import { plain } from "@/base/storage/stored-entry";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";

export interface TaskDay {
  /** "2026-03-05", "overdue", or "all" where days make no difference. */
  key: string;
  date?: Dayjs;
  tasks: TaskWrapper[];
}

export const YEAR = 365;
const MINUTE = 60_000;

export const allAtOnce = (tasks: TaskWrapper[]): TaskDay[] => [{ key: "all", tasks }];

/**
 * What is overdue, then as many days as are asked for, from today on. Tasks that are due later have days of
 * their own at the end, unless only today is asked for.
 */
export function groupByDay(tasks: readonly TaskWrapper[], days: number, today: Dayjs): TaskDay[] {
  const first = today.startOf("day");
  const overdue: TaskDay = { key: "overdue", tasks: [] };
  const byStart = new Map<number, TaskDay>();
  const dayOf = (start: number) => {
    const present = byStart.get(start);
    if (present) return present;
    const date = dayjs(start);
    const day: TaskDay = { key: date.format("YYYY-MM-DD"), date, tasks: [] };
    byStart.set(start, day);
    return day;
  };
  for (let index = 0; index < days; index++) dayOf(first.add(index, "day").valueOf());
  for (const { wrapper, time } of inDueOrder(tasks)) {
    // Midnight stands for the whole day before. There are hundreds: a Dayjs for each takes longer than a frame.
    const start = new Date(time - MINUTE).setHours(0, 0, 0, 0);
    if (start < first.valueOf()) overdue.tasks.push(wrapper);
    else if (days > 1 || byStart.has(start)) dayOf(start).tasks.push(wrapper);
  }
  return [...(overdue.tasks.length > 0 ? [overdue] : []), ...byStart.values()];
}

/** What comes first, and of that what matters most. */
function inDueOrder(tasks: readonly TaskWrapper[]) {
  const rank = (wrapper: TaskWrapper) => {
    const { dueDate = "", priority = 4 } = plain(wrapper.task);
    return { wrapper, time: Date.parse(dueDate), priority };
  };
  return tasks
    .filter((wrapper) => plain(wrapper.task).dueDate)
    .map(rank)
    .sort((a, b) => a.time - b.time || a.priority - b.priority);
}
