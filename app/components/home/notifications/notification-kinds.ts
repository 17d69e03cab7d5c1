/*
 * Maps each type of notification to its icon and to the end of the key of its text. Where the
 * words depend on the group, the form or a hidden user, the entry holds a function that picks the
 * ending from the circumstances; otherwise it is a fixed string. Both the types and the endings
 * are checked at compile time, so a type without an entry or an ending without a text does not
 * build.
 */
import {
  mdiAccountMultiple,
  mdiAccountPlusOutline,
  mdiAlarm,
  mdiCalendarBlankOutline,
  mdiClipboardTextOutline,
  mdiCommentOutline,
  mdiFileDocumentOutline,
  mdiForumOutline,
  mdiMessageOutline,
  mdiNewspaperVariantOutline,
  mdiThumbUpOutline,
  mdiCheckCircleOutline,
} from "@quasar/extras/mdi-v7";
import type { TextKey } from "@/base/language/texts";
import type { BadgeHistoryEntry } from "@/common/badges/badge";

/** A group that the person has marked as unread stands among the notifications, too. */
export const MARKED_AS_UNREAD = "vlGroupMarkedAsUnread";

/**
 * The mark is added here because it is not among the types of the badge history.
 */
export type NotificationType = BadgeHistoryEntry["type"] | typeof MARKED_AS_UNREAD;

/**
 * Cuts the common prefix off each text key that has it and drops the other keys:
 * "mynotifications.label.notification_description.task.assigned" leaves "task.assigned". The infer
 * Key step makes the condition run over each key of the union separately; tested as a whole, the
 * union would give never.
 */
type Ending = TextKey extends infer Key
  ? Key extends `mynotifications.label.notification_description.${infer Rest}`
    ? Rest
    : never
  : never;

/** What the words of a notification depend on. */
interface NotificationCircumstances {
  /**
   * Missing counts as false, so the words for a normal group are chosen.
   */
  isRapidGroup?: boolean;
  /** A chat of exactly two people. */
  isOneToOne?: boolean;
  /**
   * Used as the first part of a key: a survey with hideUser gives
   * "survey.new_assignment_anonymous". A further value here therefore needs its own assignment
   * texts, with and without a name. Where it is missing, the entries below take "form".
   */
  formType?: "form" | "campaign" | "survey";
  /** Nobody is named as who has caused it. */
  hideUser: boolean;
}

/**
 * A reader of text has to handle three cases: a string, a function that returns one, and a
 * function that returns undefined, as galleryNew does.
 */
interface Kind {
  /** Stands alone, or at the picture of who has caused it. */
  icon: string;
  /** The end of the key of its text. Some have none. */
  text: Ending | ((circumstances: NotificationCircumstances) => Ending | undefined);
}

/**
 * Events and most tasks differ only in their text, so these helpers take a fixed ending and supply
 * the shared icon.
 */
const event = (text: Ending): Kind => ({ icon: mdiCalendarBlankOutline, text });
const task = (text: Ending): Kind => ({ icon: mdiCheckCircleOutline, text });
/**
 * Takes functions too, since the words for forms depend on formType and hideUser. Confirming and
 * cancelling have words only for "form"; a campaign or survey gets undefined there.
 */
const form = (text: Kind["text"]): Kind => ({ icon: mdiClipboardTextOutline, text });

/**
 * Being a full Record, it can be indexed by any NotificationType without a check for undefined. A
 * type that the compiler does not know, though, would find nothing at run time.
 */
