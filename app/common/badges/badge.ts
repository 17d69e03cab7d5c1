/** One unread item. */
export interface BadgeValue {
  /** Of the message, event, member, file, post, comment, task, form or delivered document. */
  id: string;
  createdAt: string;
  /** The post of a comment or like, the task of a change. */
  parentId?: string;
  originatorUserId?: string;
  /** Of a reaction: its emoji. */
  payload?: { type: string };
}

export interface BadgeTypeEntry {
  lastModified: string;
  values: BadgeValue[];
}

export type GroupBadgeKey =
  | "messageNew"
  | "messageReactionNew"
  | "memberNew"
  | "memberAdminNew"
  | "galleryNew"
  | "galleryDocumentNew"
  | "galleryDocumentUnread"
  | EventBadgeKey;

export type EventBadgeKey =
  | "eventNew"
  | "eventCanceled"
  | "eventUpdatedVote"
  | "eventUpdatedFinalized"
  | "eventFinalized"
  | "eventUpdatedVotePoll"
  | `eventUpdatedFinalizedParticipationState${Participation}`;

type Participation =
  | "Yes"
  | "YesAdditionalPeople"
  | "YesAdditionalSinglePerson"
  | "Maybe"
  | "MaybeAdditionalPeople"
  | "MaybeAdditionalSinglePerson"
  | "No";

export type ChannelBadgeKey =
  "articleNew" | "articleReactionNew" | "articleCommentNew" | "articleCommentReactionNew";

export type TaskBadgeKey =
  | "taskStateActive"
  | "taskStateCompleted"
  | "taskAssigned"
  | "taskUnassigned"
  | "taskAssignmentChanged"
  | "taskDueDateChanged"
  | "taskReminder"
  | "taskPriorityChanged"
  | "taskCommentAdded"
  | "taskCommentChanged"
  | "taskTrashed";

export type FormBadgeKey =
  | "templateFormAssignment"
  | "templateFormReminderCampaign"
  | "templateFormReminderSurvey"
  | "templateFormConfirm"
  | "templateFormCancel";

export type BadgeKey =
  GroupBadgeKey | ChannelBadgeKey | TaskBadgeKey | FormBadgeKey | "dispatchMappingEntryNew";

/** All that is unread in one group, channel, task list or form. A key without items may be missing. */
export type BadgesFromServer = {
  /** When something that concerns the person has changed there last. */
  lastModifiedDisplay: string;
  /** Groups only: false until the person has opened a group that is new to them. */
  groupSeen?: boolean;
  /** Groups only: the person wants to come back to it. */
  groupUnread?: boolean;
} & Partial<Record<BadgeKey, BadgeTypeEntry>>;

type BadgesById = Record<string, BadgesFromServer>;

export interface BadgesResponse {
  /** Of groups and chats. */
  badges?: BadgesById;
  channelBadges?: BadgesById;
  taskContainerBadges?: BadgesById;
  formBadges?: BadgesById;
  dispatchMappingBadges?: Record<string, { dispatchMappingEntryNew?: BadgeTypeEntry }>;
}

/** What has happened lately, read or not, the newest first. */
export interface BadgeHistory {
  /** When the person has looked at it last. */
  lastDisplay: string;
  badges: BadgeHistoryEntry[];
}

export interface BadgeHistoryEntry extends BadgeValue {
  type: Exclude<BadgeKey, "articleNew"> | "articlePublished";
  topType: "group" | "channel" | "taskContainer" | "form" | "dispatch";
  topId: string;
  parentType?: "task" | "article";
  seen: boolean;
}
