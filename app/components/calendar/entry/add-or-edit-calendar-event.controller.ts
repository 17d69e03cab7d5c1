/*
 * Drives the dialog that adds a calendar entry, or edits a whole entry or one day of a series. On
 * opening, the parameters decide which calendars can be chosen and whether a stored entry is
 * found; from these a first draft is made, which the form then changes in place. Saving checks the
 * languages, corrects the end, turns the draft back into the times and rule of an entry, and hands
 * it to the changes service. The dialog closes only when that service reports success, so a failed
 * or cancelled save leaves the draft open.
 */
import dayjs from "dayjs";
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import {
  type Calendar,
  type CalendarEntry,
  type CalendarEventType,
  ownTypesOf,
} from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { CalendarChangesService } from "@/common/calendars/calendar-changes.service";
import {
  type EntrySpan,
  ownRule,
  seriesOf,
  spanOf,
  timesOf,
  timesOfOccurrence,
} from "@/common/calendars/entry-times";
import type { Occurrence, Recurrence } from "@/common/recurrence/series";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { correctEnd, moveStart } from "@/ui/date/date-span";
import { toDate, toServerDate } from "@/ui/date/server-date";
import { keepChanges } from "@/ui/forms/kept-changes";
import { loadUndisputed } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { DialogController } from "@/ui/modal/dialog";
import { firstSpan } from "./first-span";

interface Parameters {
  calendarId?: string;
  /** Without it, the entry is a new one. */
  entryId?: string;
  /** Which day of a series is edited. */
  occurrence?: Occurrence;
  /** When a new entry is to begin. */
  selectedDate?: Date;
}

/** What the person edits. */
interface Draft extends EntrySpan {
  calendarId: string;
  typeId: string;
  names: LanguageContainer;
  descriptions: LanguageContainer;
  locations: LanguageContainer;
  recurring?: Recurrence;
}

/** The next new entry begins in the calendar of the last one. */
const lastCalendar = storedEntry<string>("preselectedCalendarIdForAddEvent");

export class AddOrEditCalendarEventController extends DialogController<Parameters, void> {
  private readonly cache = inject(CalendarCacheService);
  private readonly changes = inject(CalendarChangesService);

  /**
   * The order of these fields matters: firstDraft() reads calendars and stored, and the name under
   * which changes are kept needs stored as well.
   */
  readonly calendars = this.findCalendars();
  private readonly stored = this.findEntry();
  readonly isNew = !this.stored;
  readonly edited = new EditedRecord(this.firstDraft());
  /**
   * Each day of a series keeps its own unsaved changes: entry e1 on one day is "calendar
   * entry/e1/2026-02-10", while the whole entry ends in an empty day.
   */
  readonly kept = keepChanges(
    `calendar entry/${this.stored?.entryId ?? "new"}/${this.parameters.occurrence?.day ?? ""}`,
    this.edited,
  );
  readonly draft = this.edited.draft;
  readonly languages = new EditedLanguages(() => {
    const { names, descriptions, locations } = this.draft;
    return [names, descriptions, locations];
  });
  isSaving = false;

  get calendar(): Calendar {
    const { calendarId } = this.draft;
    // Relies on at least one calendar being there; the calendar page checks this before it opens
    // the dialog for a new entry.
    return this.calendars.find(({ id }) => id === calendarId) ?? this.calendars[0]!;
  }

  get types(): CalendarEventType[] {
    return ownTypesOf(this.calendar);
  }

