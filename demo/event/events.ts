/*
 * Keeps the events and polls of groups in memory and shows them to a person with that person's
 * votes and answers. A new event goes through `keep`, a later edit, vote or answer through
 * `change`; both give missing option ids, stamp `lastModified` and settle the attached files.
 * `change` then tells the members of a published event by a system message and, for some types, a
 * badge. Reads go through `visibleTo` and then `recordFor`, which builds a copy from the event,
 * the votes and the answers.
 */
import type {
  EventOptions,
  GroupEvent,
  PossibleEventDate,
  PossibleLocation,
} from "../../app/common/group-events/group-event";
import type { Participant } from "../../app/common/group-events/participation";
import { badgesOf, type DemoNews } from "../badge/badges";
import { documentsOf } from "../document/documents";
import { groupsOf } from "../group/groups";
import { messagesOf } from "../message/messages";
import { ofWorld } from "../of-world";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { firstEvents } from "./first-events";

export const eventsOf = ofWorld((world) => new Events(world));

/** An event as the back end knows it: for each person, it looks a little different. */
interface KeptEvent {
  /**
   * Shared by all people; what depends on the viewer is added in `recordFor`.
   */
  event: GroupEvent;
  makerId: string;
  answers: Map<string, Participant>;
  /** Who has voted at all, and for what. */
  votes: Map<string, { dateIds: string[]; locationIds: string[] }>;
  checkedIn: Set<string>;
}

/**
 * Events without options of their own share this one object, so it must not be altered in place;
 * `finalize` spreads it into a new one.
 */
const OPTIONS: EventOptions = {
  generateTicket: false,
  payable: false,
  participationStateMaybeAllowed: false,
  hideParticipationStateNotHavingReplied: false,
  yesAsDefaultCreator: true,
  yesAsDefaultAllOthers: false,
  additionalParticipantsDisabled: true,
};

class Events {
  private readonly kept = new Map<string, KeptEvent>();
  /**
   * Numbers both events and options: from 100, a poll with two dates takes e101, o102 and o103.
   */
  private count = 100;

  constructor(private readonly world: World) {
    for (const first of firstEvents()) {
      const group = groupsOf(world).named(first.group, [])!;
      const maker = world.named(first.maker);
      // What `first.changes` says about the fields below it is overridden, except `published`,
      // which falls back to true.
      const kept = this.keep(
        {
          ...first.changes,
          id: first.id,
          name: first.name,
          description: first.description,
          state: first.state,
          published: first.changes?.published ?? true,
          possibleEventDates: first.state === "VOTE" ? first.dates : [],
          possibleLocations:
            first.state === "VOTE" ? first.places.map((location) => ({ location })) : [],
          selectedDate: first.state === "VOTE" ? undefined : first.dates[0]!.date,
          selectedEnd: first.state === "VOTE" ? undefined : first.dates[0]!.end,
          selectedLocation: first.state === "VOTE" ? undefined : first.places[0],
        },
        group.id,
        maker,
      );
      // A list holds indexes of dates the person votes for, anything else is a participation
      // state. [0, 2] becomes the ids of the first and third date, which exist since `keep` has
      // filled them in. An empty list still counts as a vote.
      for (const [name, answer] of Object.entries(first.answers)) {
        const userId = world.named(name).id;
        if (Array.isArray(answer)) {
          const dateIds = answer.map((index) => kept.event.possibleEventDates[index]!.id!);
          kept.votes.set(userId, { dateIds, locationIds: [] });
        } else {
          kept.answers.set(userId, {
            userId,
            participationState: answer,
            additionalParticipants: 0,
          });
        }
      }
    }
  }

  inGroup(user: DemoUser, groupId: string, archived: boolean): GroupEvent[] {
    return this.visibleTo(user)
      .filter(({ event }) => event.groupId === groupId && event.archived === archived)
      .filter(({ event }) => !event.markedAsTrash)
      .map((kept) => this.recordFor(user, kept));
  }

