import { createInList } from "@/base/requests/create-once";
import { isRefusal } from "@/base/requests/http-client";
import { SignInEnded } from "@/base/session/sign-in-ended";
import { UserService } from "@/base/session/user.service";
import { personNamed } from "@/base/storage/left-behind";
import { oneWindowAtATime } from "@/base/storage/open-windows";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { generateUuid } from "@/base/utils/generate-uuid";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { CalendarEntry, NewCalendarEntry } from "./calendar";
import { CalendarCacheService } from "./calendar-cache.service";
import { CalendarDataService } from "./calendar-data.service";
import { startDay } from "./entry-times";

/** What somebody who changes one day of a series means. */
export type Extent = "THIS_EVENT_ONLY" | "THIS_AND_ALL_FOLLOWING_EVENTS" | "ALL_EVENTS";

/** A series has to give up some of its days, as a new entry has them. */
interface Division {
  /** Whoever has made the entry. Others may have no right to finish it. */
  person: string;
  calendarId: string;
  seriesId: string;
  day: string;
  extent: Extent;
  newId?: string;
}

/** Those of which days stand there twice: the line has dropped, or the page has gone. They wait for their makers. */
const unfinished = storedEntry<Record<string, Division>>("dividedSeries", {
  outlivesSignOut: true,
});
/** In milliseconds, between the first tries to finish them. Each later one takes so much longer to come. */
const PERIOD = 10_000;
const LONGEST_PAUSE = 300_000;
/** By then, somebody may have lost the right to write there. */
const UNASKED = { isUnasked: true } as const;

/**
 * Writes the entries of calendars, and divides series. Where the line drops, no day is lost. One of which the new
 * entry got no answer may stand there twice, until somebody tries again. What fails is told here, and rejects.
 */
export class EntryWritesService {
  private readonly calendars = inject(CalendarCacheService);
  private readonly data = inject(CalendarDataService);
  private readonly user = inject(UserService);
  private lastTurn: Promise<unknown> = Promise.resolve();
  private triesInVain = 0;
  private nextTry = 0;

  constructor() {
    inject(VlUpdateService).onInterval(() => void this.finishLater(), PERIOD);
  }

  /** Each change begins with what the one before has saved: whoever drags a day twice has it once. */
  inTurn<T>(change: () => Promise<T>): Promise<T> {
    const { signInNumber } = this.user;
    const begin = () => {
      if (signInNumber !== this.user.signInNumber) throw new SignInEnded();
      return change();
    };
    const turn = this.lastTurn.then(begin, begin);
    this.lastTurn = turn;
    return turn;
  }

  async create(
    calendarId: string,
    entry: NewCalendarEntry,
    editor: object | string,
  ): Promise<CalendarEntry | undefined> {
    const creation = createInList<CalendarEntry>(
      {
        place: calendarId,
        wanted: entry,
        id: "entryId",
        known: this.entriesOf(calendarId),
        load: async () => {
          await this.calendars.refreshCalendars();
          // A series that begins with the same words and times is no such single entry.
          return this.entriesOf(calendarId).filter((one) => !one.recurring === !entry.recurring);
        },
        create: async () =>
          this.calendars.take(await this.data.addCalendarEntry(calendarId, entry)).entries,
      },
      {
        editor,
        save: async (arrived) => {
          this.calendars.take(await this.data.saveCalendarEntry(calendarId, arrived));
          return arrived;
        },
      },
    );
    return told("creating", creation);
  }

  async save(entry: CalendarEntry): Promise<void> {
    const answer = this.data.saveCalendarEntry(entry.calendarId, entry);
    this.calendars.take(await told("saving", answer));
  }

  delete(entry: CalendarEntry): Promise<void> {
    return told("deleting", this.remove(entry));
  }

  private async remove(
    { calendarId, entryId }: CalendarEntry,
    options?: { isUnasked: true },
  ): Promise<void> {
    const left = await this.data.deleteCalendarEntry(calendarId, entryId, options);
    if (left) this.calendars.take(left);
    else this.calendars.refreshCalendars().catch(() => undefined);
  }

