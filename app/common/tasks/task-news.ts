/*
 * Gathers what the badges of a list say about one of its tasks. `newsOf` finds the list through
 * the containers service, goes through TEXTS and keeps the badge values whose `parentId` is the
 * task.
 */
import { t, type TextKey } from "@/base/language/texts";
import type { TaskBadgeKey } from "@/common/badges/badge";
import { inject } from "@/registry";
import type { Task } from "./task";
import { TaskContainersService } from "./task-containers.service";

/** What others have done with a task since the person has seen it. */
export interface TaskNews {
  texts: string[];
  /** Of what is new in the history. */
  entryIds: string[];
}

/**
 * The order here is the order of the texts in the answer, and a badge key without a row here
 * yields no news.
 */
const TEXTS: [TaskBadgeKey, TextKey][] = [
  ["taskStateActive", "tasks.label.badge.state-active"],
  ["taskStateCompleted", "tasks.label.badge.state-completed"],
  ["taskAssigned", "tasks.label.badge.assigned"],
  ["taskUnassigned", "tasks.label.badge.unassigned"],
  ["taskAssignmentChanged", "tasks.label.badge.assignment-changed"],
  ["taskDueDateChanged", "tasks.label.badge.due-date-changed"],
  ["taskReminder", "tasks.label.badge.reminder-sent"],
  ["taskPriorityChanged", "tasks.label.badge.priority-changed"],
  ["taskCommentAdded", "tasks.label.badge.comment-added"],
  ["taskCommentChanged", "tasks.label.badge.comment-changed"],
  ["taskTrashed", "common.label.new"],
];

export function newsOf({ id, containerId }: Task): TaskNews {
  const news: TaskNews = { texts: [], entryIds: [] };
  const badges = inject(TaskContainersService).find(containerId)?.badgesFromServer;
  if (!badges) return news;
  for (const [key, text] of TEXTS) {
    const values = badges[key]?.values.filter(({ parentId }) => parentId === id) ?? [];
    // Several values under one key give one text but all their ids: two added comments make one
    // label and two entry ids.
    if (values.length === 0) continue;
    news.texts.push(t(text));
    news.entryIds.push(...values.map((value) => value.id));
  }
  return news;
}
