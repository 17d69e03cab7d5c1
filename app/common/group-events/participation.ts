import { UserService } from "@/base/session/user.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";
import type { GroupEvent, ParticipationState, UserParticipation } from "./group-event";

export type Participant = UserParticipation & { userId: string };

/** Who has answered what. People who are no members any more don't count. */
interface Participants extends Record<ParticipationState, Participant[]> {
  NONE: Participant[];
}

/** With `own`, as if the person had answered so. */
export function participantsOf(
  event: GroupEvent,
  memberIds: readonly string[],
  own: UserParticipation | undefined = event.userParticipation,
): Participants {
  const me = inject(UserService).getUserId()!;
  const answers = new Map(event.otherUserParticipation?.map((answer) => [answer.userId, answer]));
  const people: Participants = { JOIN: [], MAYBE: [], DECLINE: [], NONE: [] };
  for (const userId of [...memberIds.filter((id) => id !== me), me]) {
    const answer = userId === me ? { ...own, userId } : (answers.get(userId) ?? { userId });
    // A state that the app does not know is as good as none.
    (people[answer.participationState ?? "NONE"] ?? people.NONE).push(answer);
  }
  return people;
}

/** Those who come and those whom they bring. */
export function countHeads(people: readonly Participant[]): number {
  return people.reduce(
    (sum, { additionalParticipants = 0 }) => sum + 1 + additionalParticipants,
    0,
  );
}

const isOpen = ({ published, archived, canceled }: GroupEvent) =>
  published && !archived && !canceled;

export function needsVote(event: GroupEvent): boolean {
  const { userHasToVoteForDates, userHasToVoteForLocations } = event;
  const isWanted = Boolean(userHasToVoteForDates || userHasToVoteForLocations);
  return event.state === "VOTE" && isOpen(event) && isWanted;
}

export function needsAnswer(event: GroupEvent): boolean {
  const hasAnswered = Boolean(event.userParticipation?.participationState);
  return event.state === "FINALIZED" && isOpen(event) && !hasAnswered;
}

/** A poll without the person's vote, or a date without an answer. */
export const waitsForPerson = (event: GroupEvent) => needsVote(event) || needsAnswer(event);

/** In a chat with one other person. */
export function areBothGoing(event: GroupEvent): boolean {
  const { otherUserParticipation = [], userParticipation, groupId, archived } = event;
  const answers = [userParticipation, ...otherUserParticipation];
  const going = answers.filter((answer) => answer?.participationState === "JOIN");
  const { otherPersonUserId } = inject(GroupCacheService).getGroupWrapper(groupId) ?? {};
  return !archived && going.length === 2 && Boolean(otherPersonUserId);
}
