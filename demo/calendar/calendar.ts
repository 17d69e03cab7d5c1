import type { Calendar, CalendarEntry } from "../../app/common/calendars/calendar";
import { ofWorld } from "../of-world";
import type { Service } from "../server";
import { serve, SharedRecords } from "../shared-records";
import type { DemoUser } from "../user/users";
import { firstCalendars } from "./first-calendars";

class Calendars extends SharedRecords<CalendarEntry, Calendar> {
  override putEntry(calendarId: string, entry: CalendarEntry, user: DemoUser): Calendar {
    return super.putEntry(calendarId, { ...entry, calendarId }, user);
  }
}

export const calendarsOf = ofWorld(
  (world) =>
    new Calendars(world, firstCalendars(world), { reader: "CAR", author: "CAA", owner: "CAO" }),
);

/** The calendars of the content service. */
export const calendar: Service = (app, world) => serve(app, "/calendar", calendarsOf(world));
