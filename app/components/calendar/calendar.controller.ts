import dayjs from "dayjs";
import { computed, type ComputedRef, markRaw } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { appRouter, onPageChange } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { makeSearchable } from "@/base/utils/make-searchable";
import { printPageOrModal } from "@/base/utils/print";
import { untilIdle } from "@/base/utils/until-idle";
import type { Calendar } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { CalendarChangesService } from "@/common/calendars/calendar-changes.service";
import {
  CalendarEntriesService,
  type EntryItem,
  momentOf,
} from "@/common/calendars/calendar-entries.service";
import { movedTo, occurrencesOf, spanOf } from "@/common/calendars/entry-times";
import { type EventItem, eventItems } from "@/common/group-events/event-items";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { Config } from "@/config";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import {
  addDays,
  byTime,
  type CalendarView,
  CALENDAR_VIEWS,
  periodOf,
  stepFrom,
  touches,
} from "@/ui/calendar/days";
import { toDate } from "@/ui/date/server-date";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { CalendarPanels } from "./calendar-panels";
import { ShownCalendars } from "./shown-calendars";

/** In days. */
const A_YEAR = 366;

/** A date of a calendar, or one of a group. */
export type ShownItem = EntryItem | EventItem;

/** The calendars of the company, and the dates of the person's groups, all in one. */
export class CalendarController extends Controller {
  private readonly calendars = inject(CalendarCacheService);
  private readonly changes = inject(CalendarChangesService);
  private readonly entries = inject(CalendarEntriesService);
  private readonly dialogs = inject(VlModalService);

  readonly shown = new ShownCalendars();
  readonly panels = new CalendarPanels();
  readonly isPublic = !inject(UserService).signedIn();
  view: CalendarView = viewInAddress();
  date = new Date();
  isRefreshing = false;
  /** Of the pages that the person may see next, by their first and last moment. */
  private readonly itemsOfPages = markRaw(new Map<string, ComputedRef<ShownItem[]>>());
  /** The entry that a link has named, until it is there. */
  private wantedEntryId?: string;
  /** Without one, the next day of the entry is meant. */
  private wantedDay?: Date;

  constructor() {
    super();
    this.untilEnd(appEvents.on("calendar:change-calendar", () => this.readAddress()));
    // The way back may lead from one calendar to another.
    this.untilEnd(onPageChange(() => this.shown.readAddress()));
  }

  override beforeEnter(): void {
    this.calendars
      .refreshCalendars()
      .catch(() => undefined)
      .finally(() => this.showWantedEntry());
  }

  override entered(): void {
    this.readAddress();
    void this.workAhead();
  }

  get state() {
    return this.calendars.calendarsLoadingState;
  }

  get items(): ShownItem[] {
    return this.itemsOfPage(this.date).value;
  }

  /** Whoever turns the page need not wait until the next one is worked out. A year takes too long for that. */
  async workAhead(): Promise<void> {
    const { date, view } = this;
    if (!this.isVisited) return;
    const isLong = view === "year" || view === "agenda";
    const around = isLong ? [] : [stepFrom(view, date, 1), stepFrom(view, date, -1)];
    const pages = [date, ...around].map((day) => this.itemsOfPage(day));
    for (const [key, page] of this.itemsOfPages) {
      if (!pages.includes(page)) this.itemsOfPages.delete(key);
    }
    for (const page of pages) {
      await untilIdle();
      if (date !== this.date) return;
      void page.value;
    }
  }

  get itemsOfOpenDay(): ShownItem[] {
    const { day } = this.panels;
    return day ? this.itemsBetween(...periodOf("day", day)).sort(byTime) : [];
  }

