import { t } from "@/base/language/texts";
import { layOver } from "@/base/records/lay-over";
import { says } from "@/base/records/says";
import { createInList } from "@/base/requests/create-once";
import { isRefusal } from "@/base/requests/http-client";
import { isEqual } from "@/base/utils/is-equal";
import { omit } from "@/base/utils/omit";
import { moveExceptions } from "@/common/recurrence/moved-days";
import { RecurringEventService } from "@/common/recurrence/recurring-event.service";
import type { Occurrence, Recurrence } from "@/common/recurrence/series";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { Calendar, CalendarEntry, NewCalendarEntry } from "./calendar";
import { CalendarCacheService } from "./calendar-cache.service";
import { CalendarDataService } from "./calendar-data.service";
import {
  draggedSeries,
  occurrenceOn,
  ownDay,
  ownRule,
  seriesOf,
  spanOf,
  startDay,
  timesOfOccurrence,
} from "./entry-times";

/** What somebody who changes one day of a series means. */
type Extent = "THIS_EVENT_ONLY" | "THIS_AND_ALL_FOLLOWING_EVENTS" | "ALL_EVENTS";

interface HowToSave {
  /** Loads the entry, and looks first at what the texts would replace. Where it rejects, nothing is saved. */
  look?: (load: () => Promise<CalendarEntry>) => Promise<CalendarEntry>;
  /** Whoever drags a date means the rule, too: "every Monday and Thursday" has no Tuesday otherwise. */
  isDragged?: boolean;
}

/** A series that gives some of its days to another entry. */
interface Split {
  series: CalendarEntry;
  /** The series without those days. */
  rest: CalendarEntry;
  /** What they become. */
  separate: CalendarEntry;
  /** The id under which that is stored. */
  addedId?: string;
}

/**
 * Writes the entries of calendars. Of a series it asks first which days are meant. Operations answer
 * whether something was done; what fails is told here, and rejects.
 */
export class CalendarChangesService {
  private readonly calendars = inject(CalendarCacheService);
  private readonly data = inject(CalendarDataService);
  private readonly rules = inject(RecurringEventService);
  private readonly popups = inject(VlPopupService);
  private readonly notifications = inject(NotificationFactory);
  /** Those whose second half got no answer, by the series and its day. */
  private readonly begun = new Map<string, Split>();

  async addCalendarEntry(
    calendarId: string,
    entry: NewCalendarEntry,
    editor: object,
  ): Promise<void> {
    await this.create(calendarId, entry, editor);
  }

  /** With the entry as it was before, and the day of the series that was edited. */
  async saveCalendarEntry(
    edited: CalendarEntry,
    before: CalendarEntry,
    occurrence?: Occurrence,
    { look, isDragged }: HowToSave = {},
  ): Promise<boolean> {
    const ofSeries = before.recurring && occurrence;
    const extent = ofSeries ? await this.askExtent("edit", ofSeries) : "ALL_EVENTS";
    if (!extent) return false;
    const isWhole = !ofSeries || extent === "ALL_EVENTS";
    const key = `${before.entryId} ${ofSeries?.day}`;
    const load = () =>
      isWhole
        ? this.loadPresent(before)
        : this.loadPresent(before, ofSeries.day, this.begun.get(key));
    const present = await (look && extent !== "THIS_EVENT_ONLY" ? look(load) : load());
    // Its day may be at another time by now.
    const found = ofSeries && occurrenceOn(present, ofSeries.day);
    const now = isWhole && found && !found.isFirst ? undefined : found;
    const states = [onDay(present, now), onDay(before, ofSeries), edited] as const;
    if (isWhole) {
      await this.put(this.goOn(...states, now, isDragged));
      return true;
    }
    const separate =
      extent === "THIS_EVENT_ONLY"
        ? withoutRule(layOverEntry(...states))
        : this.goOn(...states, now, isDragged);
    const rest = without(ofSeries.day, present, extent);
    await this.split(key, { series: present, rest, separate });
    return true;
  }

