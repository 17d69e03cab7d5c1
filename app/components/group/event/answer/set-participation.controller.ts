/*
 * Holds somebody's answer to an event while it is edited: the state, a note and the number of
 * companions. Each change of state or companions checks the limit of guests again, and the same
 * check keeps an answer that exceeds it from being saved. Saving asks for confirmation first if
 * the person is newly joining, then stores the answer, closes the dialog with the updated event
 * and, if wished, puts it into the phone's calendar.
 */
import { writeNumber } from "@/base/language/numbers";
import { t, tMarkup } from "@/base/language/texts";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { isEventInPhone, saveEventInPhone } from "@/common/group-events/event-in-phone";
import type { GroupEvent, ParticipationState } from "@/common/group-events/group-event";
import { countHeads, participantsOf } from "@/common/group-events/participation";
import { Config } from "@/config";
import { inject } from "@/registry";
import { type Keepable, keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface Parameters {
  eventId: string;
  memberIds: string[];
}

const MOST_COMPANIONS = 9999;

/** Whether the person comes, with whom, and what there is to say about it. */
export class EventSetParticipationController extends DialogController<Parameters, GroupEvent> {
  private readonly cache = inject(EventCacheService);
  private readonly notifications = inject(NotificationFactory);

  /**
   * The event has to be in the cache before this dialog opens, because the following fields read
   * from it at once.
   */
  readonly event = this.cache.find(this.parameters.eventId)!;
  /**
   * Stays as it was on opening, so that saving can tell a new guest from one who had already
   * joined.
   */
  private readonly before = this.event.userParticipation?.participationState;
  state = this.before;
  note = this.event.userParticipation?.personalNote ?? "";
  companions = this.event.userParticipation?.additionalParticipants ?? 0;
  /**
   * Has to come after state, note and companions: asKept copies their values right away, for a
   * later reset.
   */
  readonly kept = keepChanges(`answer to event/${this.event.id}`, this.asKept());
  isSaving = false;

  constructor(parameters: Parameters, close: (event?: GroupEvent) => void) {
    // The fields get their values as soon as this call returns, so the check below already sees
    // the stored answer.
    super(parameters, close);
    // The limit may have been lowered since the person said yes.
    if (this.isFull) this.tellWhenFull();
  }

  get maySayMaybe(): boolean {
    return Boolean(this.event.options?.participationStateMaybeAllowed);
  }

  /**
   * Without an answer yet there is nobody to bring others; any state but DECLINE will do.
   */
  get mayBringOthers(): boolean {
    const isComing = this.state && this.state !== "DECLINE";
    return Boolean(isComing && !this.event.options?.additionalParticipantsDisabled);
  }

  /**
   * Only somebody who joins can exceed the limit, and a limit that is missing or 0 is none.
   * Reaching it exactly is fine: with a limit of 10, a count of 10 may be saved and 11 may not.
   */
  get isFull(): boolean {
    const most = this.event.options?.maxParticipants;
    if (!most || this.state !== "JOIN") return false;
    // Counts the answer as it stands in the dialog, not the one stored in the event.
    const own = { participationState: this.state, additionalParticipants: this.companions };
    const { JOIN: guests } = participantsOf(this.event, this.parameters.memberIds, own);
    return countHeads(guests) > most;
  }

  /**
   * A different state alone does not count here. Where there is no answer yet, an empty note and 0
   * companions are the unchanged values.
   */
  override hasUnsavedChanges(): boolean {
    const { personalNote = "", additionalParticipants = 0 } = this.event.userParticipation ?? {};
    return this.note !== personalNote || this.companions !== additionalParticipants;
  }

  choose(state: ParticipationState): void {
    this.state = state;
    this.tellWhenFull();
  }

  /**
   * Stays between 0 and the maximum: one less than 0 is 0 again, and one more than 9999 is 9999.
   */
  bring(more: 1 | -1): void {
    this.companions = Math.min(MOST_COMPANIONS, Math.max(0, this.companions + more));
    this.tellWhenFull();
  }

  async save(): Promise<void> {
    if (this.isFull) return;
    // Somebody who had already joined and only changes the note or the companions is not asked
    // again, and gets no offer for the calendar.
    const isNewGuest = this.state === "JOIN" && this.before !== "JOIN";
    const decision = isNewGuest ? await this.askIfBinding() : { isSavedInPhone: false };
    if (!decision) return;
    // Set only after the question, so that declining it leaves nothing to undo.
    this.isSaving = true;
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      const answer = {
        participationState: this.state,
        personalNote: this.note,
        additionalParticipants: this.companions,
      };
      const event = await inject(ServerErrorService).told(
        "EventSetParticipationController: Error saving the answer",
        this.cache.saveUserParticipation(this.event, answer),
        [
          "events.participation.body.save_participation_error",
          "events.participation.title.save_participation_error",
        ],
      );
      this.notifications.success(t("common.notification.save_success"));
      // Closes before the calendar is written, so the dialog does not stay open for that.
      this.closeModal(event);
      if (decision.isSavedInPhone) await saveEventInPhone(event);
    } catch {
      // The person has been told.
    } finally {
      // Runs after a failure too, when the dialog is still open with everything that was entered.
      this.isSaving = false;
    }
  }

  private asKept(): Keepable {
    // An arrow function, because inside the getter below "this" would be the returned object and
    // not the controller.
    const hasChanges = () => this.hasUnsavedChanges();
    const takeChanges = () => ({ state: this.state, note: this.note, companions: this.companions });
    const before = takeChanges();
    return {
      get hasChanges() {
        return hasChanges();
      },
      takeChanges,
      giveBack: (changes) => Object.assign(this, changes),
      reset: () => Object.assign(this, before),
    };
  }

  /**
   * Also takes the notice away again once the answer fits, for example after one companion less or
   * another state.
   */
  private tellWhenFull(): void {
    if (!this.isFull) return this.notifications.hide();
    // There is a limit for certain here, since isFull is false without one.
    const count = this.event.options!.maxParticipants;
    this.notifications.info(t("events.vote.notification.max_participants_reached", { count }));
  }

  /** Answers nothing when the person would rather not, else whether the phone is to know of it, too. */
  private async askIfBinding(): Promise<{ isSavedInPhone: boolean } | undefined> {
    // A price of 0 counts as no amount, so the text without one is used. Either text appears only
    // if the event is payable.
    const { options, price } = this.event;
    const amount = price?.amount && writeNumber(price.amount);
    const body = price?.amount
      ? tMarkup("events.popup.template.payable_event_with_amount", {
          amount,
          currency: price.currency,
        })
      : t("events.popup.template.payable_event_without_amount");
    const popup = inject(VlPopupService).confirm(
      t("events.popup.title.confirm_binding_registration"),
      options?.payable ? body : "",
      t("events.button.confirm_binding_registration"),
    );
    // In a browser, or when the event is in the phone already, there is no checkbox, and the
    // result below is false.
    if (!Config.IsBuildTargetBrowser && !isEventInPhone(this.event)) {
      const label = t("events.popup.template.save_to_calendar");
      popup.content.checkbox = { label, isTicked: false };
    }
    if (!(await popup)) return undefined;
    return { isSavedInPhone: Boolean(popup.content.checkbox?.isTicked) };
  }
}