  /** In the titles of the last, this and the next year. What comes next stands first, then what was last. */
  search(text: string): ShownItem[] {
    const year = new Date().getFullYear();
    const [from, to] = [new Date(year - 1, 0, 1), new Date(year + 2, 0, 1)];
    const searched = makeSearchable(text);
    const events = this.eventsBetween(from, to);
    const found = [
      ...this.entries.search(this.shown.shown, text, from, to),
      ...events.filter(({ title }) => makeSearchable(title).includes(searched)),
    ].sort((one, other) => one.start.getTime() - other.start.getTime());
    const now = new Date();
    const isOver = ({ end }: ShownItem) => end < now;
    return [...found.filter((item) => !isOver(item)), ...found.filter(isOver).reverse()];
  }

  /** Offered where people see what they add: not among opened calendars that only others write. */
  get mayAdd(): boolean {
    const { areOpened } = this.shown;
    return this.writable.some((calendar) => !areOpened || this.shown.isShown(calendar));
  }

  get managed(): Calendar[] {
    return this.isPublic ? [] : this.calendars.getCachedCalendarsWithOwnerPermission();
  }

  setView(view: CalendarView): void {
    this.view = view;
    const { query } = appRouter.currentRoute.value;
    void appRouter.replace({ query: { ...query, type: view } });
  }

  addEvent(selectedDate = addDays(this.date, 0)): void {
    this.panels.close();
    if (this.writable.length === 0) {
      void inject(VlPopupService).alert(
        t("calendar.popup.title.no_permission_to_add_an_event"),
        t("calendar.popup.body.no_permission_to_add_an_event"),
        t("common.button.ok_got_it"),
      );
      return;
    }
    // Where others write what shows, the entry comes where the last one did.
    const calendarId = this.writable.find(({ id }) => id === this.shown.only?.id)?.id;
    void this.dialogs.showAddOrEditCalendarEvent({ calendarId, selectedDate });
  }

  /** Beside the calendar, unless there is more to it than fits there. */
  look(item: ShownItem, control?: Element): void {
    if ("event" in item) this.showEvent(item);
    else this.panels.open(control, { item });
  }

  /** A person's day leads to the person; whoever may not write reads on in the card. */
  open(item: ShownItem, control?: Element): void {
    if ("event" in item) this.showEvent(item);
    else if (item.person) this.showPerson(item.person);
    else if (item.editable) this.edit(item);
    else this.panels.open(control, { item });
  }

  showEvent({ event: { groupId, id: eventId } }: EventItem): void {
    this.panels.close();
    void this.dialogs.showEventDetails({ groupId, eventId, showJumpToGroupButton: true });
  }

  showPerson({ user }: UserWrapper): void {
    this.panels.close();
    void this.dialogs.showUserProfile({ userId: user.id });
  }

  edit(item: ShownItem): void {
    if (!item.editable || "event" in item) return;
    const { entry, occurrence } = item;
    this.panels.close();
    const { calendarId, entryId } = entry;
    void this.dialogs.showAddOrEditCalendarEvent({ calendarId, entryId, occurrence });
  }

  async move(item: ShownItem, start: Date): Promise<void> {
    if ("event" in item) return;
    const { entry, occurrence } = item;
    const moved = { ...entry, ...movedTo(entry, occurrence, start) };
    // What fails is told there, and the entry is drawn where it was.
    await this.changes
      .saveCalendarEntry(moved, entry, occurrence, { isDragged: true })
      .catch(() => undefined);
  }

  /** By the keyboard, so many days on. The card of the entry stays open for the next step. */
  async moveByDays(item: EntryItem, days: number): Promise<void> {
    if (!item.editable) return;
    const start = addDays(item.start, days);
    start.setHours(item.start.getHours(), item.start.getMinutes());
    await this.move(item, start);
    const moved = this.entries
      .itemsBetween(this.shown.shown, ...periodOf("day", start))
      .find(({ key }) => key === item.key);
    if (!moved) return this.panels.close();
    this.panels.item = moved;
    this.date = moved.start;
  }

  async remove({ entry, occurrence, editable }: EntryItem): Promise<void> {
    if (!editable) return;
    this.panels.close();
    await this.changes.deleteEvent(entry, occurrence).catch(() => undefined);
  }

