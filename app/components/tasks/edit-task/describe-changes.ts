/*
 * Turns an entry of a task's history into sentences for display. describeChanges looks up a
 * describer for each action in a table, runs them together and puts the actions it has no words
 * for into one last sentence. Describers answer with plain or marked-up wording, at once or as a
 * promise, one sentence or several, and the results are flattened into one list. Two predicates
 * let callers sort out entries beforehand.
 */
import type { Markup, Wording } from "@/base/language/markup";
import { t, tMarkup } from "@/base/language/texts";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { formatDueDate } from "@/common/tasks/due-date";
import type { Task, TaskHistoryEntry } from "@/common/tasks/task";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { generateUserInfo } from "@/common/users/change-sentences";
import { inject } from "@/registry";

type Describe = (entry: TaskHistoryEntry, task: Task) => Wording | Wording[] | Promise<Wording[]>;

/** The comment says it itself. */
const SILENT = ["ADDED_COMMENT"];
/** Of no interest to anybody. */
const HIDDEN = ["CHANGED_COMMENT", "TRASHED_COMMENT", "CHANGED_WATCH", "CHANGED_TIME_ZONE"];

/**
 * An action missing here yields undefined in spite of the type, which is why describeChanges
 * checks what it finds. Unless it is in SILENT, such an action is named as unknown.
 */
const SENTENCES: Record<string, Describe> = {
  CREATED: () => t("tasks.label.history.new-state.created"),
  DUPLICATED: () => t("tasks.label.history.new-state.duplicated"),
  CHANGED_STATE: describeState,
  CHANGED_ASSIGNMENT: describeAssignment,
  CHANGED_DUE: describeDueDate,
  CHANGED_PRIORITY: describePriority,
  CHANGED_TAGS: () => t("tasks.label.history.new-tags"),
  REMINDER_SENT: () => t("tasks.label.history.reminder-sent"),
  CHANGED_TITLE: () => t("tasks.label.history.new-title"),
  CHANGED_DESCRIPTION: () => t("tasks.label.history.new-description"),
  CHANGED_RECURRENCE: () => t("tasks.label.history.new-recurrence"),
  CHANGED_ATTACHMENTS: describeAttachments,
  CHANGED_CONTAINER: describeList,
  TRASHED: () => t("tasks.label.history.trashed"),
};

/**
 * One hidden action hides the whole entry, whatever else happened in it. describeChanges does not
 * look at HIDDEN and would name such an action as unknown, so this has to be asked first.
 */
export const isHidden = ({ actions }: TaskHistoryEntry) =>
  actions.some((action) => HIDDEN.includes(action));
/**
 * An entry without actions passes too, since every holds for an empty list. A comment added along
 * with another change does not.
 */
export const isOnlyComment = ({ actions }: TaskHistoryEntry) =>
  actions.every((action) => SILENT.includes(action));

/** What somebody has done, in words: a sentence without its subject for each. */
export async function describeChanges(entry: TaskHistoryEntry, task: Task): Promise<Wording[]> {
  const known = entry.actions.flatMap((action) => SENTENCES[action] ?? []);
  // Promise.all keeps the order of the actions, however long a lookup takes.
  const sentences = await Promise.all(known.map((describe) => describe(entry, task)));
  // With the actions CREATED, X and TRASHED, the sentences for created and trashed come first, and
  // one sentence naming X follows.
  const unknown = entry.actions.filter((action) => !SENTENCES[action] && !SILENT.includes(action));
  const names = unknown.join(", ");
  const rest = names ? [t("tasks.label.history.unknown-actions", { names })] : [];
  return [...sentences.flat(), ...rest];
}

function describeState({ newState = "" }: TaskHistoryEntry): string {
  switch (newState) {
    case "COMPLETED":
      return t("tasks.label.history.new-state.completed");
    case "ACTIVATED":
      return t("tasks.label.history.new-state.activated");
    // A task that goes back to this state is told as uncompleted. Its creation is an action of its
    // own, described by CREATED in the table.
    case "CREATED":
      return t("tasks.label.history.new-state.uncompleted");
    default:
      return t("tasks.label.history.unknown-states", { names: newState });
  }
}

function describeDueDate(entry: TaskHistoryEntry): string {
  const oldDue = entry.oldDue && formatDueDate(entry.oldDue, true);
  const newDue = entry.newDue && formatDueDate(entry.newDue, true);
  // Removal is checked first, so below this line a new date is certain and the old one alone
  // decides between changed and newly set.
  if (!newDue) return t("tasks.label.history.new-due.removed", { oldDue });
  return oldDue
    ? t("tasks.label.history.new-due.changed", { oldDue, newDue })
    : t("tasks.label.history.new-due.newly-set", { newDue });
}

function describePriority({ oldPriority, newPriority }: TaskHistoryEntry): string {
  if (!newPriority) return t("tasks.label.history.new-priority.removed", { oldPriority });
  return oldPriority
    ? t("tasks.label.history.new-priority.changed", { oldPriority, newPriority })
    : t("tasks.label.history.new-priority.newly-set", { newPriority });
}

function describeAssignment(entry: TaskHistoryEntry): Promise<Markup[]> {
  const { createdBy, addedUserIds = [], removedUserIds = [] } = entry;
  // A single id that is the author's gets the wording for oneself. With createdBy u1, the list
  // [u1] does, while [u1, u2] gets the wording for users.
  const isAuthor = (ids: string[]) => ids.length === 1 && ids[0] === createdBy;
  return generateUserInfo(entry, {
    usersAdded: isAuthor(addedUserIds)
      ? "tasks.label.history.assignment-himself-added"
      : "tasks.label.history.assignment-users-added",
    usersRemoved: isAuthor(removedUserIds)
      ? "tasks.label.history.assignment-himself-removed"
      : "tasks.label.history.assignment-users-removed",
    userGroupsAdded: "tasks.label.history.assignment-user-groups-added",
    userGroupsRemoved: "tasks.label.history.assignment-user-groups-removed",
  });
}

async function describeAttachments(entry: TaskHistoryEntry, task: Task): Promise<Markup[]> {
  const nameOf = async (id: string) => {
    const lookup = inject(DocumentLookupService);
    const file = await lookup.getCachedMetadataForTaskDocument(task.id, id);
    // An empty file name falls back to the error text as well, not just a missing file.
    return file?.filename || t("common.label.loading_error");
  };
  const { addedAttachmentIds = [], removedAttachmentIds = [] } = entry;
  // Added files come before removed ones, whichever name arrives first.
  return Promise.all([
    ...addedAttachmentIds.map(async (id) =>
      tMarkup("tasks.label.history.attachments.added", { attachmentName: await nameOf(id) }),
    ),
    ...removedAttachmentIds.map(async (id) =>
      tMarkup("tasks.label.history.attachments.removed", { attachmentName: await nameOf(id) }),
    ),
  ]);
}

function describeList({ oldContainerId = "", newContainerId = "" }: TaskHistoryEntry): Markup {
  // A list that the service has no name for is shown as deleted, set between dashes.
  const nameOf = (id: string) =>
    inject(TaskContainersService).nameOf(id) ?? `- ${t("tasks.label.list_deleted")} -`;
  return tMarkup("tasks.label.history.new-container", {
    oldContainerName: nameOf(oldContainerId),
    newContainerName: nameOf(newContainerId),
  });
}