  async deleteEvent(entry: CalendarEntry, occurrence?: Occurrence): Promise<boolean> {
    if (entry.recurring && occurrence) {
      const extent = await this.askExtent("delete", occurrence);
      if (!extent) return false;
      if (extent !== "ALL_EVENTS") {
        const present = await this.loadPresent(entry, occurrence.day);
        await this.put(without(occurrence.day, present, extent));
        return true;
      }
    }
    const isSure = await this.popups.confirmDelete(
      t("events.popup.title.delete_event_scheduled"),
      t("events.popup.body.delete_event_scheduled"),
      t("common.button.yes_delete"),
    );
    if (!isSure) return false;
    this.notifications.showWithSpinner(t("common.notification.delete_progress"));
    await this.told("deleting", this.remove(entry));
    this.notifications.success(t("common.notification.delete_success"));
    return true;
  }

  /**
   * The new entry comes first: where the line drops in between, days stand there twice, and none is lost. Whoever
   * then changes the same day again completes it.
   */
  private async split(key: string, { series, rest, separate }: Split): Promise<void> {
    const { calendarId } = series;
    const begun = this.begun.get(key);
    const known = this.entriesOf(calendarId).find(({ entryId }) => entryId === begun?.addedId);
    if (begun && known) await this.put(layOverEntry(known, begun.separate, separate));
    const added = known ?? (await this.create(calendarId, omit(separate, "entryId")));
    this.begun.set(key, { series, rest, separate, addedId: added?.entryId });
    try {
      await this.put(rest);
    } catch (error) {
      // Either both are saved or none is.
      if (added && !known && isRefusal(error)) await this.remove(added).catch(() => undefined);
      throw error;
    }
    this.begun.delete(key);
  }

  private async create(
    calendarId: string,
    entry: NewCalendarEntry,
    editor?: object,
  ): Promise<CalendarEntry | undefined> {
    const creation = createInList<CalendarEntry>(
      {
        place: calendarId,
        wanted: entry,
        id: "entryId",
        known: this.entriesOf(calendarId),
        load: async () => {
          await this.calendars.refreshCalendars();
          return this.entriesOf(calendarId);
        },
        create: async () =>
          this.calendars.take(await this.data.addCalendarEntry(calendarId, entry)).entries,
      },
      editor && {
        editor,
        save: async (arrived) => {
          this.calendars.take(await this.data.saveCalendarEntry(calendarId, arrived));
          return arrived;
        },
      },
    );
    return this.told("creating", creation);
  }

  private async remove({ calendarId, entryId }: CalendarEntry): Promise<void> {
    const left = await this.data.deleteCalendarEntry(calendarId, entryId);
    if (left) this.calendars.take(left);
    else this.calendars.refreshCalendars().catch(() => undefined);
  }

  private entriesOf(calendarId: string): CalendarEntry[] {
    return this.calendars.getCachedCalendar(calendarId)?.entries ?? [];
  }

  private put(entry: CalendarEntry): Promise<Calendar> {
    return this.take("saving", this.data.saveCalendarEntry(entry.calendarId, entry));
  }

