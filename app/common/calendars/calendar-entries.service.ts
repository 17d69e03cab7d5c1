import dayjs from "dayjs";
import { ColorService } from "@/base/colors/color.service";
import { measured } from "@/base/language/numbers";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { makeSearchable } from "@/base/utils/make-searchable";
import type { Occurrence } from "@/common/recurrence/series";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import type { CalendarItem } from "@/ui/calendar/days";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import type { Calendar, CalendarEntry, CalendarEventType } from "./calendar";
import { CalendarCacheService } from "./calendar-cache.service";
import { occurrencesOf } from "./entry-times";

/** An entry of a calendar on one of its days. */
export interface EntryItem extends CalendarItem {
  entry: CalendarEntry;
  occurrence: Occurrence;
  calendarName: string;
  description?: string;
  /** The person whose day it is. */
  person?: UserWrapper;
}

/** On which days the entries of a calendar are. */
interface CalendarOccurrences {
  calendar: Calendar;
  found: { entry: CalendarEntry; occurrences: Occurrence[] }[];
}

/** For entries whose type is gone. */
const NO_TYPE: CalendarEventType = { color: "#888888" };

/** Turns the entries of the calendars into what a calendar shows. */
export class CalendarEntriesService {
  private readonly calendars = inject(CalendarCacheService);
  private readonly languages = inject(VlLanguageService);
  private readonly users = inject(UserCacheService);
  private readonly colors = inject(ColorService);
  private readonly askedFor = new Set<string>();
  private readonly reported = new Set<string>();

  /** Whatever touches the time between two moments. */
  itemsBetween(calendars: readonly Calendar[], from: Date, to: Date): EntryItem[] {
    return this.itemsOf(this.occurrencesBetween(calendars, from, to));
  }

  /** The first half of the work: it need not be done again when more people become known. */
  occurrencesBetween(calendars: readonly Calendar[], from: Date, to: Date): CalendarOccurrences[] {
    return calendars.map((calendar) => ({
      calendar,
      found: plain(calendar.entries).flatMap((stored) => {
        const isDated = Date.parse(stored.start) <= Date.parse(stored.end);
        const entry = isDated ? stored : this.repaired(stored);
        const occurrences = occurrencesOf(entry, from, to);
        return occurrences.length ? { entry, occurrences } : [];
      }),
    }));
  }

  itemsOf(all: readonly CalendarOccurrences[]): EntryItem[] {
    return all.flatMap(({ calendar, found }) => {
      const make = this.makerFor(calendar);
      return found.flatMap(({ entry, occurrences }) => {
        const makeItem = make(entry);
        return makeItem ? occurrences.map(makeItem) : [];
      });
    });
  }

  /** As `itemsBetween`, for those with the text in their title. */
  search(calendars: readonly Calendar[], text: string, from: Date, to: Date): EntryItem[] {
    const searched = makeSearchable(text);
    const found = calendars.map((calendar) => ({
      ...calendar,
      entries: plain(calendar.entries).filter((entry) =>
        makeSearchable(this.titleOf(entry) ?? "").includes(searched),
      ),
    }));
    return this.itemsBetween(found, from, to);
  }

  /** At night, strong colours would glare. */
  colorOf({ color = NO_TYPE.color! }: CalendarEventType): string {
    const isDark = inject(TenantConfigurationService).theme.isDarkModeEnabled();
    return isDark ? this.colors.reduceSaturationHexAbsoluteIfThresholdExceeded(color) : color;
  }

  nameOfType({ names }: CalendarEventType): string {
    return this.languages.getLanguageContentViaContainer(names) ?? "";
  }

