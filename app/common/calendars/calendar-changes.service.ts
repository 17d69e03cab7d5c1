import { t } from "@/base/language/texts";
import { layOver } from "@/base/records/lay-over";
import { isEqual } from "@/base/utils/is-equal";
import { omit } from "@/base/utils/omit";
import { moveExceptions } from "@/common/recurrence/moved-days";
import { RecurringEventService } from "@/common/recurrence/recurring-event.service";
import type { Occurrence, Recurrence } from "@/common/recurrence/series";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { CalendarEntry, NewCalendarEntry } from "./calendar";
import { CalendarCacheService } from "./calendar-cache.service";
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
import { EntryWritesService, type Extent, without } from "./entry-writes.service";

interface HowToSave {
  /** Loads the entry, and looks first at what the texts would replace. Where it rejects, nothing is saved. */
  look?: (load: () => Promise<CalendarEntry>) => Promise<CalendarEntry>;
  /** Whoever drags a date means the rule, too: "every Monday and Thursday" has no Tuesday otherwise. */
  isDragged?: boolean;
}

/**
 * Changes the entries of calendars. Of a series it asks first which days are meant. Operations answer
 * whether something was done; what fails is told here, and rejects.
 */
export class CalendarChangesService {
  private readonly calendars = inject(CalendarCacheService);
  private readonly writes = inject(EntryWritesService);
  private readonly rules = inject(RecurringEventService);
  private readonly popups = inject(VlPopupService);
  private readonly notifications = inject(NotificationFactory);

  async addCalendarEntry(
    calendarId: string,
    entry: NewCalendarEntry,
    editor: object,
  ): Promise<void> {
    await this.writes.create(calendarId, entry, editor);
  }

  /** With the entry as it was before, and the day of the series that was edited. */
  async saveCalendarEntry(
    edited: CalendarEntry,
    before: CalendarEntry,
    occurrence?: Occurrence,
    how?: HowToSave,
  ): Promise<boolean> {
    const ofSeries = before.recurring && occurrence;
    const extent = ofSeries ? await this.askExtent("edit", ofSeries) : "ALL_EVENTS";
    if (!extent) return false;
    await this.writes.inTurn(() => this.saveExtent(extent, edited, before, ofSeries, how));
    return true;
  }

  async deleteEvent(entry: CalendarEntry, occurrence?: Occurrence): Promise<boolean> {
    if (entry.recurring && occurrence) {
      const extent = await this.askExtent("delete", occurrence);
      if (!extent) return false;
      if (extent !== "ALL_EVENTS") {
        await this.writes.inTurn(() => this.deleteExtent(extent, entry, occurrence.day));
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
    await this.writes.delete(entry);
    this.notifications.success(t("common.notification.delete_success"));
    return true;
  }

  private async saveExtent(
    extent: Extent,
    edited: CalendarEntry,
    before: CalendarEntry,
    ofSeries: Occurrence | undefined,
    { look, isDragged }: HowToSave = {},
  ): Promise<void> {
    const isWhole = !ofSeries || extent === "ALL_EVENTS";
    const load = () => this.loadPresent(before, isWhole ? undefined : ofSeries.day);
    const present = await (look && extent !== "THIS_EVENT_ONLY" ? look(load) : load());
    // Its day may be at another time by now.
    const found = ofSeries && occurrenceOn(present, ofSeries.day);
    const now = isWhole && found && !found.isFirst ? undefined : found;
    const states = [onDay(present, now), onDay(before, ofSeries), edited] as const;
    if (isWhole) return this.writes.save(this.goOn(...states, now, isDragged));
    const separate =
      extent === "THIS_EVENT_ONLY"
        ? withoutRule(layOverEntry(...states))
        : this.goOn(...states, now, isDragged);
    await this.writes.divide(present, ofSeries.day, extent, omit(separate, "entryId"));
  }

  private async deleteExtent(extent: Extent, entry: CalendarEntry, day: string): Promise<void> {
    const present = await this.loadPresent(entry);
    const rest = without(day, present, extent);
    // Whoever tries again after a lost answer has what he wanted.
    if (isEqual(rest, present)) return;
    if (!occurrenceOn(present, day)) throw this.gone(entry);
    await this.writes.save(rest);
  }

  /** A series that has lost the day which is meant is as good as gone: others have made something else of it. */
  private async loadPresent(entry: CalendarEntry, day?: string): Promise<CalendarEntry> {
    await this.writes.finishDivisions();
    const calendar = await this.calendars.loadPresent(entry.calendarId);
    const present = calendar?.entries.find(({ entryId }) => entryId === entry.entryId);
    if (present && (!day || occurrenceOn(present, day))) return present;
    throw this.gone(entry);
  }

  private gone({ calendarId, entryId }: CalendarEntry): Error {
    void this.notifications.gone();
    return new Error(`There is no entry ${entryId} in calendar ${calendarId}`);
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

function withoutRule(entry: CalendarEntry): CalendarEntry {
  return omit(entry, "recurring", "recurringException", "recurringExceptionRule");
}
