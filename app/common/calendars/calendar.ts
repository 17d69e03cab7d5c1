import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { ThingType } from "@/common/access/shared-settings";
import type { Recurrence } from "@/common/recurrence/series";
import type { Restriction } from "@/common/users/restriction";

export interface Calendar {
  id: string;
  names: LanguageContainer;
  /** There is at least one. */
  types: CalendarEventType[];
  entries: CalendarEntry[];
  readerRestriction: Restriction;
  /** May write entries, too. */
  authorRestriction: Restriction;
  /** May also change and delete the calendar. */
  ownerRestriction: Restriction;
  activeInInternalArea: boolean;
  activeInPublicArea: boolean;
  favorite: boolean;
}

export interface CalendarEventType extends ThingType {
  /** The type shows a date of the people's profiles. Its entries come from the back end. */
  customProfileFieldConfig?: { customFieldId?: number; recurrence: Recurrence };
}

/** The types that people can choose. Entries of the others come from profiles. */
export const ownTypesOf = ({ types }: Pick<Calendar, "types">) =>
  types.filter(({ customProfileFieldConfig }) => !customProfileFieldConfig);

export interface CalendarEntry {
  entryId: string;
  calendarId: string;
  typeId: string;
  isAllDay: boolean;
  /** Instants in UTC. Whole days go from midnight in UTC to midnight after the last of them. */
  start: string;
  end: string;
  recurring?: Recurrence;
  /** The days on which the series has no occurrence, "YYYY-MM-DD". */
  recurringException?: string[];
  recurringExceptionRule?: Recurrence;
  names: LanguageContainer;
  descriptions?: LanguageContainer;
  locations?: LanguageContainer;
  /** The person whose day it is. */
  targetUserId?: string;
}

export type NewCalendar = Omit<Calendar, "id" | "entries" | "favorite">;
export type NewCalendarEntry = Pick<
  CalendarEntry,
  "typeId" | "isAllDay" | "start" | "end" | "recurring" | "names" | "descriptions" | "locations"
>;