  private async take(doing: string, answer: Promise<Calendar>): Promise<Calendar> {
    return this.calendars.take(await this.told(doing, answer));
  }

  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return inject(ServerErrorService).told(`CalendarChangesService: ${doing} an entry`, answer);
  }

  /** A series that has lost the day which is meant is as good as gone: others have made something else of it. */
  private async loadPresent(
    { calendarId, entryId }: CalendarEntry,
    day?: string,
    begun?: Split,
  ): Promise<CalendarEntry> {
    const calendar = await this.calendars.loadPresent(calendarId);
    const entry = calendar?.entries.find((other) => other.entryId === entryId);
    // What it lacks has gone to the entry that is saved again now.
    const { recurring, recurringException } = begun?.series ?? {};
    const isDone = entry && begun && says(entry, begun.rest);
    const present = isDone ? { ...entry, recurring, recurringException } : entry;
    if (present && (!day || occurrenceOn(present, day))) return present;
    void this.notifications.gone();
    throw new Error(`There is no entry ${entryId} in calendar ${calendarId}`);
  }

  /** The entry or, of a series, what it is from the edited day on. The first two are as on that day. */
  private goOn(
    present: CalendarEntry,
    before: CalendarEntry,
    edited: CalendarEntry,
    occurrence: Occurrence | undefined,
    isDragged?: boolean,
  ): CalendarEntry {
    const changed = layOverEntry(present, before, edited);
    const { recurringException } = changed;
    if (!changed.recurring) return changed;
    const recurring = { ...changed.recurring };
    const isNewRule = !isEqual(edited.recurring, before.recurring);
    // What has been counts too, unless somebody has just chosen the number.
    if (occurrence && recurring.count && recurring.count === present.recurring?.count) {
      recurring.count = Math.max(1, recurring.count - occurrence.number);
    }
    // Read elsewhere and written back, "the last Sunday" could become "the fourth".
    const isSameDay = [startDay, ownDay].every((dayOf) => dayOf(changed) === dayOf(present));
    if (isSameDay && !isNewRule) return { ...changed, recurring };
    if (isDragged) {
      return { ...changed, ...draggedSeries(present, changed, recurring, recurringException) };
    }
    // "Every week" on a Tuesday becomes every week on a Friday; its end stays.
    const rule = this.rules.moveRule(
      ownRule(recurring, isNewRule ? edited : present),
      ownDay(changed),
    );
    const series = seriesOf(spanOf(changed), rule);
    const [from, to] = [startDay(present), startDay(series)];
    return {
      ...changed,
      ...series,
      recurringException:
        recurringException && moveExceptions(recurringException, series.recurring, from, to),
    };
  }

  private askExtent(doing: "edit" | "delete", { isFirst }: Occurrence) {
    const isEdit = doing === "edit";
    const buttons = [
      {
        text: t("calendar.popup.choice.edit_recurring_event.this_event_only"),
        onTap: (): Extent => "THIS_EVENT_ONLY",
      },
      {
        text: isFirst
          ? t("calendar.popup.choice.edit_recurring_event.all_events")
          : t("calendar.popup.choice.edit_recurring_event.this_and_all_following_events"),
        onTap: (): Extent => (isFirst ? "ALL_EVENTS" : "THIS_AND_ALL_FOLLOWING_EVENTS"),
      },
      { text: t("common.button.cancel"), onTap: () => undefined },
    ];
    return this.popups.show<Extent | undefined>(
      isEdit
        ? t("calendar.popup.title.edit_recurring_event")
        : t("calendar.popup.title.delete_recurring_event"),
      isEdit
        ? t("calendar.popup.body.edit_recurring_event")
        : t("calendar.popup.body.delete_recurring_event"),
      buttons,
    );
  }
}

/** The entry as it is on a day of its series. */
function onDay(entry: CalendarEntry, occurrence?: Occurrence): CalendarEntry {
  return occurrence ? { ...entry, ...timesOfOccurrence(occurrence) } : entry;
}

/** A rule is one value, and so are the times: nobody wants the start of one and the end of another. */
function layOverEntry(
  present: CalendarEntry,
  before: CalendarEntry,
  edited: CalendarEntry,
): CalendarEntry {
  const hasMoved = (["isAllDay", "start", "end"] as const).some(
    (field) => edited[field] !== before[field],
  );
  const { isAllDay, start, end } = hasMoved ? edited : present;
  const recurring = layOverRule(present.recurring, before.recurring, edited.recurring);
  return { ...layOver(present, before, edited), isAllDay, start, end, recurring };
}

/** Another rhythm brings no days back that others have taken from its end. */
function layOverRule(present?: Recurrence, before?: Recurrence, edited?: Recurrence) {
  if (isEqual(edited, before)) return present;
  if (!edited || !before || !present) return edited;
  const hasNewEnd = edited.until !== before.until || edited.count !== before.count;
  const { until, count } = hasNewEnd ? edited : present;
  return { ...edited, until, count };
}

/** A rule ends with its last day: so that the day itself goes, it is an exception, too. */
function without(day: string, series: CalendarEntry, extent: Extent): CalendarEntry {
  const recurringException = [...(series.recurringException ?? []), day];
  if (extent === "THIS_EVENT_ONLY") return { ...series, recurringException };
  return { ...series, recurringException, recurring: { ...series.recurring!, until: day } };
}

function withoutRule(entry: CalendarEntry): CalendarEntry {
  return omit(entry, "recurring", "recurringException", "recurringExceptionRule");
}
