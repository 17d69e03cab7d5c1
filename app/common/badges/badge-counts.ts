/*
 * Turns the unread items of one group, channel, task list or form into the numbers shown for it.
 * The table SUMS names each number and the badge keys behind it; the result types and countBadges
 * both follow from it, so a new line there reaches both. A key stands in no more than one number,
 * which keeps the overall sum from counting a key twice. Groups get further marks, worked out from
 * the finished numbers.
 */
import type { BadgeKey, BadgesFromServer, EventBadgeKey } from "./badge";

const PARTICIPATION = [
  "eventUpdatedFinalizedParticipationStateYes",
  "eventUpdatedFinalizedParticipationStateYesAdditionalPeople",
  "eventUpdatedFinalizedParticipationStateYesAdditionalSinglePerson",
  "eventUpdatedFinalizedParticipationStateMaybe",
  "eventUpdatedFinalizedParticipationStateMaybeAdditionalPeople",
  "eventUpdatedFinalizedParticipationStateMaybeAdditionalSinglePerson",
  "eventUpdatedFinalizedParticipationStateNo",
] as const;
const EVENT_CHANGES = [
  "eventNew",
  "eventCanceled",
  "eventUpdatedVote",
  "eventUpdatedFinalized",
  "eventFinalized",
] as const;

/**
 * Holds the same keys as the three event numbers of a group together, so a reset of all of these
 * brings eventSum to 0.
 */
export const EVENT_KEYS: readonly EventBadgeKey[] = [
  ...EVENT_CHANGES,
  "eventUpdatedVotePoll",
  ...PARTICIPATION,
];

/** The numbers that the app shows, and what each of them counts. */
const SUMS = {
  group: {
    messageSum: ["messageNew"],
    messageReactionSum: ["messageReactionNew"],
    memberSum: ["memberAdminNew", "memberNew"],
    gallerySum: ["galleryNew"],
    galleryDocumentSum: ["galleryDocumentNew", "galleryDocumentUnread"],
    eventChangesSum: EVENT_CHANGES,
    eventVoteSum: ["eventUpdatedVotePoll"],
    eventParticipateSum: PARTICIPATION,
  },
  channel: {
    articleSum: ["articleNew"],
    articleReactionSum: ["articleReactionNew"],
    articleCommentSum: ["articleCommentNew"],
    articleCommentReactionSum: ["articleCommentReactionNew"],
  },
  taskContainer: {
    taskActiveSum: ["taskStateActive"],
    taskCompletedSum: ["taskStateCompleted"],
    taskAssignedSum: ["taskAssigned"],
    taskUnassignedSum: ["taskUnassigned"],
    taskAssignmentChangedSum: ["taskAssignmentChanged"],
    taskDueDateChangedSum: ["taskDueDateChanged"],
    taskReminderSentSum: ["taskReminder"],
    taskPriorityChangedSum: ["taskPriorityChanged"],
    taskCommentAddedSum: ["taskCommentAdded"],
    taskCommentChangedSum: ["taskCommentChanged"],
    taskTrashedSum: ["taskTrashed"],
  },
  form: {
    formAssignmentSum: ["templateFormAssignment"],
    formReminderCampaignSum: ["templateFormReminderCampaign"],
    formReminderSurveySum: ["templateFormReminderSurvey"],
    formConfirmSum: ["templateFormConfirm"],
    formCancelSum: ["templateFormCancel"],
  },
} as const satisfies Record<string, Record<string, readonly BadgeKey[]>>;

type ValueOf<T> = T[keyof T];
/**
 * Taken kind by kind, because the rows share no name: keyof of their union would be never, and the
 * check below would then report keys that do have a number.
 */
type Counted = ValueOf<{ [K in BadgeKind]: ValueOf<(typeof SUMS)[K]> }>;
/** Of news that stands in no number, nobody would hear. Delivered documents have one of their own. */
void ({} satisfies Record<Exclude<BadgeKey, Counted[number] | "dispatchMappingEntryNew">, never>);

/** What has badges: groups and chats, channels, task lists, forms. */
export type BadgeKind = keyof typeof SUMS;

/**
 * Without a given kind only `sum` can be read, as no other name is common to all kinds.
 */
export type BadgeCounts<K extends BadgeKind = BadgeKind> = {
  /** Everything together. */
  sum: number;
} & { [S in keyof (typeof SUMS)[K]]: number } & (K extends "group" ? GroupMarks : unknown);

interface GroupMarks {
  /**
   * Repeats three numbers that are already in `sum`, so it must not be added to it again.
   */
  eventSum: number;
  /** The person has not opened it yet. */
  newGroup: boolean;
  /** The person has marked it so. The mark counts as one more. */
  groupUnread: boolean;
}

/**
 * A group with two messageNew, one eventNew and the unread mark gets messageSum 2, eventChangesSum
 * 1, eventSum 1 and sum 4.
 */
export function countBadges<K extends BadgeKind>(
  kind: K,
  record: BadgesFromServer,
): BadgeCounts<K> {
  const sums = Object.entries(SUMS[kind]).map(([name, keys]: [string, readonly BadgeKey[]]) => {
    // A key that is missing from the record counts as 0.
    return [name, total(keys.map((key) => record[key]?.values?.length ?? 0))] as const;
  });
  const counts = { ...Object.fromEntries(sums), sum: total(sums.map(([, count]) => count)) };
  // The marks are spread last, since their `sum` has to replace the one that lacks the unread
  // mark.
  return (kind === "group" ? { ...counts, ...groupMarks(record, counts) } : counts) as never;
}

function groupMarks(record: BadgesFromServer, counts: Record<string, number>) {
  // These names must match those in SUMS. The compiler does not check it here, and a renamed
  // number would silently count as 0.
  const { eventChangesSum = 0, eventVoteSum = 0, eventParticipateSum = 0, sum = 0 } = counts;
  return {
    eventSum: eventChangesSum + eventVoteSum + eventParticipateSum,
    newGroup: !record.groupSeen,
    groupUnread: Boolean(record.groupUnread),
    sum: sum + (record.groupUnread ? 1 : 0),
  };
}

/**
 * Undefined counts as 0, so records without badges can be passed as they are: 2, undefined and 3
 * give 5, and an empty list gives 0.
 */
export function total(numbers: readonly (number | undefined)[]): number {
  return numbers.reduce<number>((sum, number = 0) => sum + number, 0);
}
