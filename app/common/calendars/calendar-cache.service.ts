import { appEvents } from "@/base/events/app-events";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { UserService } from "@/base/session/user.service";
import { cachedEntry } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { makeSearchable } from "@/base/utils/make-searchable";
import { CacheService } from "@/common/cache/cache.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Calendar, NewCalendar } from "./calendar";
import { CalendarDataService } from "./calendar-data.service";

/** As the back end has answered them. */
const order = cachedEntry<string[]>("calendarOrder");

/** What is stored serves the first screens. */
const REFRESH_DELAY = 20_000;
const REFRESH_PERIOD = 2 * 3_600_000;

/** The calendars that the signed-in person may read; for visitors, those of the public area. */
export class CalendarCacheService {
  private readonly data = inject(CalendarDataService);
  private readonly user = inject(UserService);
  private readonly languages = inject(VlLanguageService);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly calendars = new LiveRecords<Calendar>("calendars");
  private readonly list = new SharedLoad(async () => {
    const asked = this.calendars.ask();
    const calendars = await this.serverErrors.logged(
      "CalendarCacheService: Error loading calendars",
      this.load(),
    );
    return () => {
      this.calendars.merge(calendars, asked);
      order.value = calendars.map(({ id }) => id);
    };
  });

  constructor() {
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    const reset = () => {
      this.clear();
      this.reload();
    };
    update.onSignInAndSignOut(reset, reset);
    update.onInterval(() => this.user.signedIn() && this.reload(), REFRESH_PERIOD);
    for (const event of [
      "usertoken:calendars-have-changed",
      "tenant-properties:updated",
    ] as const) {
      appEvents.on(event, () => this.reload());
    }
    inject(CacheService).register({ name: "calendars", turn: "documents", clear: reset });
  }

  get calendarsLoadingState(): `calendars_${LoadingState}` {
    return `calendars_${this.list.state(this.getCachedCalendars().length === 0)}`;
  }

  getCachedCalendars(): Calendar[] {
    const { all } = this.calendars;
    const known = order.value ?? [];
    const others = Object.keys(all).filter((id) => !known.includes(id));
    return [...known, ...others].flatMap((id) => all[id] ?? []);
  }

  getCachedCalendar(calendarId: string): Calendar | undefined {
    return this.calendars.all[calendarId];
  }

  /** Those whose settings the person may change. */
  getCachedCalendarsWithOwnerPermission(): Calendar[] {
    return this.getCachedCalendars().filter((calendar) => this.isManagedByMe(calendar));
  }

  /** Those in which the person may write, by name. Being an administrator gives no right to that. */
  getCachedCalendarsWithAuthorPermission(): Calendar[] {
    const sortName = (calendar: Calendar) => makeSearchable(this.nameOf(calendar));
    return this.getCachedCalendars()
      .filter(({ id }) => this.mayWrite(id))
      .sort((one, other) => (sortName(one) < sortName(other) ? -1 : 1));
  }

  nameOf({ names }: Calendar): string {
    return this.languages.getLanguageContentViaContainer(names) ?? "";
  }

  mayWrite(calendarId: string): boolean {
    return this.user.isCalendarOwner(calendarId) || this.user.isCalendarAuthor(calendarId);
  }

  isManagedByMe({ id }: Calendar): boolean {
    return this.user.isCalendarOwner(id) || this.user.hasRoleAdmin();
  }

  async refreshCalendars(): Promise<Calendar[]> {
    await this.list.run();
    return this.getCachedCalendars();
  }

  /** Takes over what a change of entries has answered. */
  take(calendar: Calendar): Calendar {
    return this.calendars.take(calendar);
  }

  createCalendar(calendar: NewCalendar): Promise<Calendar> {
    return this.change("creating", this.data.createCalendar(calendar));
  }

  updateCalendar(calendar: Calendar): Promise<Calendar> {
    return this.change("updating", this.data.updateCalendar(calendar));
  }

  async deleteCalendar(calendarId: string): Promise<void> {
    await this.reported("deleting", this.data.deleteCalendar(calendarId));
    this.calendars.remove(calendarId);
    this.reload();
  }

  async markCalendarAsFavorite(calendar: Calendar): Promise<void> {
    calendar.favorite = !calendar.favorite;
    const { id, favorite } = calendar;
    try {
      const answer = this.data.markCalendarAsFavorite(id, favorite);
      this.take(await this.reported("marking", answer));
    } catch {
      calendar.favorite = !favorite;
    }
  }

  /** What people may see may have changed with it. */
  private async change(doing: string, answer: Promise<Calendar>): Promise<Calendar> {
    const calendar = this.take(await this.reported(doing, answer));
    this.reload();
    return calendar;
  }

  private async reported<T>(doing: string, answer: Promise<T>): Promise<T> {
    try {
      return await answer;
    } catch (error) {
      this.serverErrors.report(error, `CalendarCacheService: ${doing} a calendar`);
      throw error;
    }
  }

  private async load(): Promise<Calendar[]> {
    if (this.user.signedIn()) return this.data.loadCalendars();
    return BASE_CONFIG.switches.enablePublicArea ? this.data.loadPublicCalendars() : [];
  }

  private start(): void {
    if (this.getCachedCalendars().length === 0) return this.reload();
    void inject(DelayedCallsService).callWithDelayAndLowPrioWithoutSignInCheck(
      "calendars_load_calendars",
      REFRESH_DELAY,
      () => this.list.run(),
    );
  }

  /** In the background: whoever looks at the calendars sees whether it has failed. */
  private reload(): void {
    this.list.runAgain().catch(() => undefined);
  }

  private clear(): void {
    this.calendars.clear();
    this.list.drop();
    order.value = undefined;
  }
}