export const NOTIFICATION_KINDS: Record<NotificationType, Kind> = {
  [MARKED_AS_UNREAD]: {
    icon: mdiForumOutline,
    // Depends on the kind of group alone; whether a chat has two people makes no difference here.
    text: ({ isRapidGroup }) =>
      isRapidGroup ? "marked_as_unread_rapid_group" : "marked_as_unread_normal_group",
  },
  messageNew: {
    icon: mdiMessageOutline,
    text: ({ isRapidGroup, isOneToOne }) => {
      // Comes first because isOneToOne matters only in a rapid group. A normal group with two
      // people still gets "new_message_normal_group".
      if (!isRapidGroup) return "new_message_normal_group";
      return isOneToOne
        ? "new_message_rapid_group_one_2_one"
        : "new_message_rapid_group_one_2_many";
    },
  },
  messageReactionNew: {
    icon: mdiThumbUpOutline,
    text: ({ isRapidGroup }) =>
      isRapidGroup ? "new_message_reaction_rapid_group" : "new_message_reaction_normal_group",
  },
  memberNew: { icon: mdiAccountPlusOutline, text: "new_member" },
  memberAdminNew: { icon: mdiAccountMultiple, text: "new_group_admin" },
  galleryNew: { icon: mdiMessageOutline, text: () => undefined },
  galleryDocumentNew: { icon: mdiFileDocumentOutline, text: "new_document" },
  galleryDocumentUnread: { icon: mdiFileDocumentOutline, text: "new_document_reminder" },

  eventNew: event("new_event"),
  eventCanceled: event("new_canceled_event"),
  eventUpdatedVote: event("new_updated_event_poll"),
  eventUpdatedFinalized: event("new_updated_finalized_event"),
  eventFinalized: event("new_finalized_event"),
  eventUpdatedVotePoll: event("new_vote_in_event_poll"),
  eventUpdatedFinalizedParticipationStateYes: event(
    "new_participation_state_yes_in_finalized_event",
  ),
  eventUpdatedFinalizedParticipationStateYesAdditionalPeople: event(
    "new_participation_state_yes_and_additional_people_in_finalized_event",
  ),
  eventUpdatedFinalizedParticipationStateYesAdditionalSinglePerson: event(
    "new_participation_state_yes_and_one_additional_person_in_finalized_event",
  ),
  eventUpdatedFinalizedParticipationStateMaybe: event(
    "new_participation_state_maybe_in_finalized_event",
  ),
  eventUpdatedFinalizedParticipationStateMaybeAdditionalPeople: event(
    "new_participation_state_maybe_and_additional_people_in_finalized_event",
  ),
  eventUpdatedFinalizedParticipationStateMaybeAdditionalSinglePerson: event(
    "new_participation_state_maybe_and_one_additional_person_in_finalized_event",
  ),
  eventUpdatedFinalizedParticipationStateNo: event("new_participation_state_no_in_finalized_event"),

  articlePublished: {
    icon: mdiNewspaperVariantOutline,
    // Without a named author the sentence needs a wording of its own, not just an empty name.
    text: ({ hideUser }) =>
      hideUser ? "new_post_published_without_author" : "new_post_published_with_author",
  },
  articleCommentNew: { icon: mdiCommentOutline, text: "new_post_comment" },
  articleReactionNew: { icon: mdiThumbUpOutline, text: "new_post_like" },
  articleCommentReactionNew: { icon: mdiThumbUpOutline, text: "new_comment_like" },

  templateFormAssignment: form(({ formType = "form", hideUser }) =>
    hideUser ? `${formType}.new_assignment_anonymous` : `${formType}.new_assignment`,
  ),
  templateFormReminderCampaign: form(({ hideUser }) =>
    hideUser ? "campaign.reminder_assignment_anonymous" : "campaign.reminder_assignment",
  ),
  templateFormReminderSurvey: form(({ hideUser }) =>
    hideUser ? "survey.reminder_assignment_anonymous" : "survey.reminder_assignment",
  ),
  templateFormConfirm: form(({ formType = "form" }) =>
    formType === "form" ? "form.new_confirm" : undefined,
  ),
  templateFormCancel: form(({ formType = "form" }) =>
    formType === "form" ? "form.new_cancel" : undefined,
  ),

  taskStateActive: task("task.state-active"),
  taskStateCompleted: task("task.state-completed"),
  taskAssigned: task("task.assigned"),
  taskUnassigned: task("task.unassigned"),
  taskAssignmentChanged: task("task.assignment-modified"),
  taskDueDateChanged: task("task.due-changed"),
  taskReminder: { icon: mdiAlarm, text: "task.reminder-sent" },
  taskPriorityChanged: task("task.priority-changed"),
  taskCommentAdded: { icon: mdiCommentOutline, text: "task.comment-added" },
  taskCommentChanged: { icon: mdiCommentOutline, text: "task.comment-changed" },
  taskTrashed: task("task.trashed"),

  dispatchMappingEntryNew: { icon: mdiFileDocumentOutline, text: "new_dispatch_document" },
};
