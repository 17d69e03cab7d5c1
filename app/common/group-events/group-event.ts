import type { ServerDate } from "@/ui/date/server-date";
import type { ReminderEntry } from "@/ui/reminders/reminder-entry";

/** A date of a group. As long as it is a poll, the members vote on its days and places. */
export interface GroupEvent {
  id: string;
  groupId: string;
  name: string;
  /** Plain text. */
  description?: string;
  state: "VOTE" | "FINALIZED";
  /** Else it is a draft. */
  published: boolean;
  canceled: boolean;
  /** It is over. */
  archived: boolean;
  markedAsTrash: boolean;
  /** The date was found by a poll. */
  fromVote: boolean;
  lastModified: string | number;
  documentGalleryIds?: string[];
  tasks: { description: string }[];
  possibleEventDates: PossibleEventDate[];
  possibleLocations: PossibleLocation[];
  userHasToVoteForDates?: boolean;
  userHasToVoteForLocations?: boolean;
  usersAlreadyVoted?: string[];
  selectedDate?: ServerDate;
  /** Of whole days, the last one itself. */
  selectedEnd?: ServerDate;
  selectedLocation?: string;
  userParticipation?: UserParticipation;
  otherUserParticipation?: (UserParticipation & { userId: string })[];
  price?: { amount?: number; currency: string };
  options?: EventOptions;
  reminder?: EventReminder;
}

interface Votes {
  /** Missing until the option is saved. */
  id?: string;
  /** Tells those apart that are new, while somebody edits them. */
  tempId?: string;
  usersPositivelyVoted?: string[];
  usersAlreadyVoted?: string[];
  currentUserHasPositivelyVoted?: boolean;
}

export interface PossibleEventDate extends Votes {
  date: ServerDate;
  end: ServerDate;
  maxParticipants?: number;
}

export interface PossibleLocation extends Votes {
  location: string;
}

export type ParticipationState = "JOIN" | "MAYBE" | "DECLINE";

export interface UserParticipation {
  participationState?: ParticipationState;
  personalNote?: string;
  /** Whom the person brings along. */
  additionalParticipants?: number;
}

export interface EventOptions {
  generateTicket: boolean;
  payable: boolean;
  participationStateMaybeAllowed: boolean;
  hideParticipationStateNotHavingReplied: boolean;
  yesAsDefaultCreator: boolean;
  yesAsDefaultAllOthers: boolean;
  additionalParticipantsDisabled: boolean;
  maxParticipants?: number;
}

interface EventReminder {
  /** Instants in UTC. */
  voteTimeLimit?: string;
  participationTimeLimit?: string;
  voteReminders?: ReminderEntry[];
  participationReminders?: ReminderEntry[];
  selectedDateReminders?: ReminderEntry[];
}

/** What became of somebody's ticket, and who it is. */
export interface CheckInResult {
  state:
    "OK" | "USER_HAS_ALREADY_CHECKED_IN" | "USER_DOES_NOT_PARTICIPATE_ON_EVENT" | "USER_NOT_VALID";
  userAlias?: string;
  additionalParticipants?: number;
  personalNote?: string;
}

/** Whether the members are told of a change, and with which words. */
export interface Notice {
  notify: boolean;
  message: string;
}

export const isPoll = ({ state }: GroupEvent) => state === "VOTE";
