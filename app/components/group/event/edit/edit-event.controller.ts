/*
 * Backs the dialog in which a member makes or changes one event or poll. Edits collect in the
 * draft of an EditedEvent and reach the cache only when save runs. Saving passes through three
 * layers: a check for missing input, EventEdits for the question and the notifications, and write
 * for merging with the present event, storing it, clearing away documents and uploading the
 * picture. Meanwhile, news about the same event can offer a reload, or end the dialog when the
 * event was deleted or the poll finalized.
 */
import { appEvents } from "@/base/events/app-events";
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { generateUuid } from "@/base/utils/generate-uuid";
import { AttachedDocuments } from "@/common/documents/attached-documents";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { UploadService } from "@/common/files/upload.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import {
  type GroupEvent,
  type Notice,
  type PossibleEventDate,
  type PossibleLocation,
} from "@/common/group-events/group-event";
import { ImageUrlService } from "@/common/images/image-url.service";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { toggleAllDay } from "@/ui/date/date-span";
import { VlAddDateService } from "@/ui/date/vl-add-date.service";
import { VlAddTimeService } from "@/ui/date/vl-add-time.service";
import { keepChanges } from "@/ui/forms/kept-changes";
import { loadUndisputed } from "@/ui/forms/laid-over";
import { wordsIn } from "@/ui/forms/left-changes";
import { DialogController } from "@/ui/modal/dialog";
import { AlreadyTold } from "@/ui/notification/already-told";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { type Author, type Ending, loadToChange, sayEnded } from "../changed-by-others";
import { documentsOf } from "../documents-of";
import { EditedEvent, newEvent } from "./edited-event";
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
  /**
   * What the cache doesn't hold is treated as new: isNew is then true and the draft starts from
   * newEvent, even if an eventId was given.
   */
  private readonly stored = this.cache.find(this.parameters.eventId ?? "");
  readonly isNew = !this.stored;
  readonly edited = new EditedEvent(this.stored ?? newEvent(this.parameters.groupId, this.isPoll));
  /**
   * The key keeps apart the changes to a stored event, a new event and a new poll of one group:
   * event/g1/e7, event/g1/new and event/g1/new poll.
   */
  readonly kept = keepChanges(
    `event/${this.parameters.groupId}/${this.stored?.id ?? (this.isPoll ? "new poll" : "new")}`,
    this.edited,
  );
  readonly draft = this.edited.draft;
  picture?: Blob;
  /** Of the dates that a poll offers, one is open. */
  openDate?: PossibleEventDate;
  readonly documents = new AttachedDocuments({
    ...documentsOf(this.parameters.groupId, () => this.draft),
    getTarget: () => ({ refType: "refTypeGroupEvent", refId: this.parameters.groupId }),
    // Ids that are missing from the new list are noted before the draft takes it over: with a and
    // b before and only b now, a goes to takenOut. Nothing is deleted yet, since the stored event
    // may still name a. Should a come back later, write leaves it out of the deletion.
    setIds: (ids) => {
      const before = plain(this.draft.documentGalleryIds) ?? [];
      this.takenOut.push(...before.filter((id) => !ids.includes(id)));
      this.draft.documentGalleryIds = ids;
    },
  });
  /** Documents that nobody is to find any more, once the event is saved without them. */
  private readonly takenOut: string[] = [];
  /** What the members are to hear. */
  private readonly notice: Notice = { notify: true, message: "" };

  constructor(parameters: Parameters, close: (result?: GroupEvent | "deleted") => void) {
    super(parameters, close);
    // News about other events is passed over. While a new event is made, eventId is undefined, so
    // no news that carries an id matches.
    const isThis = ({ eventId }: { eventId: string }) => eventId === parameters.eventId;
    this.untilEnd(
      () => this.documents.end(),
      appEvents.on("update:event-updated", (news) => isThis(news) && this.changedByOther(news)),
      appEvents.on("update:event-finalized", (news) => {
        // Finalizing closes a poll under its editor; for an event that is no poll the same news
        // has no effect here.
        if (isThis(news) && this.isPoll) void this.endedByOther("event_poll_closed", news);
      }),
      appEvents.on("update:event-deleted", (news) => {
        if (isThis(news)) void this.endedByOther("event_deleted", news, "deleted");
      }),
    );
  }

  override hasUnsavedChanges(): boolean {
    if (this.draft.canceled) return false;
    // The picture and running uploads are not part of the draft, so edited.hasChanges alone would
    // miss them.
    const hasFiles = Boolean(this.picture) || this.documents.isUploading;
    return hasFiles || this.edited.hasChanges;
  }

  protected override get dismissQuestion(): string {
    return t("events.actionsheet.title.confirm_cancel_edit");
  }

  // Dates

  async chooseDays(event: Event): Promise<void> {
    // The list is replaced below, so a date left open might no longer be one of its objects.
    this.openDate = undefined;
    const { draft } = this;
    const dates: PossibleEventDate[] = await this.dates.addDate(
      plain(draft.possibleEventDates),
      event,
    );
    // The options are there even if the stored event has none: complete in EditedEvent fills in
    // defaults.
    const { maxParticipants } = draft.options!;
    // A date with an id stays as it is. One without gets the general limit and a tempId, but its
    // own fields are spread last, so a tempId or limit that it already carries wins.
    draft.possibleEventDates = dates.map((date) =>
      date.id ? date : { maxParticipants, tempId: generateUuid(), ...date },
    );
  }

  /** One more on the same day. */
  async addTime({ date }: PossibleEventDate): Promise<void> {
    const { draft } = this;
    const ofDay = this.dates.getPossibleEventDateListForDay(draft.possibleEventDates, date);
    const time = await this.times.addTime(ofDay);
    if (!time) return;
    const { year, month, day } = date;
    const { maxParticipants } = draft.options!;
    const tempId = generateUuid();
    const added = { date: { year, month, day, ...time }, maxParticipants, tempId };
    draft.possibleEventDates = this.dates.addNewDate(plain(draft.possibleEventDates), added);
    // Looked up by its tempId, so that openDate is the object in the draft's list and not the one
    // handed in; removeDate compares by identity.
    this.openDate = draft.possibleEventDates.find((each) => each.tempId === tempId);
  }

  /** Makes a whole day of a time, or the other way round: phones ask at once when it begins. */
  async toggleTime({ date, end }: PossibleEventDate): Promise<void> {
    // Compared with undefined because hour 0, midnight, is a time as well.
    if (date.hour !== undefined || Config.IsBuildTargetBrowser) toggleAllDay(date, end);
    else await this.times.addOrEditStartTimeForSelectedDate(date, end);
  }

  removeDate(date: PossibleEventDate): void {
    this.openDate = undefined;
    // By identity: the date has to be the very object in the draft's list, as a copy would remove
    // nothing.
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
    // Copied before the dialog opens, so that giveBack gets the place as it was then, even if the
    // draft changes meanwhile.
    const before = old ? [structuredClone(plain(old))] : [];
    const location = await inject(VlModalService).showAddLocation({ oldLocation: old?.location });
    if (!location) return;
    // An empty before makes this an addition, the old place in it a replacement. The new entry
    // carries only the location and a tempId, so the votes of the old one don't move over.
    this.edited.giveBack({
      before: { possibleLocations: before },
      after: { possibleLocations: [{ location, tempId: generateUuid() }] },
    });
    const { possibleLocations } = this.draft;
    // Sorted only now, because the new place is in the draft only after giveBack.
    this.draft.possibleLocations = sortedByName(possibleLocations, (one) => one.location);
  }

  /** Where the event takes place, chosen when it was to be elsewhere. */
  setPlace(selectedLocation: string, before: string): void {
    this.edited.giveBack({ before: { selectedLocation: before }, after: { selectedLocation } });
  }

  removePlace(place: PossibleLocation): void {
    this.draft.possibleLocations = this.draft.possibleLocations.filter((each) => each !== place);
  }

  async editDescription(): Promise<void> {
    const { name } = this.kept;
    const oldDescription = this.draft.description ?? "";
    const text = await inject(VlModalService).showEventDescription({ name, oldDescription });
    // The answer is an object, so an emptied description still passes; only a dialog left without
    // an answer ends here.
    if (!text) return;
    this.edited.giveBack({ before: { description: text.was }, after: { description: text.is } });
  }

  async editOptions(): Promise<void> {
    const { options, price, published } = this.draft;
    const changes = await inject(VlModalService).showEventOptions({
      name: this.kept.name,
      options: plain(options!),
      price: plain(price),
      isPoll: this.isPoll,
      isPublished: published,
    });
    if (!changes) return;
    // Read before giveBack changes it: limitDates needs the old limit to tell a date's own limit
    // from one it merely took over.
    const { maxParticipants } = this.draft.options!;
    this.edited.giveBack(changes);
    this.limitDates(maxParticipants, this.draft.options!.maxParticipants);
  }

  // What becomes of it

  /** People vote on a date, or at a given date on a place. */
  get lacksChoice(): boolean {
    const { possibleEventDates, possibleLocations } = this.draft;
    const dates = possibleEventDates.length;
    // Two dates are enough by themselves. One date needs two places beside it: with one place the
    // choice is lacking. Without a date it is lacking even with five places.
    return this.isPoll && dates < 2 && (dates === 0 || possibleLocations.length < 2);
  }

  async save(isPublishing: boolean): Promise<void> {
    if (await this.sayWhatIsMissing()) return;
    const edits = new EventEdits(this.draft, this.notice);
    // EventEdits decides whether write runs and with which notice; before publishing it is a
    // silent one.
    const write = (notice: Notice) => this.write(notice);
    // A published event goes the first way whatever isPublishing says. A declined question or a
    // failure gives undefined, and the dialog stays open.
    const saved = await (this.draft.published
      ? edits.savePublished(write)
      : isPublishing
        ? edits.saveAndPublish(write)
        : edits.saveDraft(write));
    if (saved) this.closeModal(saved);
  }

  async cancelEvent(): Promise<void> {
    const canceled = await new EventEdits(this.draft).cancel();
    if (canceled) this.closeModal(canceled);
  }

  async deleteEvent(): Promise<void> {
    if (!(await new EventEdits(this.draft).remove())) return;
    const { groupId, documentGalleryIds = [] } = this.draft;
    const stored = this.stored?.documentGalleryIds ?? [];
    // The three lists overlap, hence the set: ids of the stored event, ids in the draft, and ids
    // taken out here. Documents added here but never saved are covered by the last two.
    const files = new Set([...stored, ...documentGalleryIds, ...this.takenOut]);
    void inject(DocumentCacheService).deleteUnheld(groupId, [...files]);
    this.closeModal("deleted");
  }

  private async write(notice: Notice): Promise<GroupEvent> {
    const { isPoll } = this;
    const { id, groupId } = this.draft;
    const load = async () => {
      // An empty answer becomes an exception, so that the steps after loading don't run and
      // nothing is stored.
      const present = await loadToChange({ id, groupId, isPoll });
      if (present) return present;
      throw new AlreadyTold("There is nothing to save it in");
    };
    // A new event has no id and nothing to be merged with; its draft is saved as it stands.
    const present = id ? await loadUndisputed(this.edited, load) : undefined;
    const event = this.edited.laidOver(present);
    // With a and b in the present event, c added and taken out again here, and only b left in the
    // event to save, a and c are unheld.
    const known = new Set([...(present?.documentGalleryIds ?? []), ...this.takenOut]);
    const unheld = [...known].filter((id) => !event.documentGalleryIds?.includes(id));
    const saved = await this.edited.save(() => this.cache.save(event, notice, this.edited));
    // Where it can't be published now, another attempt changes this event and makes no second one.
    this.edited.follow(saved);
    // Only after the save: if that throws, the stored event still names these documents and they
    // have to stay.
    if (unheld.length) void inject(DocumentCacheService).deleteUnheld(groupId, unheld);
    if (!this.picture) return saved;
    // A new event gets its id by being saved, so the picture can't go first.
    const address = inject(ImageUrlService).eventUpload(groupId, saved.id);
    // The event is there, whatever comes of its picture; why, the upload has told.
    await inject(UploadService).uploadImage(address, this.picture);
    // If the reload fails, the event as saved is the answer, so that a save that worked doesn't
    // count as failed.
    return (await this.cache.reload(groupId, saved.id).catch(() => undefined)) ?? saved;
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

  /** Answers whether something is. */
  private async sayWhatIsMissing(): Promise<boolean> {
    // The assignment is also the answer: say gives true once the alert is closed, and save stops
    // on it.
    const say = async (title: string, body: string) => {
      await this.popups.alert(title, body, t("common.button.ok_got_it"));
      return (this.edited.wasChecked = true);
    };
    // Blanks alone are no name. The name comes first, so a poll that lacks both hears of its
    // choices only at the next attempt.
    if (!this.draft.name.trim()) {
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
    if (!this.lacksChoice) return false;
    return say(
      t("events.popup.title.event_poll_date_or_location_options_missing"),
      t("events.popup.body.event_poll_date_or_location_options_missing"),
    );
  }

  /** A date that has a limit of its own keeps it. */
  private limitDates(before?: number, now?: number): void {
    // When the general limit goes from 12 to 20, a date with 12 or with none gets 20 and one with
    // 5 keeps its 5. When the limit is taken off, the date with 5 loses its limit, too.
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
    // Yes closes the dialog without a result; the new state isn't loaded into it.
    if (wantsNew) return this.closeModal();
    const { groupId, id } = this.draft;
    const present = await this.cache.reload(groupId, id).catch(() => undefined);
    // Where the reload fails or finds nothing, the draft goes on as it was.
    if (!present) return;
    this.edited.follow(present);
    // Whoever goes on has been asked.
    this.edited.written.insist(present);
  }

  /**
   * The result is "deleted" only when the event is gone: EventShowController then knows that it
   * was told here and doesn't tell it again.
   */
  private async endedByOther(what: Ending, author: Author, result?: "deleted"): Promise<void> {
    await sayEnded(what, author, wordsIn(this.edited.takeChanges()));
    this.closeModal(result);
  }
}
