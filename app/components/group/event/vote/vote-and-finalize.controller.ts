/*
 * Holds the votes of one person on the dates and places of a poll, or the final choice among them,
 * until they are saved. Votes are changed locally in votes, while votesBefore keeps what was
 * stored at opening, so that a save can tell the changes made here from those made elsewhere. Both
 * ways of saving go through carryOut, which loads the present event first, stops if an answered
 * option has moved, and only then sends. The view shows one kind at a time, and several methods
 * work on that kind alone.
 */
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { isEqual } from "@/base/utils/is-equal";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { datesInOrder } from "@/common/group-events/event-dates";
import type {
  GroupEvent,
  PossibleEventDate,
  PossibleLocation,
} from "@/common/group-events/group-event";
import { byName } from "@/common/users/listed-users";
import { vlHelper } from "@/device/vl-helper";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { AlreadyTold } from "@/ui/notification/already-told";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { loadToChange } from "../changed-by-others";
import { askWithNotice } from "../edit/ask-with-notice";
import { PhoneDays } from "./phone-days";

interface Parameters {
  eventId: string;
  memberIds: string[];
  /** Chooses one date and place for all, and ends the poll. */
  isFinalizeEventMode: boolean;
}

type Kind = "dates" | "locations";
export type Option = PossibleEventDate | PossibleLocation;
export type Vote = "yes" | "no" | "none";
/**
 * An id that is missing is an open answer, false is a no. Code that fills in or compares votes has
 * to keep the two apart.
 */
type Votes = Record<Kind, Record<string, boolean>>;

/** More people or options than these would not be read, but for a press. */
const MOST_AT_ONCE = { people: 10, options: 5 };