  /** All that has changed since a moment, also what was deleted. */
  since(user: DemoUser, moment: number): GroupEvent[] {
    return this.visibleTo(user)
      .filter(({ event }) => Number(event.lastModified) > moment)
      .map((kept) => this.recordFor(user, kept));
  }

  find(user: DemoUser, id: string): GroupEvent | undefined {
    const kept = this.visibleTo(user).find(({ event }) => event.id === id);
    return kept && this.recordFor(user, kept);
  }

  create(user: DemoUser, groupId: string, event: Partial<GroupEvent>): GroupEvent {
    // `published: false` comes last, so a new event starts as a draft whatever the caller sends.
    const kept = this.keep({ ...event, id: `e${++this.count}`, published: false }, groupId, user);
    const { yesAsDefaultCreator, yesAsDefaultAllOthers } = kept.event.options!;
    for (const id of groupsOf(this.world).membersOf(groupId)) {
      // The maker and the other members have separate defaults. With `OPTIONS`, the maker says yes
      // and nobody else does.
      if (id === user.id ? yesAsDefaultCreator : yesAsDefaultAllOthers) this.sayYes(kept, id);
    }
    return this.recordFor(user, kept);
  }

  /** What has just happened to it is told to the members, once it is published, with a few words. */
  change(
    user: DemoUser,
    id: string,
    changes: Partial<GroupEvent>,
    type?: string,
    words?: string,
  ): GroupEvent {
    const kept = this.kept.get(id)!;
    // Alters the kept object in place. Options that bring an id keep it, so votes on them still
    // count; new ones get the next number.
    Object.assign(
      kept.event,
      withIds(changes, () => `o${++this.count}`),
      {
        lastModified: this.now(),
      },
    );
    this.settleFiles(kept.event);
    // Runs after the assignment, so a change that sets `published` is itself told, while edits of
    // a draft stay quiet.
    if (kept.event.published && type) this.tell(user, kept.event, type, words);
    return this.recordFor(user, kept);
  }

  vote(user: DemoUser, id: string, dateIds: string[], locationIds: string[]): GroupEvent {
    const kept = this.kept.get(id)!;
    // Replaces the person's earlier vote; two empty lists still count as having voted. The empty
    // change below stamps the event and tells the group.
    kept.votes.set(user.id, { dateIds, locationIds });
    return this.change(user, id, {}, "EVENT_UPDATED_VOTE_POLL");
  }

  answer(user: DemoUser, id: string, answer: Omit<Participant, "userId">): GroupEvent {
    const kept = this.kept.get(id)!;
    kept.answers.set(user.id, { ...answer, userId: user.id });
    const { participationState = "MAYBE", additionalParticipants = 0 } = answer;
    // JOIN with two additional people ends in YES_ADDITIONAL_PEOPLE, with one in
    // YES_ADDITIONAL_SINGLE_PERSON, and DECLINE ends in NO whatever the number.
    const state = { JOIN: "YES", MAYBE: "MAYBE", DECLINE: "NO" }[participationState];
    const many = additionalParticipants > 1 ? "PEOPLE" : "SINGLE_PERSON";
    const others = additionalParticipants > 0 && state !== "NO" ? `_ADDITIONAL_${many}` : "";
    return this.change(user, id, {}, `${PARTICIPATION}${state}${others}`);
  }

  finalize(
    user: DemoUser,
    id: string,
    chosenIds: { possibleEventDateId: string; possibleLocationId?: string },
    words?: string,
  ): GroupEvent {
    const kept = this.kept.get(id)!;
    const { event } = kept;
    // The date must be one of the event's own; a place may be missing, and the event then has
    // none.
    const chosen = event.possibleEventDates.find(
      (date) => date.id === chosenIds.possibleEventDateId,
    )!;
    const place = event.possibleLocations.find(({ id }) => id === chosenIds.possibleLocationId);
    // The limit on participants moves from the chosen date into the options.
    const found = {
      state: "FINALIZED" as const,
      fromVote: true,
      selectedDate: chosen.date,
      selectedEnd: chosen.end,
      selectedLocation: place?.location,
      options: { ...event.options!, maxParticipants: chosen.maxParticipants },
    };
    // Who has said yes to that date is not asked again.
    for (const [userId, { dateIds }] of kept.votes) {
      // Votes for other dates leave no answer, so those people still have to reply.
      if (dateIds.includes(chosenIds.possibleEventDateId)) this.answerYes(kept, userId);
    }
    return this.change(user, id, found, "EVENT_FINALIZED", words);
  }

