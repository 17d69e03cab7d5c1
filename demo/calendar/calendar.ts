/*
 * Serves calendars as shared records and adds to each the days that stand in people's profiles.
 * Storing and rights come from the base class; here only what goes in and what comes out is
 * adjusted. The added days are worked out for every answer and not stored, so a changed profile
 * shows at once.
 */
import type { Calendar, CalendarEntry } from "../../app/common/calendars/calendar";
import { ofWorld } from "../of-world";
import type { Service } from "../server";
import { type Kept, serve, SharedRecords } from "../shared-records";
import type { DemoUser } from "../user/users";
import { firstCalendars } from "./first-calendars";

const DAY = 24 * 3_600_000;

class Calendars extends SharedRecords<CalendarEntry, Calendar> {
  override putEntry(calendarId: string, entry: CalendarEntry, user: DemoUser): Calendar {
    // The id of the calendar that is written to wins over one in the entry.
    return super.putEntry(calendarId, { ...entry, calendarId }, user);
  }

  protected override recordFor(user: DemoUser, kept: Kept<Calendar>): Calendar {
    const calendar = super.recordFor(user, kept);
    const days = daysOf(this.world.usersOf(user.tenantKey), calendar);
    return { ...calendar, entries: [...calendar.entries, ...days] };
  }
}

/** The birthdays and other days that stand in profiles, where the calendar shows them. */
function daysOf(users: DemoUser[], { id: calendarId, types }: Calendar): CalendarEntry[] {
  return types.flatMap(({ typeId = "", customProfileFieldConfig: shown }) => {
    // Only types tied to a profile field bring days of their own.
    if (!shown) return [];
    return users.flatMap((user) => {
      const start = Date.parse(user[`custom${shown.customFieldId}`] ?? "");
      // Profiles without a readable date are left out.
      if (Number.isNaN(start)) return [];
      return {
        entryId: `${typeId}-${user.id}`,
        calendarId,
        typeId,
        isAllDay: true,
        start: new Date(start).toISOString(),
        end: new Date(start + DAY).toISOString(),
        recurring: shown.recurrence,
        names: {},
        targetUserId: user.id,
      };
    });
  });
}

export const calendarsOf = ofWorld(
  (world) =>
    new Calendars(world, firstCalendars(world), { reader: "CAR", author: "CAA", owner: "CAO" }),
);

/** The calendars of the content service. */
export const calendar: Service = (app, world) => serve(app, "/calendar", calendarsOf(world));