/** Who can come when, and what most people want. */
export class EventVoteAndFinalizeController extends DialogController<Parameters, GroupEvent> {
  private readonly cache = inject(EventCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly popups = inject(VlPopupService);

  /**
   * Fields are set from top to bottom: storedVotes needs me, and isSmall needs options, so both
   * have to stand above the fields that use them.
   */
  readonly me = inject(UserService).getUserId()!;
  readonly event = this.cache.find(this.parameters.eventId)!;
  readonly isFinalizing = this.parameters.isFinalizeEventMode;
  options = optionsOf(this.event);
  kind: Kind = "dates";
  /** By the id of an option. One that is missing has no answer. */
  readonly votes = this.storedVotes(this.event);
  /**
   * Read a second time rather than shared with votes, because toggle changes votes in place and
   * mergedVotes needs the two to differ.
   */
  private readonly votesBefore = this.storedVotes(this.event);
  readonly chosen: Partial<Record<Kind, string>> = {};
  readonly showsOthers: Record<Kind, boolean> = {
    dates: this.isSmall("dates"),
    locations: this.isSmall("locations"),
  };
  phone = this.phoneDaysOf(this.event);
  /** The date of which the person wants to know what else there is. */
  lookedAt?: PossibleEventDate;
  private wasAdvised = false;
  isSaving = false;

  /**
   * A single location is chosen beforehand and gets a yes, unless a stored answer exists: ??=
   * leaves a stored no alone. As that yes is missing from votesBefore, it is sent like one that
   * was pressed.
   */
  constructor(parameters: Parameters, close: (event?: GroupEvent) => void) {
    super(parameters, close);
    const [only, ...others] = this.options.locations;
    if (!only || others.length > 0) return;
    this.chosen.locations = only.id;
    this.votes.locations[only.id!] ??= true;
  }

  /** Without those who have not voted, where the event leaves them out. */
  get otherIds(): string[] {
    const { options, usersAlreadyVoted = [] } = this.event;
    const others = this.parameters.memberIds.filter(
      (id) =>
        id !== this.me &&
        (!options?.hideParticipationStateNotHavingReplied || usersAlreadyVoted.includes(id)),
    );
    return byName(others);
  }

  /**
   * Reads the lists of the event, so it does not show unsaved changes; ownVote does.
   */
  voteOf(userId: string, option: Option): Vote {
    if (option.usersPositivelyVoted?.includes(userId)) return "yes";
    return option.usersAlreadyVoted?.includes(userId) ? "no" : "none";
  }

  /**
   * Looks in the votes of the kind on show, so the option has to be of that kind.
   */
  ownVote({ id }: Option): Vote {
    const vote = this.votes[this.kind][id!];
    return vote === undefined ? "none" : vote ? "yes" : "no";
  }

  /** With the votes that are not saved yet. */
  countOf({ id, usersPositivelyVoted = [] }: Option, kind = this.kind): number {
    // The stored yes of this person is taken out before the local one is added. With 4 stored
    // yeses, one of them his own, a local no gives 3 and a local yes 4.
    const others = usersPositivelyVoted.filter((userId) => userId !== this.me).length;
    return others + (this.votes[kind][id!] ? 1 : 0);
  }

  isBest(option: Option): boolean {
    // Options with equal counts are all best, and with no yes at all none is. An empty list gives
    // -Infinity and so none either.
    const most = Math.max(...this.options[this.kind].map((each) => this.countOf(each)));
    return most > 0 && this.countOf(option) === most;
  }

  toggle(option: Option): void {
    const votes = this.votes[this.kind];
    const { archived } = this.event;
    const most = "maxParticipants" in option ? option.maxParticipants : undefined;
    // Concerns a press that would add a yes: with a limit of 5 and 4 others it passes, with 5
    // others it does not. Taking a yes back is not held up, and a missing limit or one of 0 means
    // none.
    if (most && !votes[option.id!] && this.countOf(option) + 1 > most) {
      this.notifications.info(
        t("events.vote.notification.max_participants_reached", { count: most }),
      );
      return;
    }
    // Comes before the return, so that a date can still be looked at while finalizing or in an
    // archived event.
    this.look(option);
    if (this.isFinalizing || archived) return;
    // An open answer becomes a yes, and after that yes and no take turns. It does not become open
    // again by pressing.
    votes[option.id!] = !votes[option.id!];
    this.answerOpen(this.kind);
  }

  look(option: Option): void {
    if ("date" in option) this.lookedAt = option;
  }

  async save(): Promise<void> {
    if (this.isFinalizing) return this.finalize();
    const { dates, locations } = this.votes;
    const isEmpty = (votes: object) => Object.keys(votes).length === 0;
    // With no answer of either kind there is nothing to send, and the dialog closes without a
    // result.
    if (isEmpty(dates) && isEmpty(locations)) return this.closeModal();
    const missing = isEmpty(dates)
      ? "dates"
      : isEmpty(locations) && this.options.locations.length > 0
        ? "locations"
        : undefined;
    // The advice comes once for each dialog. Whoever saves again without following it gets on to
    // the next step.
    if (missing && !this.wasAdvised) return this.adviseToVoteFor(missing);
    // Both calls have to run, so that the open answers of both kinds are filled in and shown
    // together. Joined by ||, the second would be skipped when the first had found some.
    const open = [this.answerOpen("dates"), this.answerOpen("locations")];
    if (open.some(Boolean)) {
      return this.notifications.info(t("events.vote.notification.open_answers_are_no"));
    }
    const saving = (present: GroupEvent) => {
      const { dates, locations } = this.mergedVotes(present);
      return this.cache.vote(this.event, dates, locations);
    };
    await this.carryOut(saving, "save_vote_error");
  }

  /**
   * Those that say yes. What the person has changed in another window meanwhile stays: where nobody has said
   * yes here, a no that came by itself takes nothing away.
   */
  private mergedVotes(present: GroupEvent): Record<Kind, string[]> {
    const stored = this.storedVotes(present);
    const idsOf = (kind: Kind) => {
      const [there, before, after] = [stored[kind], this.votesBefore[kind], this.votes[kind]];
      // If the answer here is what it was at opening, the stored one counts, otherwise the one
      // here. Opened with a yes, unchanged, and stored as a no by now: the result is no. Missing
      // and false are taken as equal, which is why a filled-in no overrides nothing.
      const isYes = (id: string) =>
        (Boolean(after[id]) === Boolean(before[id]) ? there : after)[id];
      // The ids of both sides are needed, since a yes given elsewhere may be for an option without
      // an answer here.
      return Object.keys({ ...there, ...after }).filter(isYes);
    };
    return { dates: idsOf("dates"), locations: idsOf("locations") };
  }

  /**
   * With a vote for one option, the others count as a no: that shows before it is saved. Answers whether
   * there were any.
   */
  private answerOpen(kind: Kind): boolean {
    const votes = this.votes[kind];
    const open = this.options[kind].filter(({ id }) => votes[id!] === undefined);
    // A kind without any answer stays open as a whole, so that leaving out the places does not
    // turn them all down.
    if (Object.keys(votes).length === 0) return false;
    for (const { id } of open) votes[id!] = false;
    return open.length > 0;
  }

  private async finalize(): Promise<void> {
    const { dates: possibleEventDateId, locations: possibleLocationId } = this.chosen;
    const needsLocation = this.options.locations.length > 0;
    if (!possibleEventDateId) return this.adviseToSelect("dates");
    if (needsLocation && !possibleLocationId) return this.adviseToSelect("locations");
    const notice = await askWithNotice({
      title: t("events.vote.popup.title.confirm_close_poll"),
      body: t("events.vote.popup.body.confirm_close_poll"),
      okText: t("events.button.finalize_event_poll"),
    });
    if (!notice) return;
    const chosen = { possibleEventDateId, possibleLocationId };
    await this.carryOut(() => this.cache.finalize(this.event, chosen, notice), "close_poll_error");
  }

  private async carryOut(
    work: (present: GroupEvent) => Promise<GroupEvent>,
    failure: "save_vote_error" | "close_poll_error",
  ): Promise<void> {
    const { id, groupId } = this.event;
    // Kept in a function so that the loading starts after the spinner is shown, and any failure in
    // it passes through told. Without a present event neither work nor the success message
    // follows.
    const saving = async () => {
      const present = await loadToChange({ id, groupId, isPoll: true });
      if (present) await this.showWhatHasMoved(present);
      return present && work(present);
    };
    this.isSaving = true;
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      const event = await inject(ServerErrorService).told(
        `EventVoteAndFinalizeController: ${failure}`,
        saving(),
        [`events.vote.popup.body.${failure}`, `events.vote.popup.title.${failure}`],
      );
      if (event) this.notifications.success(t("common.notification.save_success"));
      // Reached when told resolves. If it rejects, the dialog stays open with its votes, and
      // finally makes saving possible again.
      this.closeModal(event);
    } catch {
      // The person has been told.
    } finally {
      this.isSaving = false;
    }
  }

