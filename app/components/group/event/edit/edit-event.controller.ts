import dayjs from "dayjs";
import { appEvents } from "@/base/events/app-events";
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { AttachedDocuments } from "@/common/documents/attached-documents";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { datesInOrder, endOf } from "@/common/group-events/event-dates";
import type {
  EventOptions,
  GroupEvent,
  PossibleEventDate,
  PossibleLocation,
} from "@/common/group-events/group-event";
import { BASE_CONFIG, Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { correctEnd, toggleAllDay } from "@/ui/date/date-span";
import { toServerDate } from "@/ui/date/server-date";
import { VlAddDateService } from "@/ui/date/vl-add-date.service";
import { VlAddTimeService } from "@/ui/date/vl-add-time.service";
import { DialogController } from "@/ui/modal/dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { documentsOf } from "../documents-of";
import { EventEdits } from "./event-edits";

interface Parameters {
  groupId: string;
  /** Without it, the event is a new one. */
  eventId?: string;
  isPoll: boolean;
}

/** Makes an event or a poll, or changes one. Answers the event when it was saved. */
export class EditEventController extends DialogController<Parameters, GroupEvent | "deleted"> {
  private readonly cache = inject(EventCacheService);
  private readonly dates = inject(VlAddDateService);
  private readonly times = inject(VlAddTimeService);
  private readonly popups = inject(VlPopupService);

  readonly isPoll = this.parameters.isPoll;
  private readonly stored = this.cache.find(this.parameters.eventId ?? "");
  readonly isNew = !this.stored;
  readonly draft: GroupEvent = this.makeDraft();
  private readonly before = structuredClone(plain(this.draft));
  picture?: Blob;
  /** Of the dates that a poll offers, one is open. */
  openDate?: PossibleEventDate;
  readonly documents = new AttachedDocuments({
    ...documentsOf(this.parameters.groupId, () => this.draft),
    getTarget: () => ({ refType: "refTypeGroupEvent", refId: this.parameters.groupId }),
    setIds: (ids) => (this.draft.documentGalleryIds = ids),
  });

  constructor(parameters: Parameters, close: (result?: GroupEvent | "deleted") => void) {
    super(parameters, close);
    const isThis = ({ eventId }: { eventId: string }) => eventId === parameters.eventId;
    this.untilEnd(
      () => this.documents.end(),
      appEvents.on("update:event-updated", (news) => isThis(news) && this.changedByOther(news)),
      appEvents.on("update:event-finalized", (news) => isThis(news) && this.closedByOther(news)),
      appEvents.on("update:event-deleted", (news) => isThis(news) && this.deletedByOther(news)),
    );
  }

  override hasUnsavedChanges(): boolean {
    if (this.draft.canceled) return false;
    const hasFiles = Boolean(this.picture) || this.documents.isUploading;
    return hasFiles || !isEqual(plain(this.draft), this.before);
  }

  protected override get dismissQuestion(): string {
    return t("events.actionsheet.title.confirm_cancel_edit");
  }

  // Dates

  async chooseDays(event: Event): Promise<void> {
    this.openDate = undefined;
    const { draft } = this;
    const dates: PossibleEventDate[] = await this.dates.addDate(
      plain(draft.possibleEventDates),
      event,
    );
    const { maxParticipants } = draft.options!;
    draft.possibleEventDates = dates.map((date) => (date.id ? date : { maxParticipants, ...date }));
  }

  /** One more on the same day. */
  async addTime({ date }: PossibleEventDate): Promise<void> {
    const { draft } = this;
    const ofDay = this.dates.getPossibleEventDateListForDay(draft.possibleEventDates, date);
    const time = await this.times.addTime(ofDay);
    if (!time) return;
    const { year, month, day } = date;
    const { maxParticipants } = draft.options!;
    const added = { date: { year, month, day, ...time }, maxParticipants };
    draft.possibleEventDates = this.dates.addNewDate(plain(draft.possibleEventDates), added);
    this.openDate = draft.possibleEventDates.find((each) => plain(each) === added);
  }

  /** Makes a whole day of a time, or the other way round: phones ask at once when it begins. */
  async toggleTime({ date, end }: PossibleEventDate): Promise<void> {
    if (date.hour !== undefined || Config.IsBuildTargetBrowser) toggleAllDay(date, end);
    else await this.times.addOrEditStartTimeForSelectedDate(date, end);
  }

  removeDate(date: PossibleEventDate): void {
    this.openDate = undefined;
    this.draft.possibleEventDates = this.draft.possibleEventDates.filter((each) => each !== date);
  }

  isOnlyOneOfItsDay({ date }: PossibleEventDate): boolean {
    const dates = this.draft.possibleEventDates;
    return this.dates.getPossibleEventDateListForDay(dates, date).length < 2;
  }

  // Places and the rest

  /** Or puts another place in the place of one. */
  async addPlace(old?: PossibleLocation): Promise<void> {
    if (old && !(await this.mayChange(old))) return;
    const location = await inject(VlModalService).showAddLocation({ oldLocation: old?.location });
    if (!location) return;
    const others = this.draft.possibleLocations.filter((each) => each !== old);
    this.draft.possibleLocations = sortedByName([...others, { location }], (one) => one.location);
  }

  removePlace(place: PossibleLocation): void {
    this.draft.possibleLocations = this.draft.possibleLocations.filter((each) => each !== place);
  }

  async editDescription(): Promise<void> {
    const oldDescription = this.draft.description ?? "";
    const text = await inject(VlModalService).showEventDescription({ oldDescription });
    if (typeof text === "string") this.draft.description = text;
  }

  async editOptions(): Promise<void> {
    const { options, price, published } = this.draft;
    const changed = await inject(VlModalService).showEventOptions({
      options: plain(options!),
      price: plain(price),
      isPoll: this.isPoll,
      isPublished: published,
    });
    if (!changed) return;
    this.limitDates(options!.maxParticipants, changed.options.maxParticipants);
    this.draft.options = changed.options;
    this.draft.price = changed.price;
  }

  // What becomes of it

  async save(isPublishing: boolean): Promise<void> {
    const { selectedDate, selectedEnd, possibleEventDates } = this.draft;
    if (selectedDate && selectedEnd) correctEnd(selectedDate, selectedEnd);
    for (const { date, end } of possibleEventDates) correctEnd(date, end);
    if (await this.sayWhatIsMissing()) return;
    const edits = new EventEdits(this.toSend(), this.picture);
    const saved = await (this.draft.published
      ? edits.savePublished()
      : isPublishing
        ? edits.saveAndPublish()
        : edits.saveDraft());
    if (saved) this.closeModal(saved);
    // Another attempt changes the event that is there, and makes no second one.
    else this.draft.id = edits.eventId;
  }

  async cancelEvent(): Promise<void> {
    const canceled = await new EventEdits(this.toSend()).cancel();
    if (canceled) this.closeModal(canceled);
  }

  async deleteEvent(): Promise<void> {
    if (await new EventEdits(this.toSend()).remove()) this.closeModal("deleted");
  }

  /** The votes of others for a place would go with it. */
  private async mayChange({ usersPositivelyVoted = [] }: PossibleLocation): Promise<boolean> {
    const [voter] = usersPositivelyVoted;
    if (!voter || voter === inject(UserService).getUserId()) return true;
    const answer = await this.popups.confirm(
      t("events.addlocation.popup.title.addoredit_location"),
      t("events.addlocation.popup.body.addoredit_location"),
      t("common.button.yes_edit"),
    );
    return Boolean(answer);
  }

  private toSend(): GroupEvent {
    const event = structuredClone(plain(this.draft));
    return { ...event, possibleEventDates: datesInOrder(event.possibleEventDates) };
  }

  /** Answers whether something is. */
  private async sayWhatIsMissing(): Promise<boolean> {
    const { name, possibleEventDates, possibleLocations } = this.draft;
    const say = (title: string, body: string) =>
      this.popups.alert(title, body, t("common.button.ok_got_it")).then(() => true);
    if (!name.trim()) {
      return this.isPoll
        ? say(
            t("events.popup.title.event_poll_name_missing"),
            t("events.popup.body.event_poll_name_missing"),
          )
        : say(
            t("events.popup.title.event_finalized_name_missing"),
            t("events.popup.body.event_finalized_name_missing"),
          );
    }
    const dates = possibleEventDates.length;
    const hasChoice = dates > 1 || (dates === 1 && possibleLocations.length > 1);
    if (!this.isPoll || hasChoice) return false;
    return say(
      t("events.popup.title.event_poll_date_or_location_options_missing"),
      t("events.popup.body.event_poll_date_or_location_options_missing"),
    );
  }

  /** A date that has a limit of its own keeps it. */
  private limitDates(before?: number, now?: number): void {
    if (before === now) return;
    for (const date of this.draft.possibleEventDates) {
      const hasOwn = date.maxParticipants && date.maxParticipants !== before;
      if (!now || !hasOwn) date.maxParticipants = now;
    }
  }

  private async changedByOther({ userDisplayName }: { userDisplayName: string }): Promise<void> {
    const wantsNew = await this.popups.confirm(
      t("events.popup.title.reload_event"),
      t("events.popup.body.reload_event", { userDisplayName }),
      t("common.button.yes_reload"),
    );
    if (wantsNew) this.closeModal();
  }

  private async closedByOther({ userDisplayName }: { userDisplayName: string }): Promise<void> {
    if (!this.isPoll) return;
    await this.popups.alert(
      t("events.popup.title.event_poll_closed_by_other_person"),
      t("events.popup.body.event_poll_closed_by_other_person", { userDisplayName }),
      t("common.button.ok_got_it"),
    );
    this.closeModal();
  }

  private async deletedByOther({ userDisplayName }: { userDisplayName: string }): Promise<void> {
    await this.popups.alert(
      t("events.popup.title.event_deleted_by_other_person"),
      t("events.popup.body.event_deleted_by_other_person", { userDisplayName }),
      t("common.button.ok_got_it"),
    );
    this.closeModal("deleted");
  }

  private makeDraft(): GroupEvent {
    const options = defaultOptions();
    if (this.stored) {
      const event = structuredClone(plain(this.stored));
      const { selectedDate, selectedEnd, possibleEventDates = [], possibleLocations = [] } = event;
      return {
        ...event,
        options: event.options ?? options,
        reminder: event.reminder ?? {},
        selectedEnd: selectedDate && endOf(selectedDate, selectedEnd),
        possibleEventDates: possibleEventDates.map((date) => ({
          ...date,
          end: endOf(date.date, date.end),
        })),
        possibleLocations,
      };
    }
    // In the evening, after work: today's, while it is still to come.
    const evening = dayjs()
      .startOf("day")
      .add(dayjs().hour() < 18 ? 0 : 1, "day")
      .hour(18);
    return {
      id: "",
      groupId: this.parameters.groupId,
      name: "",
      state: this.isPoll ? "VOTE" : "FINALIZED",
      published: false,
      canceled: false,
      archived: false,
      markedAsTrash: false,
      fromVote: false,
      lastModified: "",
      tasks: [],
      possibleEventDates: [],
      possibleLocations: [],
      selectedDate: this.isPoll ? undefined : toServerDate(evening),
      selectedEnd: this.isPoll ? undefined : toServerDate(evening.add(1, "hour")),
      options,
      reminder: {},
    };
  }
}

function defaultOptions(): EventOptions {
  return {
    generateTicket: false,
    payable: false,
    participationStateMaybeAllowed: false,
    hideParticipationStateNotHavingReplied: Boolean(
      BASE_CONFIG.switches.defaultValueForHideParticipationStateNotHavingReplied,
    ),
    yesAsDefaultCreator: true,
    yesAsDefaultAllOthers: false,
    additionalParticipantsDisabled: true,
  };
}
