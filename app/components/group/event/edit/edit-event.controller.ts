import dayjs from "dayjs";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { datesInOrder, endOf } from "@/common/group-events/event-dates";
import type {
  EventOptions,
  GroupEvent,
  PossibleEventDate,
} from "@/common/group-events/group-event";
import { BASE_CONFIG } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import {
  calculateDurationInMinutes,
  moveEndDateRelativeToDuration,
  toggleAllDay,
} from "@/ui/date/date-span";
import { VlPickerService } from "@/ui/date/picker/vl-picker.service";
import { type ServerDate, toServerDate, updateDateWithoutTime } from "@/ui/date/server-date";
import { VlAddDateService } from "@/ui/date/vl-add-date.service";
import { VlAddTimeService } from "@/ui/date/vl-add-time.service";
import { DialogController } from "@/ui/modal/dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EventEdits } from "./event-edits";

interface Parameters {
  groupId: string;
  /** Without it, the event is a new one. */
  eventId?: string;
  isPoll: boolean;
}

/** A date of the event itself, or one that its poll offers. */
export interface EditedSpan {
  date: ServerDate;
  end: ServerDate;
}

/** Makes an event or a poll, or changes one. Answers the event when it was saved. */
export class EditEventController extends DialogController<Parameters, GroupEvent | "deleted"> {
  private readonly cache = inject(EventCacheService);
  private readonly pickers = inject(VlPickerService);
  private readonly dates = inject(VlAddDateService);
  private readonly times = inject(VlAddTimeService);
  private readonly popups = inject(VlPopupService);

  readonly isPoll = this.parameters.isPoll;
  private readonly stored = this.cache.find(this.parameters.eventId ?? "");
  readonly isNew = !this.stored;
  readonly draft: GroupEvent = this.makeDraft();
  private readonly before = structuredClone(plain(this.draft));
  picture?: Blob;

  constructor(parameters: Parameters, close: (result?: GroupEvent | "deleted") => void) {
    super(parameters, close);
    const isThis = ({ eventId }: { eventId: string }) => eventId === parameters.eventId;
    this.untilEnd(
      appEvents.on("update:event-updated", (news) => isThis(news) && this.changedByOther(news)),
      appEvents.on("update:event-finalized", (news) => isThis(news) && this.closedByOther(news)),
      appEvents.on("update:event-deleted", (news) => isThis(news) && this.deletedByOther(news)),
    );
  }

  get spans(): EditedSpan[] {
    return this.isPoll
      ? this.draft.possibleEventDates
      : [{ date: this.draft.selectedDate!, end: this.draft.selectedEnd! }];
  }

  override hasUnsavedChanges(): boolean {
    return !this.draft.canceled && !isEqual(plain(this.draft), this.before);
  }

  protected override get dismissQuestion(): string {
    return t("events.actionsheet.title.confirm_cancel_edit");
  }

  // Dates

  async chooseDays(event: Event): Promise<void> {
    const { maxParticipants } = this.draft.options!;
    const dates: PossibleEventDate[] = await this.dates.addDate(
      plain(this.draft.possibleEventDates),
      event,
    );
    this.draft.possibleEventDates = dates.map((date) =>
      date.id ? date : { maxParticipants, ...date },
    );
  }

  async addTime(span: EditedSpan): Promise<void> {
    const ofDay = this.dates.getPossibleEventDateListForDay(
      this.draft.possibleEventDates,
      span.date,
    );
    const time = await this.times.addTime(ofDay);
    if (!time) return;
    const { year, month, day } = span.date;
    const added = this.dates.addNewDate(plain(this.draft.possibleEventDates), {
      date: { year, month, day, ...time },
    });
    this.draft.possibleEventDates = added;
  }

  removeDate(span: EditedSpan): void {
    this.draft.possibleEventDates = this.draft.possibleEventDates.filter((date) => date !== span);
  }

  isOnlyOneOfItsDay({ date }: EditedSpan): boolean {
    const dates = this.draft.possibleEventDates;
    return this.dates.getPossibleEventDateListForDay(dates, date).length < 2;
  }

  toggleAllDay({ date, end }: EditedSpan): void {
    toggleAllDay(date, end);
  }

  async chooseStart({ date, end }: EditedSpan, event: Event): Promise<void> {
    const duration = calculateDurationInMinutes(date, end);
    const min = { year: 1800, month: 0, day: 1 };
    updateDateWithoutTime(date, await this.pickers.selectDate(date, { min }, event));
    moveEndDateRelativeToDuration(date, end, duration);
  }

  async chooseEnd(span: EditedSpan, event: Event): Promise<void> {
    const { date, end } = span;
    updateDateWithoutTime(end, await this.pickers.selectDate(end, { min: date }, event));
    this.correctEnd(span);
  }

  /** The length stays. */
  setStartTime({ date, end }: EditedSpan, { hour, minute }: Partial<ServerDate>): void {
    const duration = calculateDurationInMinutes(date, end);
    Object.assign(date, { hour, minute });
    moveEndDateRelativeToDuration(date, end, duration);
  }

  setEndTime({ end }: EditedSpan, { hour, minute }: Partial<ServerDate>): void {
    Object.assign(end, { hour, minute });
  }

  async chooseTime(span: EditedSpan, which: "date" | "end"): Promise<void> {
    const { hour = 9, minute = 0 } = span[which];
    const label =
      which === "date"
        ? t("events.timepicker.set_start_time")
        : t("events.timepicker.set_end_time");
    const time = await this.pickers.selectTime({ hour, minute }, label);
    if (!time) return;
    if (which === "date") this.setStartTime(span, time);
    else this.setEndTime(span, time);
    this.correctEnd(span);
  }

  /** Nothing ends before it begins. */
  correctEnd({ date, end }: EditedSpan): void {
    const least = date.hour === undefined ? 0 : 1;
    if (calculateDurationInMinutes(date, end) < least) moveEndDateRelativeToDuration(date, end, 60);
  }

  // Places and the rest

  /** Or puts another place in the place of one. */
  async addPlace(old?: GroupEvent["possibleLocations"][number]): Promise<void> {
    const location = await inject(VlModalService).showAddLocation({ oldLocation: old?.location });
    if (!location) return;
    const others = this.draft.possibleLocations.filter((each) => each !== old);
    this.draft.possibleLocations = [...others, { location }].sort((one, other) =>
      one.location.toLowerCase() < other.location.toLowerCase() ? -1 : 1,
    );
  }

  removePlace(place: GroupEvent["possibleLocations"][number]): void {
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
    this.spans.forEach((span) => this.correctEnd(span));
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