  /**
   * The new entry comes first, so that no day is ever lost. Once it is stored, all that the person has typed is
   * saved: where the line drops then, the series gives up its days later.
   */
  async divide(
    { calendarId, entryId: seriesId }: CalendarEntry,
    day: string,
    extent: Extent,
    entry: NewCalendarEntry,
  ): Promise<void> {
    // Whoever tries again after a lost answer means the same entry, whatever it says by then.
    const { person } = this;
    const added = await this.create(calendarId, entry, `${person} ${seriesId} ${day}`);
    const id = note({ person, calendarId, seriesId, day, extent, newId: added?.entryId });
    try {
      await told("saving", this.finish(id));
    } catch (error) {
      // Either both are saved or none is.
      if (added) await this.remove(added, UNASKED).catch(() => undefined);
      throw error;
    }
    void this.finishLater();
  }

  /** For who is about to change an entry: he is to find it as it will be. */
  finishDivisions(): Promise<void> {
    return told("finishing", this.finishAll());
  }

  /** One try at a time: whoever changes something meanwhile waits for no other. */
  private async finishLater(): Promise<void> {
    if (Date.now() < this.nextTry) return;
    this.nextTry = Infinity;
    const finish = () => this.inTurn(() => this.finishAll());
    // Two windows at once would bring back days that one of them has just taken out.
    await oneWindowAtATime(unfinished.name, finish).catch(() => undefined);
    this.triesInVain = this.unfinishedIds.length > 0 ? this.triesInVain + 1 : 0;
    this.nextTry = Date.now() + Math.min((this.triesInVain - 2) * PERIOD, LONGEST_PAUSE);
  }

  private async finishAll(): Promise<void> {
    const ids = this.unfinishedIds;
    if (ids.length === 0) return;
    await this.calendars.refreshCalendars();
    const begun = Date.now();
    for (const id of ids) {
      // Where the line drops meanwhile, the others wait for the next try.
      if (Date.now() - begun < PERIOD) await this.finish(id).catch(() => undefined);
    }
  }

  /** Rejects only where that is refused. Without an answer, it is tried again. */
  private async finish(id: string): Promise<void> {
    const division = plain(unfinished.value)?.[id];
    // Another window may have finished it meanwhile, or the person has signed out.
    if (division?.person !== this.person) return;
    try {
      await this.shorten(division);
    } catch (error) {
      if (!isRefusal(error)) return;
      forget(id);
      throw error;
    }
    forget(id);
  }

  private async shorten({ calendarId, seriesId, day, extent, newId }: Division): Promise<void> {
    const entries = plain(this.entriesOf(calendarId));
    const series = entries.find(({ entryId }) => entryId === seriesId);
    // Whoever has deleted the new entry meanwhile keeps the days of the series.
    const isThere = !newId || entries.some(({ entryId }) => entryId === newId);
    if (!series?.recurring || !isThere) return;
    // Others may have moved the series since: cut off there, nothing would be left of it.
    if (extent !== "THIS_EVENT_ONLY" && startDay(series) >= day) return;
    const rest = without(day, series, extent);
    this.calendars.take(await this.data.saveCalendarEntry(calendarId, rest, UNASKED));
  }

  private get person(): string {
    return personNamed(this.user.getUserId());
  }

  private get unfinishedIds(): string[] {
    const all = Object.entries(plain(unfinished.value) ?? {});
    return all.filter(([, { person }]) => person === this.person).map(([id]) => id);
  }

  private entriesOf(calendarId: string): CalendarEntry[] {
    return this.calendars.getCachedCalendar(calendarId)?.entries ?? [];
  }
}

/** A rule ends with its last day: so that the day itself goes, it is an exception, too. */
export function without(day: string, series: CalendarEntry, extent: Extent): CalendarEntry {
  const recurringException = [...new Set([...(series.recurringException ?? []), day])];
  if (extent === "THIS_EVENT_ONLY") return { ...series, recurringException };
  const { until } = series.recurring!;
  const isOver = until && until < day;
  const recurring = { ...series.recurring!, until: isOver ? until : day };
  return { ...series, recurringException, recurring };
}

function note(division: Division): string {
  const id = generateUuid();
  unfinished.value ??= {};
  unfinished.value[id] = division;
  return id;
}

function forget(id: string): void {
  delete unfinished.value?.[id];
}

function told<T>(doing: string, answer: Promise<T>): Promise<T> {
  return inject(ServerErrorService).told(`EntryWritesService: ${doing} an entry`, answer);
}
