/*
 * Checks under which day `groupByDay` puts a task, and in which order, as seen at 18:00.
 */
import dayjs from "dayjs";
import { expect, test } from "vitest";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { groupByDay } from "./day-list";

/**
 * A due time of midnight stands for the whole day before it: "whole today" is due at 00:00 on the
 * 6th and belongs to the 5th.
 */
const due = (title: string, date?: string, priority?: 1 | 2 | 3) =>
  ({
    task: { title, dueDate: date && dayjs(date).toISOString(), priority },
  }) as TaskWrapper;

const TASKS = [
  due("whenever"),
  due("in two years", "2028-01-01T10:00"),
  due("whole tomorrow", "2026-03-07T00:00"),
  due("today at noon", "2026-03-05T12:00", 2),
  due("whole today", "2026-03-06T00:00"),
  due("today at noon, and urgent", "2026-03-05T12:00", 1),
  due("whole yesterday", "2026-03-05T00:00"),
];

// Noon has passed by 18:00, yet those tasks stay under today, the urgent one first. The task
// without a date appears nowhere.
test.each([
  [
    1,
    "overdue: whole yesterday; 2026-03-05: today at noon, and urgent, today at noon, whole today",
  ],
  [
    365,
    "overdue: whole yesterday; 2026-03-05: today at noon, and urgent, today at noon, whole today; " +
      "2026-03-06: whole tomorrow; 2028-01-01: in two years",
  ],
])("tasks of %i days stand below the day on which they are due", (count, expected) => {
  const days = groupByDay(TASKS, count, dayjs("2026-03-05T18:00"));
  const filled = days.filter(({ tasks }) => tasks.length > 0);
  expect(
    filled.map(({ key, tasks }) => `${key}: ${tasks.map(({ task }) => task.title).join(", ")}`),
  ).toEqual(expected.split("; "));
  // One entry is for what is overdue. With 365 days another holds the task beyond them, which
  // makes 367; a single day gives 2.
  expect(days).toHaveLength(count + 1 + (count > 1 ? 1 : 0));
});
