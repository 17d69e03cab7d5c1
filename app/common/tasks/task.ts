import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { Recurrence } from "@/common/recurrence/series";
import type { Restriction, StoredRestriction } from "@/common/users/restriction";

type Id = string;

/** A task as the back end knows it. */
export interface Task extends EditableTask, FieldsOfBackEnd {
  id: Id;
  title: string;
  state: TaskState;
  containerId: Id;
  /** The signed-in person is to do it. */
  assigned?: boolean;
  /** Completed tasks stand in this order. */
  lastCompleted?: string;
}

/** "ACTIVE" comes only from the back end. */
type TaskState = "CREATED" | "ACTIVE" | "COMPLETED";

/** 1 is high, 3 low. */
export type Priority = 1 | 2 | 3;

/** What people say of a task. */
export interface EditableTask {
  title?: string;
  /** Rich text. */
  description?: string;
  state?: TaskState;
  containerId?: Id;
  /** Midnight stands for the whole day before. */
  dueDate?: string;
  priority?: Priority;
  reminder?: TaskReminder;
  recurring?: Recurrence;
  tagIds?: Id[];
  /** Who is to do it. */
  assigneeRestriction?: StoredRestriction;
  attachmentIds?: Id[];
}

/** What has its own calls, or what the back end says by itself: no update sends it. */
export interface FieldsOfBackEnd {
  comments?: TaskComment[];
  /** The oldest is first. */
  historyEntries?: TaskHistoryEntry[];
  /** The signed-in person hears of every change. */
  watched?: boolean;
  trash?: Trash;
  createdAt?: string;
  createdBy?: Id;
  lastModifiedAt?: string;
  lastModifiedBy?: Id;
}

export interface TaskReminder {
  times: { relativeMinutesBefore: number }[];
}

export interface TaskComment {
  id: Id;
  /** Rich text. */
  text: string;
  createdBy: Id;
  createdAt: string;
  lastModifiedAt: string;
  trash?: Trash;
}

interface Trash {
  trashed: boolean;
  trashedAt: string;
}

/** What somebody has done at once, with the fields that belong to each action. */
export interface TaskHistoryEntry {
  /** New ones are named so by the badges. */
  id: Id;
  createdBy: Id;
  createdAt: string;
  actions: string[];
  /** CHANGED_STATE */
  newState?: string;
  /** CHANGED_ASSIGNMENT */
  addedUserIds?: Id[];
  removedUserIds?: Id[];
  addedUserGroupIds?: Id[];
  removedUserGroupIds?: Id[];
  /** CHANGED_DUE */
  oldDue?: string;
  newDue?: string;
  /** CHANGED_PRIORITY */
  oldPriority?: Priority;
  newPriority?: Priority;
  /** CHANGED_ATTACHMENTS */
  addedAttachmentIds?: Id[];
  removedAttachmentIds?: Id[];
  /** CHANGED_CONTAINER */
  oldContainerId?: Id;
  newContainerId?: Id;
  /** ADDED_COMMENT */
  commentId?: Id;
}

/** A list of tasks. Everybody has one alone; others are shared by their members. */
export interface TaskContainer {
  id: Id;
  title: LanguageContainer;
  description?: LanguageContainer;
  /** The signed-in person has it alone. */
  defaultContainer?: boolean;
  favorite?: boolean;
  /** In the order of the administrators, from 1. */
  position: number;
  /** The signed-in person is no member, and sees only those tasks that are assigned to him or her. */
  visibleThroughTask?: boolean;
  memberRestriction: Restriction;
}

export interface Tag {
  id: Id;
  value: string;
}

export interface TaskFilter {
  containerId?: Id;
  contains?: string;
  tagIds?: Id[];
  priority?: Priority;
  assignedUserIds?: Id[];
  assignedUserGroupIds?: Id[];
}
