import dayjs, { type Dayjs } from "dayjs";
import { plain } from "@/base/storage/stored-entry";
import { dueDayOf } from "@/common/tasks/due-date";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";

export interface TaskDay {
  /** "2026-03-05", "overdue", or "all" where days make no difference. */
  key: string;
  date?: Dayjs;
  tasks: TaskWrapper[];
}

export const YEAR = 365;

export const allAtOnce = (tasks: TaskWrapper[]): TaskDay[] => [{ key: "all", tasks }];

/**
 * What is overdue, then as many days as are asked for, from today on. Tasks that are due later have days of
 * their own at the end, unless only today is asked for.
 */
export function groupByDay(tasks: readonly TaskWrapper[], days: number, today: Dayjs): TaskDay[] {
  const first = today.startOf("day");
  const overdue: TaskDay = { key: "overdue", tasks: [] };
  const byKey = new Map<string, TaskDay>();
  const dayOf = (date: Dayjs) => {
    const key = keyOf(date);
    const day = byKey.get(key) ?? { key, date, tasks: [] };
    byKey.set(key, day);
    return day;
  };
  for (let index = 0; index < days; index++) dayOf(first.add(index, "day"));
  for (const wrapper of inDueOrder(tasks)) {
    const date = dueDayOf(plain(wrapper.task).dueDate!);
    if (date.isBefore(first)) overdue.tasks.push(wrapper);
    else if (days > 1 || byKey.has(keyOf(date))) dayOf(date).tasks.push(wrapper);
  }
  return [...(overdue.tasks.length > 0 ? [overdue] : []), ...byKey.values()];
}

const keyOf = (date: Dayjs) => date.format("YYYY-MM-DD");

/** What comes first, and of that what matters most. */
function inDueOrder(tasks: readonly TaskWrapper[]): TaskWrapper[] {
  const rank = (wrapper: TaskWrapper) => {
    const { dueDate = "", priority = 4 } = plain(wrapper.task);
    return { wrapper, time: dayjs(dueDate).valueOf(), priority };
  };
  return tasks
    .filter((wrapper) => plain(wrapper.task).dueDate)
    .map(rank)
    .sort((a, b) => a.time - b.time || a.priority - b.priority)
    .map(({ wrapper }) => wrapper);
}
