/*
 * Holds the calendars of all companies in one list and answers who may see, write and manage them.
 * Lookups for a person go by id and company together, so a calendar of another company is as good
 * as absent. Changes replace the calendar in its kept record instead of altering it, and people
 * get a copy with their own favorite mark. The changing methods check no rights; mayManage and
 * mayWrite tell them beforehand.
 */
import type { Calendar, CalendarEntry } from "../../app/common/calendars/calendar";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { firstCalendars } from "./first-calendars";

export const calendarsOf = ofWorld((world) => new Calendars(world));

interface KeptCalendar {
  tenantKey: string;
  calendar: Calendar;
  /** The ids of those who have marked it. */
  favoriteOf: Set<string>;
}

/** The calendars of all companies, and who may do what in them. */
export class Calendars {
  private kept: KeptCalendar[];
  /**
   * Shared by calendars, types and entries, so no number is given twice, whatever the prefix.
   */
  private count = 0;

  constructor(private readonly world: World) {
    // Can already use newId, although that stands at the end of the class: fields are set before
    // the body of the constructor runs.
    this.kept = firstCalendars(world, () => this.newId("e")).map((calendar) => ({
      tenantKey: "corvane",
      calendar,
      favoriteOf: new Set(),
    }));
  }

  /**
   * Being an admin opens nothing here: the calendar must be active inside the company, and one of
   * its three restrictions must reach the person.
   */
  of(user: DemoUser): Calendar[] {
    return this.kept
      .filter(({ calendar }) => calendar.activeInInternalArea && this.mayRead(calendar, user))
      .filter(({ tenantKey }) => tenantKey === user.tenantKey)
      .map((kept) => recordFor(user, kept));
  }

  /**
   * Without a favorite mark, as no person is asking.
   */
  publicOf(company: string): Calendar[] {
    return this.kept
      .filter(({ tenantKey, calendar }) => tenantKey === company && calendar.activeInPublicArea)
      .map(({ calendar }) => calendar);
  }

  /**
   * For managing: inactive calendars and those that the admin may not read are included.
   */
  all(admin: DemoUser): Calendar[] {
    return this.kept
      .filter(({ tenantKey }) => tenantKey === admin.tenantKey)
      .map((kept) => recordFor(admin, kept));
  }

  /** As the token says it. */
  rightsOf(user: DemoUser): string[] {
    // Authors and owners may read, too, so each calendar here gives CAR. An owner of c7 who is not
    // among its authors gets CAR#c7 and CAO#c7.
    return this.of(user).flatMap(({ id, ownerRestriction, authorRestriction }) => [
      `CAR#${id}`,
      ...(reaches(this.world, authorRestriction, user) ? [`CAA#${id}`] : []),
      ...(reaches(this.world, ownerRestriction, user) ? [`CAO#${id}`] : []),
    ]);
  }

  mayManage(id: string, user: DemoUser): boolean {
    const calendar = this.find(id, user)?.calendar;
    // Admins may manage each calendar of their company, but mayWrite gives them nothing for being
    // admins.
    return Boolean(
      calendar && (user.admin || reaches(this.world, calendar.ownerRestriction, user)),
    );
  }

  mayWrite(id: string, user: DemoUser): boolean {
    const calendar = this.find(id, user)?.calendar;
    if (!calendar) return false;
    const { ownerRestriction, authorRestriction } = calendar;
    return [ownerRestriction, authorRestriction].some((one) => reaches(this.world, one, user));
  }

  create(calendar: Calendar, { tenantKey }: DemoUser): Calendar {
    // An id or entries that come along are overwritten: a new calendar starts empty.
    const created = { ...this.withTypeIds(calendar), id: this.newId("c"), entries: [] };
    this.kept.push({ tenantKey, calendar: created, favoriteOf: new Set() });
    return created;
  }

  /** The entries stay: the app may know them as they were an hour ago. */
  update(id: string, changed: Calendar, user: DemoUser): Calendar {
    // The calendar must exist in the company of the user; otherwise the next line throws.
    const kept = this.find(id, user)!;
    kept.calendar = { ...this.withTypeIds(changed), id, entries: kept.calendar.entries };
    return recordFor(user, kept);
  }

  delete(id: string): object {
    this.kept = this.kept.filter(({ calendar }) => calendar.id !== id);
    return {};
  }

  /**
   * Marking twice changes nothing, as the ids are a set. An unknown calendar gives undefined.
   */
  mark(id: string, user: DemoUser, favorite: boolean): Calendar | undefined {
    const kept = this.find(id, user);
    if (favorite) kept?.favoriteOf.add(user.id);
    else kept?.favoriteOf.delete(user.id);
    return kept && recordFor(user, kept);
  }

  addEntry(id: string, entry: CalendarEntry, user: DemoUser): Calendar {
    // The new id comes last and so replaces any that the app has sent.
    const added = { ...entry, calendarId: id, entryId: this.newId("e") };
    return this.changeEntries(id, user, (entries) => [...entries, added]);
  }

  changeEntry(id: string, entry: CalendarEntry, user: DemoUser): Calendar {
    return this.changeEntries(id, user, (entries) =>
      entries.map((other) => (other.entryId === entry.entryId ? entry : other)),
    );
  }

  deleteEntry(id: string, entryId: string, user: DemoUser): Calendar {
    return this.changeEntries(id, user, (entries) =>
      entries.filter((entry) => entry.entryId !== entryId),
    );
  }

  private changeEntries(
    id: string,
    user: DemoUser,
    change: (entries: CalendarEntry[]) => CalendarEntry[],
  ): Calendar {
    const kept = this.find(id, user)!;
    // A new object and a new list, so calendars handed out earlier keep the entries they had.
    kept.calendar = { ...kept.calendar, entries: change(kept.calendar.entries) };
    return recordFor(user, kept);
  }

  private find(id: string, { tenantKey }: DemoUser): KeptCalendar | undefined {
    return this.kept.find((kept) => kept.calendar.id === id && kept.tenantKey === tenantKey);
  }

  private mayRead(calendar: Calendar, user: DemoUser): boolean {
    const { readerRestriction, authorRestriction, ownerRestriction } = calendar;
    return [readerRestriction, authorRestriction, ownerRestriction].some((restriction) =>
      reaches(this.world, restriction, user),
    );
  }

  private withTypeIds(calendar: Calendar): Calendar {
    // A type that is new comes with a tempId, which is dropped, and gets a lasting id. Known types
    // keep theirs, so entries that name them still fit.
    const types = calendar.types.map(({ tempId: _tempId, ...type }) => ({
      ...type,
      typeId: type.typeId ?? this.newId("t"),
    }));
    return { ...calendar, types };
  }

  /**
   * Counts on across prefixes: e1, e2 and then c3.
   */
  private newId = (prefix: string) => `${prefix}${++this.count}`;
}

function recordFor(user: DemoUser, { calendar, favoriteOf }: KeptCalendar): Calendar {
  // The mark is worked out for the one who asks; who else has marked the calendar is not told.
  return { ...calendar, favorite: favoriteOf.has(user.id) };
}