  checkIn(id: string, userId: string) {
    const kept = this.kept.get(id)!;
    const guest = this.world.user(userId);
    const { additionalParticipants, personalNote, participationState } =
      kept.answers.get(userId) ?? {};
    const isMember = groupsOf(this.world).membersOf(kept.event.groupId).includes(userId);
    // The first failing test names the state: membership, then having joined, then not being
    // checked in yet. Who hasn't answered has no participation state and so doesn't participate.
    const state = !isMember
      ? "USER_NOT_VALID"
      : participationState !== "JOIN"
        ? "USER_DOES_NOT_PARTICIPATE_ON_EVENT"
        : kept.checkedIn.has(userId)
          ? "USER_HAS_ALREADY_CHECKED_IN"
          : "OK";
    if (state === "OK") kept.checkedIn.add(userId);
    return { state, userAlias: guest?.alias, additionalParticipants, personalNote };
  }

  private sayYes(kept: KeptEvent, userId: string): void {
    const { state, possibleEventDates, possibleLocations } = kept.event;
    // Yes to a poll is a vote for each date and place; yes to a fixed event is an answer.
    if (state !== "VOTE") return this.answerYes(kept, userId);
    const dateIds = possibleEventDates.map(({ id }) => id!);
    const locationIds = possibleLocations.map(({ id }) => id!);
    kept.votes.set(userId, { dateIds, locationIds });
  }

  private answerYes({ answers }: KeptEvent, userId: string): void {
    answers.set(userId, { userId, participationState: "JOIN", additionalParticipants: 0 });
  }

  private keep(event: Partial<GroupEvent>, groupId: string, maker: DemoUser): KeptEvent {
    // Defaults come first, so the event may override them, while the group and the time stand last
    // and can't be overridden. The event must bring its id.
    const kept: KeptEvent = {
      event: {
        fromVote: false,
        canceled: false,
        archived: false,
        markedAsTrash: false,
        tasks: [],
        options: OPTIONS,
        reminder: {},
        documentGalleryIds: [],
        ...withIds(event, () => `o${++this.count}`),
        groupId,
        lastModified: this.now(),
      } as GroupEvent,
      makerId: maker.id,
      answers: new Map(),
      votes: new Map(),
      checkedIn: new Set(),
    };
    this.kept.set(kept.event.id, kept);
    this.settleFiles(kept.event);
    return kept;
  }

  /** Those of a draft show to whoever has sent them, and those of a deleted event to nobody. */
  private settleFiles({ published, markedAsTrash, documentGalleryIds }: GroupEvent): void {
    const documents = documentsOf(this.world);
    // May run again and again for the same event: held files are skipped and trashed ones no
    // longer found. A file taken off the list stays held.
    if (published) documents.hold(documentGalleryIds);
    if (markedAsTrash) documents.remove(documentGalleryIds ?? []);
  }

  /** Drafts are for those who may change them. */
  private visibleTo(user: DemoUser): KeptEvent[] {
    const groups = groupsOf(this.world);
    const mine = new Map(groups.of(user).map((group) => [group.id, group]));
    // Deleted events pass, so that `since` can report them; `inGroup` sorts them out.
    return [...this.kept.values()].filter(({ event, makerId }) => {
      const group = mine.get(event.groupId);
      return group && (event.published || makerId === user.id || groups.mayChange(user, group));
    });
  }

