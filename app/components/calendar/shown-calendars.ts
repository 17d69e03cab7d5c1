import { appRouter } from "@/base/router/app-router";
import { storedEntry } from "@/base/storage/stored-entry";
import { omit } from "@/base/utils/omit";
import type { Calendar } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { Live } from "@/live";
import { inject } from "@/registry";

/** By the id of a calendar: whether the person has hidden it. */
const hidden = storedEntry<Record<string, boolean>>("filteredCalendars");

/** Whether the person has hidden the events of groups. */
const areEventsHidden = storedEntry<boolean>("hideGroupEventsInCalendar");
/** Stands for them in an address. */
const EVENTS = "group-events";

/**
 * Which calendars show. What the person chooses stays; calendars that a link or another page has opened
 * show until the person chooses again.
 */
export class ShownCalendars extends Live {
  private readonly calendars = inject(CalendarCacheService);
  private named?: string[];

  get all(): Calendar[] {
    return this.calendars.getCachedCalendars();
  }

  get shown(): Calendar[] {
    return this.all.filter((calendar) => this.isShown(calendar));
  }

  /** The one calendar that shows, where something else is left out. */
  get only(): Calendar | undefined {
    const [first, ...others] = this.shown;
    return others.length === 0 && !this.areAllShown ? first : undefined;
  }

  /** A link or another page has chosen them. */
  get areOpened(): boolean {
    return this.opened !== undefined;
  }

  get areAllShown(): boolean {
    return this.shown.length === this.all.length && this.areEventsShown;
  }

  get areEventsShown(): boolean {
    if (this.opened) return this.opened.includes(EVENTS);
    return !areEventsHidden.value || this.isChoiceGone;
  }

  isShown({ id }: Calendar): boolean {
    if (this.opened) return this.opened.includes(id);
    return !hidden.value?.[id] || this.isChoiceGone;
  }

  show(chosen: readonly Calendar[], withEvents = this.areEventsShown): void {
    const isHidden = (calendar: Calendar) => !chosen.includes(calendar);
    hidden.value = Object.fromEntries(this.all.map((each) => [each.id, isHidden(each)]));
    areEventsHidden.value = !withEvents;
    this.named = undefined;
  }

  /** Takes over what the address names. */
  readAddress(): void {
    const { path, query } = appRouter.currentRoute.value;
    const { calendarIds, navigated } = query;
    const ids = typeof calendarIds === "string" ? calendarIds.split(",") : undefined;
    // Whoever comes without naming any wants to see the own choice. Other pages say nothing of calendars.
    if (!ids && !navigated && path !== "/calendar") return;
    this.named = undefined;
    // After a reload, the address is the one that the own choice has written.
    if (navigated || calendarIds !== this.inAddress) this.named = ids;
  }

  /** Names in the address what shows, so that the address can be handed on. */
  writeAddress(): void {
    const { path, query } = appRouter.currentRoute.value;
    const calendarIds = this.inAddress;
    // Somebody may have left for another page. What a link has opened stands there already.
    if (path !== "/calendar" || this.areOpened || query.calendarIds === calendarIds) return;
    void appRouter.replace({ query: { ...omit(query, "navigated"), calendarIds } });
  }

  private get inAddress(): string | undefined {
    if (this.areAllShown) return undefined;
    const ids = this.shown.map(({ id }) => id);
    // One calendar alone is meant by itself.
    if (this.areEventsShown && ids.length !== 1) ids.push(EVENTS);
    return ids.join(",");
  }

  /** Calendars that are gone don't count. */
  private get opened(): string[] | undefined {
    const isThere = (id: string) => id === EVENTS || this.all.some((each) => each.id === id);
    return this.named?.some(isThere) ? this.named : undefined;
  }

  /** Nothing is left of what the person has chosen: then all shows. */
  private get isChoiceGone(): boolean {
    const { value: isHidden = {} } = hidden;
    const hasChosen = Object.values(isHidden).includes(false);
    const isLeft = !areEventsHidden.value || this.all.some(({ id }) => !isHidden[id]);
    return hasChosen && !isLeft && this.all.length > 0;
  }
}
