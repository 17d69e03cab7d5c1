/*
 * Turns calendar operations into HTTP requests below one shared root and hands back the client's
 * promise as it is. No state is kept between calls and no error is caught, so a rejected request
 * reaches the caller, who also has to take over the calendar that comes back.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { inject } from "@/registry";
import type { Calendar, CalendarEntry, NewCalendar, NewCalendarEntry } from "./calendar";

/**
 * No slash is put before "calendar", so the base address has to end with one.
 */
const ROOT = `${BaseUrl.content}calendar`;

/** The calls of the content service for calendars. Changes of entries answer the whole calendar. */
export class CalendarDataService {
  private readonly http = inject(HttpClient);

  loadCalendars(): Promise<Calendar[]> {
    return this.http.get(ROOT, { isLarge: true });
  }

  loadPublicCalendars(): Promise<Calendar[]> {
    return this.http.get(`${ROOT}/public`);
  }

  /** All of the company. */
  loadCalendarsForAdminRealm(): Promise<Calendar[]> {
    return this.http.get(`${ROOT}/admin`);
  }

  createCalendar(calendar: NewCalendar): Promise<Calendar> {
    return this.http.post(ROOT, calendar);
  }

  updateCalendar(calendar: Calendar): Promise<Calendar> {
    return this.http.put(path`${ROOT}/${calendar.id}`, calendar);
  }

  deleteCalendar(calendarId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}/${calendarId}`);
  }

  /**
   * Sends the wanted state instead of a toggle, so repeating the call asks for the same result.
   */
  markCalendarAsFavorite(calendarId: string, favorite: boolean): Promise<Calendar> {
    return this.http.put(path`${ROOT}/${calendarId}/favorite`, { favorite });
  }

  addCalendarEntry(calendarId: string, entry: NewCalendarEntry): Promise<Calendar> {
    return this.http.post(path`${ROOT}/${calendarId}/entry`, entry);
  }

  /**
   * The entry names itself in the address, but its calendar has to be given separately.
   */
  saveCalendarEntry(
    calendarId: string,
    entry: CalendarEntry,
    options?: { isUnasked: true },
  ): Promise<Calendar> {
    return this.http.put(path`${ROOT}/${calendarId}/entry/${entry.entryId}`, entry, options);
  }

  /**
   * The answer may be undefined, so check it before using it as the new calendar.
   */
  deleteCalendarEntry(
    calendarId: string,
    entryId: string,
    options?: { isUnasked: true },
  ): Promise<Calendar | undefined> {
    return this.http.delete(path`${ROOT}/${calendarId}/entry/${entryId}`, options);
  }
}