  private recordFor({ id }: DemoUser, { event, answers, votes }: KeptEvent): GroupEvent {
    const isPublished = event.published;
    const withVotes = <T extends PossibleEventDate | PossibleLocation>(
      options: T[],
      kind: "dateIds" | "locationIds",
    ): T[] =>
      options.map((option) => {
        // Who voted for this option. `usersAlreadyVoted` below also counts people who chose other
        // options or none.
        const yes = [...votes].flatMap(([userId, vote]) =>
          vote[kind].includes(option.id!) ? userId : [],
        );
        return {
          ...option,
          usersPositivelyVoted: yes,
          usersAlreadyVoted: [...votes.keys()],
          currentUserHasPositivelyVoted: yes.includes(id),
        };
      });
    // A draft asks for no votes, and one stored vote, even an empty one, settles the question.
    const mustVote = event.state === "VOTE" && isPublished && !votes.has(id);
    return {
      ...event,
      possibleEventDates: withVotes(event.possibleEventDates ?? [], "dateIds"),
      possibleLocations: withVotes(event.possibleLocations ?? [], "locationIds"),
      usersAlreadyVoted: [...votes.keys()],
      userHasToVoteForDates: mustVote,
      userHasToVoteForLocations: mustVote && event.possibleLocations.length > 0,
      userParticipation: answers.get(id),
      otherUserParticipation: [...answers.values()].filter(({ userId }) => userId !== id),
    };
  }

  private tell(user: DemoUser, event: GroupEvent, type: string, personalNote?: string): void {
    const { id, name, groupId, fromVote, state } = event;
    const isAnswer = type === "EVENT_UPDATED_VOTE_POLL" || type.startsWith(PARTICIPATION);
    const value = isAnswer
      ? { userId: user.id, eventId: id, eventName: name }
      : { id, name, lastModifiedBy: user.id, fromVote, openVote: state === "VOTE", personalNote };
    const content = JSON.stringify({ type, value });
    messagesOf(this.world).write(groupId, user, { systemMessage: true, content });
    // An event that didn't come from a poll is news to the members, so it gets "eventNew" in place
    // of "eventFinalized". EVENT_DELETED has no badge and ends with the message.
    const isNew = type === "EVENT_FINALIZED" && !fromVote;
    const badge = isNew ? "eventNew" : (BADGES[type] ?? (isAnswer && badgeName(type)));
    if (!badge) return;
    const members = groupsOf(this.world).membersOf(groupId);
    const news = { type: badge, topType: "group", topId: groupId, id, title: name } as DemoNews;
    badgesOf(this.world).raise(news, user.id, members);
  }

  /**
   * The latest stamp given out. If it is 1000 and the clock still says 1000, the next is 1001, so
   * the strict comparison in `since` can tell the two apart.
   */
  private last = Date.now();
  /** Two changes in the same millisecond are two. */
  private now = (): number => (this.last = Math.max(Date.now(), this.last + 1));
}

const BADGES: Record<string, string> = {
  EVENT_NEW: "eventNew",
  EVENT_FINALIZED: "eventFinalized",
  EVENT_UPDATED_VOTE: "eventUpdatedVote",
  EVENT_UPDATED_FINALIZED: "eventUpdatedFinalized",
  EVENT_CANCELED: "eventCanceled",
};

/**
 * `answer` builds types with this prefix and `tell` recognizes them by it, so both must use the
 * same text.
 */
const PARTICIPATION = "EVENT_UPDATED_FINALIZED_PARTICIPATION_STATE_";

/** "EVENT_UPDATED_VOTE_POLL" is "eventUpdatedVotePoll". */
const badgeName = (type: string) =>
  type.toLowerCase().replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase());

/** The options of a poll keep theirs. */
function withIds(event: Partial<GroupEvent>, newId: () => string): Partial<GroupEvent> {
  // Options are copied, and those without an id get one: with o5 and a new option at count 110,
  // the ids are o5 and o111.
  const named = <T extends { id?: string }>(options?: T[]) =>
    options?.map((option) => ({ ...option, id: option.id ?? newId() }));
  const { possibleEventDates, possibleLocations } = event;
  return {
    ...event,
    ...(possibleEventDates && { possibleEventDates: named(possibleEventDates) }),
    ...(possibleLocations && { possibleLocations: named(possibleLocations) }),
  };
}
