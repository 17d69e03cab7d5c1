import dayjs from "dayjs";
import { t, type TextKey } from "@/base/language/texts";
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import type { Calendar, CalendarEntry } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { CalendarChangesService } from "@/common/calendars/calendar-changes.service";
import { type EntrySpan, spanOf, timesOf, timesOfOccurrence } from "@/common/calendars/entry-times";
import type { Occurrence, Recurrence } from "@/common/recurrence/series";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import {
  calculateDurationInMinutes,
  moveEndDateRelativeToDuration,
  toggleAllDay,
} from "@/ui/date/date-span";
import { VlPickerService } from "@/ui/date/picker/vl-picker.service";
import { type ServerDate, toServerDate, updateDateWithoutTime } from "@/ui/date/server-date";
import { sayIncomplete } from "@/ui/language/incomplete-language";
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
  private readonly pickers = inject(VlPickerService);

  readonly calendars = this.cache.getCachedCalendarsWithAuthorPermission();
  calendar = this.findCalendar();
  private readonly stored = this.findEntry();
  readonly isNew = !this.stored;
  language: string = inject(VlLanguageService).getLanguage();
  readonly draft = this.makeDraft();
  private readonly before = structuredClone(plain(this.draft));
  isTitleMissing = false;
  isSaving = false;

  get activeLanguages(): string[] {
    return Object.keys(this.draft.names);
  }

  get isAllDay(): boolean {
    return this.draft.start.hour === undefined;
  }

  /** As rules want it. */
  get startDay(): string {
    const { year, month, day } = this.draft.start;
    return dayjs(new Date(year, month, day)).format("YYYY-MM-DD");
  }

  override hasUnsavedChanges(): boolean {
    return !isEqual(plain(this.draft), this.before);
  }

  chooseCalendar(id: string): void {
    this.calendar = this.calendars.find((calendar) => calendar.id === id)!;
    this.draft.typeId = this.calendar.types[0]?.typeId ?? "";
  }

  setAllDay(): void {
    toggleAllDay(this.draft.start, this.draft.end);
  }

  async chooseStartDate(event: Event): Promise<void> {
    const { start } = this.draft;
    const bounds = { min: { year: 1800, month: 0, day: 1 } };
    this.moveStart(await this.pickers.selectDate(start, bounds, event));
  }

  async chooseEndDate(event: Event): Promise<void> {
    const { start, end } = this.draft;
    updateDateWithoutTime(end, await this.pickers.selectDate(end, { min: start }, event));
    this.correctEnd();
  }

  async chooseTime(date: ServerDate, label: TextKey): Promise<void> {
    const { hour = 0, minute = 0 } = date;
    const time = await this.pickers.selectTime({ hour, minute }, t(label));
    if (!time) return;
    if (date === this.draft.start) this.setStartTime(time);
    else this.setEndTime(time);
    this.correctEnd();
  }

  /** The length stays. */
  setStartTime(time: Partial<ServerDate>): void {
    const { start, end } = this.draft;
    const duration = calculateDurationInMinutes(start, end);
    Object.assign(start, { hour: time.hour, minute: time.minute });
    moveEndDateRelativeToDuration(start, end, duration);
  }

  setEndTime({ hour, minute }: Partial<ServerDate>): void {
    Object.assign(this.draft.end, { hour, minute });
  }

  /** Nothing ends before it begins: when somebody has left the field, the end follows by an hour. */
  correctEnd(): void {
    const { start, end } = this.draft;
    const least = this.isAllDay ? 0 : 1;
    if (calculateDurationInMinutes(start, end) < least)
      moveEndDateRelativeToDuration(start, end, 60);
  }

  setRule(rule?: Recurrence, dayOfMonth?: number): void {
    this.draft.recurring = rule;
    if (dayOfMonth) this.moveStart({ ...this.draft.start, day: dayOfMonth });
  }

  async editDescription(): Promise<void> {
    const { descriptions } = this.draft;
    const { language } = this;
    const oldDescription = descriptions[language] ?? "";
    const text = await inject(VlModalService).showEventDescription({ oldDescription });
    if (typeof text === "string") descriptions[language] = text;
  }

  addLanguage(language: string): void {
    this.draft.names[language] = "";
  }

  removeLanguage(language: string): void {
    const { names, descriptions, locations } = this.draft;
    for (const texts of [names, descriptions, locations]) delete texts[language];
  }

  async save(): Promise<void> {
    const missing = this.activeLanguages.find((language) => !this.draft.names[language]?.trim());
    this.isTitleMissing = missing !== undefined;
    if (missing && missing !== this.language) await sayIncomplete(missing);
    if (missing) return;
    this.correctEnd();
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
    const isGone = await this.changes
      .deleteEvent(this.stored!, this.parameters.occurrence)
      .catch(() => false);
    if (isGone) this.closeModal();
  }

  private async write(): Promise<boolean> {
    const { start, end, ...texts } = plain(this.draft);
    const entry = { ...texts, ...timesOf({ start, end }) };
    if (this.stored) {
      return this.changes.saveCalendarEntry(
        { ...this.stored, ...entry },
        this.parameters.occurrence,
      );
    }
    await this.changes.addCalendarEntry(this.calendar.id, entry);
    return true;
  }

  private moveStart(day: ServerDate): void {
    const { start, end } = this.draft;
    const duration = calculateDurationInMinutes(start, end);
    updateDateWithoutTime(start, day);
    moveEndDateRelativeToDuration(start, end, duration);
  }

  private findCalendar(): Calendar {
    const { calendarId = lastCalendar.value } = this.parameters;
    return this.calendars.find(({ id }) => id === calendarId) ?? this.calendars[0]!;
  }

  private findEntry(): CalendarEntry | undefined {
    const { entryId } = this.parameters;
    const entries = plain(this.calendar.entries);
    return entryId === undefined ? undefined : entries.find((entry) => entry.entryId === entryId);
  }

  private makeDraft(): Draft {
    const { occurrence, selectedDate } = this.parameters;
    if (!this.stored) {
      return {
        ...firstSpan(toServerDate(dayjs(selectedDate))),
        typeId: this.calendar.types[0]?.typeId ?? "",
        names: { [this.language]: "" },
        descriptions: {},
        locations: {},
      };
    }
    const times = occurrence ? timesOfOccurrence(occurrence) : this.stored;
    const { isAllDay, typeId, names, descriptions = {}, locations = {}, recurring } = this.stored;
    const texts = structuredClone({ typeId, names, descriptions, locations, recurring });
    return { ...texts, ...spanOf({ isAllDay, start: times.start, end: times.end }) };
  }
}
