/*
 * Compares two versions of a task and turns the outcome into a history entry, and a history entry
 * into the badge that others get. historyOf collects an action and its details for each field that
 * differs; badgeOf reads the actions and newState of such an entry later on. The action names tie
 * the two tables together: one that badgeOf does not list raises no badge.
 */
import { isEqual } from "../../app/base/utils/is-equal";
import type { TaskBadgeKey } from "../../app/common/badges/badge";
import type { Task, TaskHistoryEntry } from "../../app/common/tasks/task";

type Change = Partial<TaskHistoryEntry> & Pick<TaskHistoryEntry, "actions">;

/** What somebody has changed in a task, as its history tells it. */
export function historyOf(before: Task, after: Task): Change | undefined {
  // The order of the rows becomes the order of the actions, and badgeOf takes the first that has a
  // badge. If state and due date both change, the state decides.
  const changes: [field: keyof Task, action: string, more?: Partial<TaskHistoryEntry>][] = [
    ["title", "CHANGED_TITLE"],
    ["description", "CHANGED_DESCRIPTION"],
    ["recurring", "CHANGED_RECURRENCE"],
    ["tagIds", "CHANGED_TAGS"],
    ["state", "CHANGED_STATE", { newState: after.state }],
    ["dueDate", "CHANGED_DUE", { oldDue: before.dueDate, newDue: after.dueDate }],
    ["priority", "CHANGED_PRIORITY", { oldPriority: before.priority, newPriority: after.priority }],
    [
      "containerId",
      "CHANGED_CONTAINER",
      { oldContainerId: before.containerId, newContainerId: after.containerId },
    ],
    [
      "attachmentIds",
      "CHANGED_ATTACHMENTS",
      {
        addedAttachmentIds: missingIn(before.attachmentIds, after.attachmentIds),
        removedAttachmentIds: missingIn(after.attachmentIds, before.attachmentIds),
      },
    ],
    ["assigneeRestriction", "CHANGED_ASSIGNMENT", assignment(before, after)],
  ];
  const made = changes.filter(([field]) => !isEqual(before[field], after[field]));
  if (made.length === 0) return undefined;
  // Details are computed for every row, but only those of differing fields get in, so newState is
  // absent unless the state changed.
  const fields = Object.assign({}, ...made.map(([, , more]) => more)) as Partial<TaskHistoryEntry>;
  return { ...fields, actions: made.map(([, action]) => action) };
}

function assignment(before: Task, after: Task): Partial<TaskHistoryEntry> {
  const [old, now] = [before.assigneeRestriction, after.assigneeRestriction];
  return {
    addedUserIds: missingIn(old?.userIds, now?.userIds),
    removedUserIds: missingIn(now?.userIds, old?.userIds),
    addedUserGroupIds: missingIn(old?.userGroupIds, now?.userGroupIds),
    removedUserGroupIds: missingIn(now?.userGroupIds, old?.userGroupIds),
  };
}

/**
 * Gives what the second list has and the first lacks: [a, b] and [b, c] give [c]. An absent list
 * counts as empty.
 */
const missingIn = (ids: string[] = [], others: string[] = []) =>
  others.filter((id) => !ids.includes(id));

/** What others are told of a change. */
export function badgeOf({ actions, newState }: TaskHistoryEntry): TaskBadgeKey | undefined {
  const badges: Record<string, TaskBadgeKey> = {
    CHANGED_STATE: newState === "COMPLETED" ? "taskStateCompleted" : "taskStateActive",
    CHANGED_ASSIGNMENT: "taskAssigned",
    // Others than those who are to do it have no part in it yet.
    CREATED: "taskAssigned",
    CHANGED_DUE: "taskDueDateChanged",
    CHANGED_PRIORITY: "taskPriorityChanged",
    ADDED_COMMENT: "taskCommentAdded",
  };
  // Actions without a badge are passed over: title and due date together give taskDueDateChanged,
  // the title alone gives undefined.
  return actions.map((action) => badges[action]).find(Boolean);
}