  /**
   * An option may stand for another time by now. Where the person has answered it, he sees that first, and
   * nothing is saved.
   */
  private async showWhatHasMoved(present: GroupEvent): Promise<void> {
    const options = optionsOf(present);
    const stored = this.storedVotes(present);
    let hasMoved = false;
    for (const kind of ["dates", "locations"] as const) {
      for (const option of this.options[kind]) {
        const id = option.id!;
        const isAnswered = this.isFinalizing ? this.chosen[kind] === id : id in this.votes[kind];
        // Compares the old options with the new ones, so this.options may be replaced only after
        // the loop. An option that has gone counts as moved too.
        if (!isAnswered || options[kind].some((other) => isSame(option, other))) continue;
        if (this.isFinalizing) delete this.chosen[kind];
        else delete this.votes[kind][id];
        // The answer is asked for anew, so the comparison in mergedVotes has to start from what is
        // stored now. Otherwise, after a yes at opening and a no stored since, a new yes would
        // look unchanged and the stored no would win.
        this.votesBefore[kind][id] = Boolean(stored[kind][id]);
        if (options[kind].length > 0) this.kind = kind;
        hasMoved = true;
      }
    }
    if (!hasMoved) return;
    this.options = options;
    this.phone = this.phoneDaysOf(present);
    this.lookedAt = undefined;
    this.notifications.hide();
    const title = t("events.popup.title.reload_event");
    await this.popups.alert(title, "", t("common.button.ok_got_it"));
    // Thrown even after the popup was confirmed, because carryOut would otherwise go on to work
    // and save.
    throw new AlreadyTold("The person has answered something else");
  }

  private phoneDaysOf({ possibleEventDates }: GroupEvent): PhoneDays | undefined {
    const isInPhone = vlHelper.isDeviceBridgeSupportedOrMockDeviceBridgeInBrowser();
    return isInPhone ? new PhoneDays(possibleEventDates) : undefined;
  }

  private async adviseToVoteFor(kind: Kind): Promise<void> {
    this.wasAdvised = true;
    await this.popups.alert(
      t(`events.vote.popup.title.vote_also_for_${kind}`),
      t(`events.vote.popup.body.vote_also_for_${kind}`),
      t("common.button.ok_got_it"),
    );
    this.kind = kind;
  }

  private async adviseToSelect(kind: Kind): Promise<void> {
    await this.popups.alert(
      t(`events.vote.popup.title.select_${kind}_also`),
      t(`events.vote.popup.body.select_${kind}_also`),
      t("common.button.ok_got_it"),
    );
    this.kind = kind;
  }

  private storedVotes({ possibleEventDates, possibleLocations }: GroupEvent): Votes {
    // Options without an answer of this person get no entry at all, rather than false.
    const votesFor = (options: Option[]) =>
      Object.fromEntries(
        options
          .filter(({ usersAlreadyVoted }) => usersAlreadyVoted?.includes(this.me))
          .map((option) => [option.id!, Boolean(option.currentUserHasPositivelyVoted)]),
      );
    return { dates: votesFor(possibleEventDates), locations: votesFor(possibleLocations) };
  }

  /**
   * Both limits have to hold: 5 options and 10 members still count as small, 11 members do not.
   */
  private isSmall(kind: Kind): boolean {
    const { people, options } = MOST_AT_ONCE;
    return this.options[kind].length <= options && this.parameters.memberIds.length <= people;
  }
}

function optionsOf(event: GroupEvent): Record<Kind, Option[]> {
  const locations = sortedByName(event.possibleLocations, ({ location }) => location);
  return { dates: datesInOrder(event.possibleEventDates), locations };
}

/** Whatever became of its votes. */
function isSame(one: Option, other: Option): boolean {
  // Votes and limits are left out, so new votes do not count as a move, but another start, end or
  // place under the same id does.
  const whatItSays = (option: Option) =>
    "date" in option ? [option.id, option.date, option.end] : [option.id, option.location];
  return isEqual(whatItSays(one), whatItSays(other));
}