  /** As rules want it. */
  get startDay(): string {
    // The month counts from 0, as Date expects: year 2026, month 1, day 10 gives "2026-02-10".
    const { year, month, day } = this.draft.start;
    return dayjs(new Date(year, month, day)).format("YYYY-MM-DD");
  }

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }

  chooseCalendar(id: string): void {
    // Has to be set first, because types looks up the calendar through the draft.
    this.draft.calendarId = id;
    this.draft.typeId = this.types[0]?.typeId ?? "";
  }

  setRule(rule?: Recurrence, dayOfMonth?: number): void {
    this.draft.recurring = rule;
    const { start, end } = this.draft;
    // Where the month has no such day, the series begins in the next one that has.
    const hasDay = dayOfMonth && dayOfMonth <= dayjs(toDate(start)).daysInMonth();
    // With a start on February 10, 2026, day 15 moves the start to the 15th, but day 31 leaves it
    // alone, as that month has 28 days.
    if (hasDay) moveStart(start, end, { day: dayOfMonth });
  }

  async editDescription(): Promise<void> {
    // Read once, before the wait, so that the text returns to the language it was opened for.
    const language = this.languages.current;
    const name = `${this.kept.name}/${language}`;
    const oldDescription = this.draft.descriptions[language] ?? "";
    const text = await inject(VlModalService).showEventDescription({ name, oldDescription });
    if (!text) return;
    this.edited.giveBack({
      before: { descriptions: { [language]: text.was } },
      after: { descriptions: { [language]: text.is } },
    });
  }

  async save(): Promise<void> {
    this.edited.wasChecked = true;
    if (!(await this.languages.areComplete())) return;
    // Before write(), which takes its times from a copy of the draft.
    correctEnd(this.draft.start, this.draft.end);
    lastCalendar.value = this.calendar.id;
    this.isSaving = true;
    try {
      // Whoever doesn't want to say which days are meant goes on editing.
      if (await this.write()) this.closeModal();
    } catch {
      // It has been told, and what was typed is still here.
    } finally {
      this.isSaving = false;
    }
  }

  async remove(): Promise<void> {
    // A failure counts as not deleted, so the dialog stays open.
    const isGone = await this.changes
      .deleteEvent(this.stored!, this.parameters.occurrence)
      .catch(() => false);
    if (isGone) this.closeModal();
  }

  private async write(): Promise<boolean> {
    const { typeId, names, descriptions, locations } = this.edited.takeCopy();
    const entry = { typeId, names, descriptions, locations, ...this.times() };
    if (this.stored) {
      // The stored entry lies underneath, so fields that the form doesn't know survive, and the
      // entry keeps its calendar. It is also passed on unchanged, as the state before.
      return this.changes.saveCalendarEntry(
        { ...this.stored, ...entry },
        this.stored,
        this.parameters.occurrence,
        { look: (load) => loadUndisputed(this.edited, load) },
      );
    }
    await this.changes.addCalendarEntry(this.calendar.id, entry, this.edited);
    return true;
  }

  private times(): Pick<CalendarEntry, "isAllDay" | "start" | "end" | "recurring"> {
    const { start, end, recurring } = this.edited.takeCopy();
    const times = timesOf({ start, end });
    // Where nobody has touched the rule, it moves along when the entry is saved.
    if (!this.edited.hasChanged("recurring")) {
      // The stored rule and not the draft's, which firstDraft() may have adapted to the edited
      // day. A new entry without a rule gets undefined.
      return { ...times, recurring: this.stored?.recurring };
    }
    // A removed rule is still passed on as undefined; if the key were missing, the stored rule
    // would survive the merge in write().
    return recurring ? seriesOf({ start, end }, recurring) : { ...times, recurring };
  }

  /** An entry stays in its calendar, also where that has no types for new ones any more. */
  private findCalendars(): Calendar[] {
    const { calendarId, entryId } = this.parameters;
    // A calendarId without an entryId only preselects, so all writable calendars stay on offer.
    const present = entryId && calendarId && this.cache.getCachedCalendar(calendarId);
    return present ? [present] : this.cache.getCachedCalendarsWithAuthorPermission();
  }

  private findEntry(): CalendarEntry | undefined {
    const { calendarId = "", entryId } = this.parameters;
    const entries = plain(this.cache.getCachedCalendar(calendarId)?.entries) ?? [];
    return entries.find((entry) => entry.entryId === entryId);
  }

  private firstDraft(): Draft {
    const { occurrence, selectedDate, calendarId = lastCalendar.value } = this.parameters;
    if (!this.stored) {
      // The calendar asked for comes first, then the last one used. If the person can't write that
      // one, the first in the list is taken.
      const calendar = this.calendars.find(({ id }) => id === calendarId) ?? this.calendars[0]!;
      // Without a selectedDate the present time counts: at 14:20, the entry runs from 14:00 to
      // 15:00.
      return {
        ...firstSpan(toServerDate(dayjs(selectedDate))),
        calendarId: calendar.id,
        typeId: ownTypesOf(calendar)[0]?.typeId ?? "",
        names: { [inject(VlLanguageService).getLanguage()]: "" },
        descriptions: {},
        locations: {},
      };
    }
    const stored = plain(this.stored);
    // The times of the chosen day replace those of the series, so both the span and the rule below
    // start from that day.
    const times = { ...stored, ...(occurrence && timesOfOccurrence(occurrence)) };
    return {
      ...spanOf(times),
      calendarId: stored.calendarId,
      typeId: stored.typeId,
      names: stored.names,
      descriptions: stored.descriptions ?? {},
      locations: stored.locations ?? {},
      recurring: stored.recurring && ownRule(stored.recurring, times),
    };
  }
}