  /** One that was damaged shows today, so that somebody sees and mends it. */
  private repaired(entry: CalendarEntry): CalendarEntry {
    if (!this.reported.has(entry.entryId)) {
      this.reported.add(entry.entryId);
      vlRemoteLogger.error(`CalendarEntriesService: Entry without start or end: ${entry.entryId}`);
    }
    const today = new Date();
    const midnight = (later: number) =>
      new Date(
        Date.UTC(today.getFullYear(), today.getMonth(), today.getDate() + later),
      ).toISOString();
    const names = Object.fromEntries(
      Object.entries(entry.names ?? {}).map(([language, name]) => [language, `ERROR ${name}`]),
    );
    const times = { isAllDay: true, start: midnight(0), end: midnight(1), recurring: undefined };
    return { ...entry, ...times, names };
  }

  private makerFor(calendar: Calendar) {
    const calendarName = this.calendars.nameOf(calendar);
    const editable = this.calendars.mayWrite(calendar.id);
    const types = new Map(
      calendar.types.map((type) => [
        type.typeId,
        {
          color: this.colorOf(type),
          kind: this.nameOfType(type),
          field: this.profileField(type),
        },
      ]),
    );
    const unknown = { color: this.colorOf(NO_TYPE), kind: "", field: undefined };

    /** What its occurrences have in common is worked out once: a series may have hundreds. */
    return (entry: CalendarEntry): ((occurrence: Occurrence) => EntryItem) | undefined => {
      const { field, ...looks } = types.get(entry.typeId) ?? unknown;
      const person = entry.targetUserId ? this.personNamed(entry.targetUserId) : undefined;
      // People are there in a moment.
      if (entry.targetUserId && !person) return undefined;
      const title = this.titleOf(entry) ?? "";
      const date = field && (person?.user[`custom${field.customFieldId}`] as string | undefined);
      const common = {
        ...looks,
        title: field?.emoji ? `${field.emoji} ${title}` : title,
        allDay: entry.isAllDay,
        editable: editable && !person,
        location: this.languages.getLanguageContentViaContainer(entry.locations),
        entry,
        calendarName,
        description: this.languages.getLanguageContentViaContainer(entry.descriptions),
        person,
      };
      return (occurrence) => {
        const start = momentOf(occurrence.start);
        return {
          ...common,
          key: `${entry.entryId}:${occurrence.number}`,
          start,
          end: momentOf(occurrence.end),
          occurrence,
          // Written only where somebody reads it: a company has thousands of birthdays.
          get note() {
            return date ? noteOnDate(field.customFieldConfigDisplayName, date, start) : undefined;
          },
        };
      };
    };
  }

  private titleOf({ targetUserId, names }: CalendarEntry): string | undefined {
    return targetUserId
      ? this.personNamed(targetUserId)?.smallProfile.userDisplayName
      : this.languages.getLanguageContentViaContainer(names);
  }

  private profileField({ customProfileFieldConfig }: CalendarEventType) {
    const id = customProfileFieldConfig?.customFieldId;
    const fields = id === undefined ? [] : inject(AppSystemService).getUserProfileCustomFields();
    return fields.find(({ customFieldId }) => String(customFieldId) === String(id));
  }

  /** Whoever is not known yet is asked for; the calendar is drawn anew when the answer comes. */
  private personNamed(userId: string): UserWrapper | undefined {
    if (this.users.isUserInCache(userId)) return this.users.getCachedUser(userId);
    if (!this.askedFor.has(userId)) {
      this.askedFor.add(userId);
      void this.users.getUser(userId).catch(() => this.askedFor.delete(userId));
    }
    return undefined;
  }
}

/** What the profile says of a day of that person: "Birthday 5/1/1990 (34 years)". */
function noteOnDate(name: string, date: string, day: Date): string {
  const first = dayjs(date);
  if (!first.isValid()) return name;
  const years = measured(day.getFullYear() - first.year(), "year");
  return `${name} ${inject(VlDateFormatService).format(first, "l")} (${years})`;
}

/** A whole day begins at midnight wherever somebody reads it. */
export function momentOf(time: string | Date): Date {
  return typeof time === "string" ? new Date(`${time}T00:00`) : time;
}