  async refresh(): Promise<void> {
    this.panels.close();
    this.isRefreshing = true;
    await this.calendars.refreshCalendars().catch(() => undefined);
    this.isRefreshing = false;
  }

  subscribe(): void {
    this.panels.close();
    void this.dialogs.showSubscribeToEvents({ showForPublicArea: this.isPublic });
  }

  print(): void {
    this.panels.close();
    printPageOrModal();
  }

  /** One calendar is edited at once; of several, the person chooses. */
  async editCalendar(event: Event): Promise<void> {
    const { only } = this.shown;
    const chosen = only ?? (await this.chooseCalendar(event));
    if (chosen && this.calendars.isManagedByMe(chosen)) {
      void this.dialogs.showAddOrEditCalendar({ calendar: chosen });
    }
  }

  private chooseCalendar(event: Event): Promise<Calendar | undefined> {
    const title = t("add-or-edit-calendar.navbar.label.edit_calendar");
    const buttons = this.managed.map((calendar) => ({
      text: this.calendars.nameOf(calendar),
      onTap: () => calendar,
    }));
    return inject(VlActionSheetService).show({ title, buttons, position: "down" }, event);
  }

  private get writable(): Calendar[] {
    return this.calendars.getCachedCalendarsWithAuthorPermission();
  }

  private itemsBetween(from: Date, to: Date): ShownItem[] {
    const entries = this.entries.itemsBetween(this.shown.shown, from, to);
    return [...entries, ...this.eventsBetween(from, to)];
  }

  private eventsBetween(from: Date, to: Date): EventItem[] {
    const events = this.shown.areEventsShown && !this.isPublic ? eventItems() : [];
    return events.filter((item) => touches(item, from, to));
  }

  private readAddress(): void {
    this.shown.readAddress();
    const { entryId, day } = appRouter.currentRoute.value.query;
    this.wantedEntryId = typeof entryId === "string" ? entryId : undefined;
    const isDay = /^\d{4}-\d\d-\d\d$/.test(String(day));
    this.wantedDay = isDay ? dayjs(String(day)).toDate() : undefined;
    this.showWantedEntry();
  }

  /** It may be newer than what is stored here of the calendars. */
  private showWantedEntry(): void {
    if (!this.wantedEntryId || !this.isVisited) return;
    for (const calendar of this.shown.all) {
      const entry = calendar.entries.find(({ entryId }) => entryId === this.wantedEntryId);
      if (!entry) continue;
      this.wantedEntryId = undefined;
      const from = this.wantedDay ?? addDays(new Date(), 0);
      const [next] = occurrencesOf(entry, from, addDays(from, A_YEAR));
      this.date = this.wantedDay ?? (next ? momentOf(next.start) : toDate(spanOf(entry).start));
      const [item] = this.entries.itemsBetween(
        [{ ...calendar, entries: [entry] }],
        ...periodOf("day", this.date),
      );
      if (item) this.panels.open(undefined, { item });
      return;
    }
  }

  private itemsOfPage(date: Date): ComputedRef<ShownItem[]> {
    const [from, to] = this.periodAround(date);
    const key = `${Number(from)}-${Number(to)}`;
    const known = this.itemsOfPages.get(key);
    if (known) return known;
    const items = computed(() => this.itemsBetween(from, to));
    this.itemsOfPages.set(key, items);
    return items;
  }

  /** On small screens, a list goes on below the week. */
  private periodAround(date: Date): [Date, Date] {
    const isWeekWithList = this.view === "week" && Config.ScreenDimensions.width <= 768;
    return periodOf(isWeekWithList ? "month" : this.view, date);
  }
}

function viewInAddress(): CalendarView {
  const { type } = appRouter.currentRoute.value.query;
  const view = CALENDAR_VIEWS.find((each) => each === type);
  if (type && !view) vlRemoteLogger.error(`CalendarController: Unknown calendar view ${type}`);
  return view ?? "month";
}
