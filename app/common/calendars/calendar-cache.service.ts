/*
 * Gives the app its calendars out of one CompanyRecords, and adds what is particular to calendars:
 * who may write, who may manage, and the name in the person's language. Reads answer at once from
 * what is cached. Changes go to CalendarDataService first; `changed` tells the person of a
 * failure, and the cache takes over the answer only after that. Creating, updating and deleting
 * then end with a reload in the background.
 */
import { sortedByName } from "@/base/language/sort-names";
import { VlLanguageService } from "@/base/language/vl-language.service";
import type { LoadingState } from "@/base/records/shared-load";
import { savedRecord } from "@/base/requests/saved-record";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { CompanyRecords } from "@/common/cache/company-records";
import { inject } from "@/registry";
import { type Calendar, type NewCalendar, ownTypesOf } from "./calendar";
import { CalendarDataService } from "./calendar-data.service";

const REFRESH_PERIOD = 2 * 3_600_000;

/** The calendars that the signed-in person may read; for visitors, those of the public area. */
export class CalendarCacheService {
  private readonly data = inject(CalendarDataService);
  private readonly user = inject(UserService);
  private readonly languages = inject(VlLanguageService);
  private readonly company = inject(TenantConfigurationService);
  private readonly calendars = new CompanyRecords<Calendar>("calendars", {
    load: () => this.data.loadCalendars(),
    loadPublic: () => this.data.loadPublicCalendars(),
    loadAll: () => this.data.loadCalendarsForAdminRealm(),
    // A function, because CompanyRecords watches its result: when `calendarEnabled` changes, the
    // list is loaded again, and while it is false that load gives an empty list without asking the
    // back end.
    isIncluded: () => Boolean(this.company.getTenantProperties().calendarEnabled),
  });

  constructor() {
    // `signedIn` is read at each tick, so one registration serves all later sign-ins, and visitors
    // cause no periodic load.
    inject(VlUpdateService).onInterval(
      () => this.user.signedIn() && this.calendars.reload(),
      REFRESH_PERIOD,
    );
  }

  get calendarsLoadingState(): `calendars_${LoadingState}` {
    return `calendars_${this.calendars.loadingState}`;
  }

  getCachedCalendars(): Calendar[] {
    return this.calendars.all;
  }

  getCachedCalendar(calendarId: string): Calendar | undefined {
    return this.calendars.get(calendarId);
  }

  /** Those whose settings the person may change. */
  getCachedCalendarsWithOwnerPermission(): Calendar[] {
    return this.getCachedCalendars().filter((calendar) => this.isManagedByMe(calendar));
  }

  /** Those in which the person may write entries, by name. Being an administrator gives no right to that. */
  getCachedCalendarsWithAuthorPermission(): Calendar[] {
    const writable = this.getCachedCalendars().filter(
      (calendar) => this.mayWrite(calendar.id) && ownTypesOf(calendar).length > 0,
    );
    return sortedByName(writable, (calendar) => this.nameOf(calendar));
  }

  nameOf({ names }: Calendar): string {
    return this.languages.getLanguageContentViaContainer(names) ?? "";
  }

  mayWrite(calendarId: string): boolean {
    return this.user.isCalendarOwner(calendarId) || this.user.isCalendarAuthor(calendarId);
  }

  isManagedByMe({ id }: Calendar): boolean {
    // Administrators count here, while `mayWrite` asks only for owners and authors.
    return this.user.isCalendarOwner(id) || this.user.hasRoleAdmin();
  }

  refreshCalendars(): Promise<Calendar[]> {
    return this.calendars.refresh();
  }

  loadCalendarsForAdminRealm(): Promise<Calendar[]> {
    return this.calendars.loadAll();
  }

  loadPresent(calendarId: string): Promise<Calendar | undefined> {
    return this.calendars.loadPresent(calendarId);
  }

  /** Takes over what a change of entries has answered. */
  take(calendar: Calendar): Calendar {
    return this.calendars.take(calendar);
  }

  async createCalendar(calendar: NewCalendar): Promise<Calendar> {
    const create = () => savedRecord(this.data.createCalendar(calendar), "id");
    const answer = this.calendars.createOnce(calendar, create);
    // `createOnce` may answer a calendar that exists already instead of creating one, so `take`
    // has to cope with a known id as well as a new one.
    const created = this.take(await this.calendars.changed("creating a calendar", answer));
    // Not awaited: `reload` swallows its own failure, and the caller has the new calendar without
    // waiting for the whole list.
    this.calendars.reload();
    return created;
  }

  /** What people may see may have changed with it. */
  async updateCalendar(calendar: Calendar): Promise<void> {
    const answer = this.data.updateCalendar(calendar);
    // `follow` and not `take`: an administrator may update a calendar that is not in this cache,
    // and it must not appear there through that.
    this.calendars.follow(await this.calendars.changed("updating a calendar", answer));
    this.calendars.reload();
  }

  async deleteCalendar(calendarId: string): Promise<void> {
    // Awaited before the removal, so a refused deletion throws here and the calendar stays in the
    // cache.
    await this.calendars.changed("deleting a calendar", this.data.deleteCalendar(calendarId));
    this.calendars.remove(calendarId);
    this.calendars.reload();
  }

  markCalendarAsFavorite(calendar: Calendar): Promise<void> {
    return this.calendars.toggleFavorite(calendar, (isFavorite) =>
      this.data.markCalendarAsFavorite(calendar.id, isFavorite),
    );
  }
}
