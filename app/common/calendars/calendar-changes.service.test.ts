/*
 * Runs CalendarChangesService against a back end held in memory. The variable `calendar` is what
 * that back end has stored, `sent` lists the writes in their order, and `adding` and `saving`
 * decide whether a write succeeds, gets lost or is refused. A typical test sets the answer of the
 * popup through `choice`, moves or deletes an occurrence of SERIES, and compares `daysShown`,
 * which works out the days from the stored entries. `beforeEach` sets the calendar, the fates and
 * the person anew, so a test changes them only in its own body. Later tries run on fake timers
 * that the test moves on by hand.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { SignInEnded } from "@/base/session/sign-in-ended";
import { UserService } from "@/base/session/user.service";
import { dropWritten } from "@/base/storage/left-behind";
import { vlStorage } from "@/base/storage/vl-storage";
import { wait } from "@/base/utils/wait";
import { firstDayOf, type Recurrence } from "@/common/recurrence/series";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { Calendar, CalendarEntry } from "./calendar";
import { CalendarCacheService } from "./calendar-cache.service";
import { CalendarChangesService } from "./calendar-changes.service";
import { CalendarDataService } from "./calendar-data.service";
import { movedTo, occurrencesOf } from "./entry-times";

/** Tuesdays at 18:00 in Berlin. The clocks go forward on March 29. */
const SERIES: CalendarEntry = {
  entryId: "e1",
  calendarId: "c1",
  typeId: "t1",
  isAllDay: false,
  start: "2026-03-03T17:00:00.000Z",
  end: "2026-03-03T18:00:00.000Z",
  recurring: { repeat: "weekly", weekDays: "TU", interval: 1, until: "2026-06-30" },
  names: { en: "Training" },
};

/**
 * Replaced as a whole and never altered in place. A test that assigns it plays somebody else who
 * has saved in the meantime, while SERIES remains what this window has seen.
 */
let calendar: Calendar;
let sent: [call: string, entry: Partial<CalendarEntry>][];
/** What becomes of a new entry, and of one that is saved. */
type Fate = "sound" | "request lost" | "answer lost" | "refuses";
let adding: Fate;
let saving: Fate;
let person: string;
let signInNumber: number;
const choice = vi.fn<() => string | undefined>();
const gone = vi.fn(async () => {});

beforeEach(() => {
  calendar = { id: "c1", entries: [SERIES] } as Calendar;
  sent = [];
  adding = saving = "sound";
  const answer = (entries: CalendarEntry[], fate: Fate = "sound") => {
    // Nothing is stored here: only `take` of the cache below assigns `calendar`. A successful
    // write therefore shows in `daysShown` once the service has handed its answer on.
    if (fate === "sound") return Promise.resolve({ ...calendar, entries });
    // The write has happened, yet the caller gets the same NO_ANSWER failure as for a lost
    // request. The service can't tell the two apart by the error and has to look at the calendar
    // again.
    if (fate === "answer lost") calendar = { ...calendar, entries };
    const status = fate === "refuses" ? 400 : NO_ANSWER;
    return Promise.reject(new RequestFailure(status, "", {}, { method: "PUT", url: "" }));
  };
  provide(CalendarDataService, {
    addCalendarEntry: (_id, entry) => {
      sent.push(["add", entry]);
      // `sent` already holds this call, so the first write of a test gets "new1". The list only
      // grows within a test, which keeps the ids distinct.
      const added = { ...entry, entryId: `new${sent.length}`, calendarId: "c1" };
      return answer([...calendar.entries, added], adding);
    },
    saveCalendarEntry: (_id, entry) => {
      sent.push(["save", entry]);
      // Replaces by id. Saving an entry that is no longer there leaves the list as it is and still
      // counts as a success.
      const entries = calendar.entries.map((old) => (old.entryId === entry.entryId ? entry : old));
      return answer(entries, saving);
    },
    deleteCalendarEntry: (_id, entryId) => {
      sent.push(["delete", { entryId }]);
      // Takes no fate, so a deletion succeeds whatever `adding` and `saving` say.
      return answer(calendar.entries.filter((entry) => entry.entryId !== entryId));
    },
  });
  provide(CalendarCacheService, {
    loadPresent: async () => calendar,
    getCachedCalendar: () => calendar,
    refreshCalendars: async () => [calendar],
    take: (answered) => (calendar = answered),
  });
  // `show` gives whatever `choice` returns, and undefined means that the person has chosen
  // nothing. The question before a deletion is answered with yes.
  provide(VlPopupService, {
    show: (() => Promise.resolve(choice())) as never,
    confirmDelete: (() => Promise.resolve(true)) as never,
  });
  provide(NotificationFactory, { showWithSpinner() {}, success() {}, hide() {}, gone });
  gone.mockClear();
  person = "ada";
  signInNumber = 1;
  provide(UserService, {
    signedIn: () => true,
    getUserId: () => person,
    // A getter, because one test raises the number in the middle of a change; a plain property
    // would stay at 1.
    get signInNumber() {
      return signInNumber;
    },
  });
  // Hands the promise through, so a failed request reaches the test as a rejection.
  provide(ServerErrorService, { told: (_text, answer) => answer });
});

/**
 * Taken from SERIES and not from `calendar`, so it is the day as the person saw it, even where the
 * stored series has changed since. The day has to be a Tuesday of the series, or there is none to
 * find.
 */
const occurrence = (day: string) =>
  occurrencesOf(SERIES, new Date("2026-03-01"), new Date("2026-07-01")).find(
    (each) => each.day === day,
  )!;
/**
 * SERIES alone gives seven days here, 03-03 to 04-14. Days that stand twice are kept twice, so
 * that a test notices a series that has not given up its day.
 */
const daysShown = () =>
  calendar.entries
    .flatMap((entry) => occurrencesOf(entry, new Date("2026-03-01"), new Date("2026-04-15")))
    .map(({ day }) => day.slice(5))
    .sort();

/** As somebody who drags it to another day. */
function move(from: string, to: Date) {
  // The dragged entry still carries the id and the rule of the series. Together with the untouched
  // SERIES and the occurrence, the service can work out what the person has changed.
  const moved = { ...SERIES, ...movedTo(SERIES, occurrence(from), to) };
  return inject(CalendarChangesService).saveCalendarEntry(moved, SERIES, occurrence(from));
}

test("one day of a series moves alone", async () => {
  choice.mockReturnValue("THIS_EVENT_ONLY");
  expect(await move("2026-03-17", new Date("2026-03-18T17:00Z"))).toBe(true);
  // The order counts: the new entry comes first, and only then does the series leave out its day.
  // If the line drops in between, the day stands twice and is not lost.
  expect(sent).toEqual([
    ["add", expect.objectContaining({ start: "2026-03-18T17:00:00.000Z", names: SERIES.names })],
    ["save", { ...SERIES, recurringException: ["2026-03-17"] }],
  ]);
  // With the rule, the single day would repeat itself; with the old id, it would pass for the
  // series.
  expect(sent[0]![1]).not.toHaveProperty("recurring");
  expect(sent[0]![1]).not.toHaveProperty("entryId");
});

test("a day that is moved again before that is saved stands there once", async () => {
  choice.mockReturnValue("THIS_EVENT_ONLY");
  const first = move("2026-03-17", new Date("2026-03-18T17:00Z"));
  // Started while the first move is still under way. By its turn the series has given up 03-17, so
  // it fails instead of putting a second entry on 03-19.
  await expect(move("2026-03-17", new Date("2026-03-19T17:00Z"))).rejects.toThrow();
  await first;
  expect(daysShown()).toEqual(["03-03", "03-10", "03-18", "03-24", "03-31", "04-07", "04-14"]);
});

test("what waits for another change is not saved under the next sign-in", async () => {
  choice.mockReturnValue("THIS_EVENT_ONLY");
  const data = inject(CalendarDataService);
  // Kept before the spy takes its place on the same object; calling `data.addCalendarEntry` from
  // within the spy would call the spy again.
  const { addCalendarEntry } = data;
  vi.spyOn(data, "addCalendarEntry").mockImplementation((...entry) => {
    // Raised while the first move is being written and the second is waiting for it.
    signInNumber++;
    return addCalendarEntry(...entry);
  });
  const first = move("2026-03-17", new Date("2026-03-18T17:00Z"));
  const second = move("2026-03-24", new Date("2026-03-25T17:00Z"));
  await first;
  await expect(second).rejects.toThrow(SignInEnded);
  // Both writes belong to the first move, which is finished although the number has changed in
  // between. The second has sent nothing.
  expect(sent.map(([call]) => call)).toEqual(["add", "save"]);
});

test("from a day on, a series goes on at another time and keeps its end", async () => {
  choice.mockReturnValue("THIS_AND_ALL_FOLLOWING_EVENTS");
  await move("2026-03-31", new Date("2026-04-01T16:00Z"));
  // The old series ends with 03-24, and the new one runs on Wednesdays. 04-15 would be the next,
  // but the range of `daysShown` ends as that day begins.
  expect(daysShown()).toEqual(["03-03", "03-10", "03-17", "03-24", "04-01", "04-08"]);
  expect(sent[0]![1].recurring).toMatchObject({ weekDays: "WE", until: "2026-06-30" });
});

test.each(["request lost", "answer lost", "refuses"] as const)(
  "where the new part gets no answer, the series stays as it was, and another try makes one: %s",
  async (fate) => {
    choice.mockReturnValue("THIS_AND_ALL_FOLLOWING_EVENTS");
    adding = fate;
    await expect(move("2026-03-31", new Date("2026-04-01T16:00Z"))).rejects.toThrow();
    adding = "sound";
    await move("2026-03-31", new Date("2026-04-02T16:00Z"));
    // With "answer lost", the first try has left a series from 04-01 in the calendar. Neither
    // 04-01 nor 04-08 may show, so the second try has to replace what the first has made.
    expect(daysShown()).toEqual(["03-03", "03-10", "03-17", "03-24", "04-02", "04-09"]);
  },
);

test.each([
  {
    what: "moved the day to where it was to go",
    // Somebody else has done just what was wanted: the series leaves out 03-17, and an entry with
    // an id of its own stands on 03-18.
    meanwhile: () => [
      { ...SERIES, recurringException: ["2026-03-17"] },
      {
        ...SERIES,
        ...movedTo(SERIES, occurrence("2026-03-17"), new Date("2026-03-18T17:00Z")),
        entryId: "theirs",
        recurring: undefined,
      },
    ],
    from: "2026-03-17",
    to: "2026-03-18T17:00Z",
  },
  {
    what: "given all days the new title",
    meanwhile: () => [{ ...SERIES, names: { en: "Running" } }],
    from: "2026-03-03",
    to: "2026-03-03T17:00Z",
    names: { en: "Running" },
  },
])(
  "whoever tries again after a lost request undoes nothing that somebody else has saved: $what",
  async ({ meanwhile, from, to, names }) => {
    vi.useFakeTimers();
    choice.mockReturnValue("THIS_EVENT_ONLY");
    adding = "request lost";
    const day = occurrence(from);
    const edited = { ...SERIES, ...movedTo(SERIES, day, new Date(to)), ...(names && { names }) };
    const save = () => inject(CalendarChangesService).saveCalendarEntry(edited, SERIES, day);
    await expect(save()).rejects.toThrow();
    // The lost request has stored nothing, so from here on the calendar holds only what the others
    // have saved.
    calendar = { ...calendar, entries: meanwhile() };
    const days = daysShown();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(daysShown()).toEqual(days);
    adding = "sound";
    // Whether this try succeeds or finds its day gone is left open. What counts is that the days
    // of the others stay as they are.
    await save().catch(() => undefined);
    expect(daysShown()).toEqual(days);
  },
);

test.each([
  { fate: "request lost", extent: "THIS_EVENT_ONLY" },
  { fate: "answer lost", extent: "THIS_EVENT_ONLY" },
  { fate: "request lost", extent: "THIS_AND_ALL_FOLLOWING_EVENTS" },
  { fate: "answer lost", extent: "THIS_AND_ALL_FOLLOWING_EVENTS" },
] as const)(
  "where the line drops while a series is divided, it gives up its days later: $fate, $extent",
  async ({ fate, extent }) => {
    vi.useFakeTimers();
    choice.mockReturnValue(extent);
    const days = daysShown();
    saving = fate;
    // Resolves although the series could not be saved: the new entry is stored, and the rest is
    // left for later. The move is to another hour of the same day, so the set of days does not
    // change.
    await move("2026-03-31", new Date("2026-03-31T18:00Z"));
    await vi.advanceTimersByTimeAsync(30_000);
    // Compared as sets, because after a lost request the days stand twice, in the series and in
    // the new entry. After a lost answer the series has already given them up.
    expect(new Set(daysShown())).toEqual(new Set(days));
    saving = "sound";
    await vi.advanceTimersByTimeAsync(30_000);
    // Now without sets: each day has to stand there exactly once.
    expect(daysShown()).toEqual(days);
    const calls = sent.length;
    // Once the series has given up its days, the tries have to end. Another minute may bring no
    // further write.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(sent).toHaveLength(calls);
  },
);

test("while a series can't give up its days, nobody waits for every earlier try", async () => {
  vi.useFakeTimers();
  choice.mockReturnValue("THIS_EVENT_ONLY");
  saving = "request lost";
  await move("2026-03-17", new Date("2026-03-18T17:00Z"));
  const load = vi.spyOn(inject(CalendarCacheService), "refreshCalendars");
  load.mockImplementation(async () => {
    await wait(30_000);
    throw new Error("No answer");
  });
  await vi.advanceTimersByTimeAsync(3_600_000);
  // Each load takes 30 seconds to fail, so tries without a pause would come to about 120 in this
  // hour. Fewer than 30 calls for longer pauses.
  expect(load.mock.calls.length).toBeLessThan(30);
  await vi.advanceTimersByTimeAsync(12 * 3_600_000);
  load.mockClear();
  // Even after half a day the pauses have a limit: within six minutes there has to be another try.
  await vi.advanceTimersByTimeAsync(360_000);
  expect(load).toHaveBeenCalled();
  const failed = vi.fn();
  move("2026-03-24", new Date("2026-03-25T17:00Z")).catch(failed);
  // A new change hears of its failure within a minute, which has room for two such loads at most.
  // It can't be waiting for all the tries that have piled up.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(failed).toHaveBeenCalled();
});

test("while several series can't give up their days, nobody waits for each of them", async () => {
  vi.useFakeTimers();
  choice.mockReturnValue("THIS_EVENT_ONLY");
  saving = "request lost";
  const later = (day: string) => move(day, new Date(`${day}T18:00Z`));
  // One after the other, so that four days are waiting to be given up before the saves become
  // slow.
  for (const day of ["2026-03-10", "2026-03-17", "2026-03-24", "2026-03-31"]) await later(day);
  const data = inject(CalendarDataService);
  const { saveCalendarEntry } = data;
  // Each save now takes 30 seconds and then fails, as `saving` is still "request lost". Four of
  // them in a row would need 120 seconds, more than the 110 that pass below, so the new move can't
  // wait for each.
  vi.spyOn(data, "saveCalendarEntry").mockImplementation(async (...entry) => {
    await wait(30_000);
    return saveCalendarEntry(...entry);
  });
  await vi.advanceTimersByTimeAsync(10_000);
  const saved = vi.fn();
  void later("2026-04-07").then(saved);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(saved).toHaveBeenCalled();
});

test("whoever signs in next in the same window changes nothing that the person before has made", async () => {
  choice.mockReturnValue("THIS_EVENT_ONLY");
  adding = saving = "answer lost";
  for (const day of ["18", "19"]) {
    await expect(move("2026-03-17", new Date(`2026-03-${day}T17:00Z`))).rejects.toThrow();
  }
  adding = saving = "sound";
  person = "tom";
  await move("2026-03-17", new Date("2026-03-20T17:00Z"));
  // A second try by the same person replaces what the first has made. Here tom comes after ada, so
  // her entry on 03-19 has to stay beside his on 03-20.
  expect(daysShown()).toEqual(expect.arrayContaining(["03-19", "03-20"]));
});

test("whoever signs out before a series has given up its day finds that done after the next sign-in", async () => {
  vi.useFakeTimers();
  choice.mockReturnValue("THIS_EVENT_ONLY");
  const days = daysShown();
  saving = "request lost";
  await move("2026-03-31", new Date("2026-03-31T18:00Z"));
  saving = "sound";
  // What is still to be done for the series has to outlast these two calls, as it is expected to
  // happen once ada is back.
  dropWritten(person);
  vlStorage.forgetSignIn();
  const calls = sent.length;
  person = "tom";
  await vi.advanceTimersByTimeAsync(60_000);
  // While tom is signed in, nothing may be written on behalf of ada, though the time for another
  // try has come.
  expect(sent).toHaveLength(calls);
  person = "ada";
  await vi.advanceTimersByTimeAsync(60_000);
  expect(daysShown()).toEqual(days);
});

test("where the new entry is deleted before the series has given up its day, that stays", async () => {
  choice.mockReturnValue("THIS_EVENT_ONLY");
  const days = daysShown();
  saving = "request lost";
  await move("2026-03-31", new Date("2026-04-01T17:00Z"));
  saving = "sound";
  // The new entry is gone again, and the series still has 03-31. Giving that day up now would
  // leave it nowhere, so the next change may take away 03-10 only.
  calendar = { ...calendar, entries: [SERIES] };
  await inject(CalendarChangesService).deleteEvent(SERIES, occurrence("2026-03-10"));
  expect(daysShown()).toEqual(days.filter((day) => day !== "03-10"));
});

test("where others move the series on before it has given up its days, it keeps those", async () => {
  vi.useFakeTimers();
  choice.mockReturnValue("THIS_AND_ALL_FOLLOWING_EVENTS");
  saving = "request lost";
  await move("2026-03-31", new Date("2026-04-01T17:00Z"));
  saving = "sound";
  // The whole series now begins on 04-07, after the day at which it was to be divided. Cutting it
  // off at 03-31 would leave none of its days, so 04-07 and 04-14 stay beside the new 04-01 and
  // 04-08.
  const later = { ...SERIES, start: "2026-04-07T16:00:00.000Z", end: "2026-04-07T17:00:00.000Z" };
  calendar = { ...calendar, entries: [later, ...calendar.entries.slice(1)] };
  await vi.advanceTimersByTimeAsync(60_000);
  expect(daysShown()).toEqual(["04-01", "04-07", "04-08", "04-14"]);
});

test.each<[what: string, change: Partial<CalendarEntry>, shown: string[]]>([
  [
    "delete the day that stands twice",
    { recurringException: ["2026-03-31"] },
    ["03-03", "03-10", "03-17", "03-24", "04-01", "04-08"],
  ],
  [
    "move the series to another weekday",
    {
      start: "2026-03-05T17:00:00.000Z",
      end: "2026-03-05T18:00:00.000Z",
      recurring: { ...SERIES.recurring!, weekDays: "TH" },
    },
    ["03-05", "03-12", "03-19", "03-26", "04-01", "04-08"],
  ],
])("a series gives up its days also where others %s meanwhile", async (_what, change, shown) => {
  vi.useFakeTimers();
  choice.mockReturnValue("THIS_AND_ALL_FOLLOWING_EVENTS");
  saving = "request lost";
  await move("2026-03-31", new Date("2026-04-01T17:00Z"));
  saving = "sound";
  // The first entry is the series, and the rest is the new part, which stays as it was added.
  calendar = { ...calendar, entries: [{ ...SERIES, ...change }, ...calendar.entries.slice(1)] };
  await vi.advanceTimersByTimeAsync(60_000);
  // The cut goes by the date and does not need 03-31 to be a day of the series. On Thursdays,
  // 03-26 stays, while 04-02 and 04-09 go.
  expect(daysShown()).toEqual(shown);
});

test("where the series may not be shortened, nothing has changed", async () => {
  choice.mockReturnValue("THIS_AND_ALL_FOLLOWING_EVENTS");
  saving = "refuses";
  await expect(move("2026-03-31", new Date("2026-04-01T16:00Z"))).rejects.toThrow();
  // A refusal is final, unlike a lost answer. The new part was added before it, so it has to be
  // deleted again, or the days would stand twice for good.
  expect(calendar.entries).toEqual([SERIES]);
});

test("whoever does not say which days are meant changes nothing", async () => {
  choice.mockReturnValue(undefined);
  expect(await move("2026-03-17", new Date("2026-03-18T17:00Z"))).toBe(false);
  const changes = inject(CalendarChangesService);
  expect(await changes.deleteEvent(SERIES, occurrence("2026-03-17"))).toBe(false);
  expect(sent).toEqual([]);
});

test("what is deleted from a day on does not show that day", async () => {
  choice.mockReturnValue("THIS_AND_ALL_FOLLOWING_EVENTS");
  await inject(CalendarChangesService).deleteEvent(SERIES, occurrence("2026-03-31"));
  // The date alone does not take 03-31 away: in the last test, a series with `until` 2026-03-17
  // still shows 03-17. Hence the check of the days below.
  expect(sent[0]![1].recurring?.until).toBe("2026-03-31");
  expect(daysShown()).toEqual(["03-03", "03-10", "03-17", "03-24"]);
});

test.each(["THIS_EVENT_ONLY", "THIS_AND_ALL_FOLLOWING_EVENTS"])(
  "whoever deletes days again after a lost answer hears of no fault (%s)",
  async (extent) => {
    choice.mockReturnValue(extent);
    const remove = () =>
      inject(CalendarChangesService).deleteEvent(SERIES, occurrence("2026-03-31"));
    saving = "answer lost";
    await expect(remove()).rejects.toThrow();
    // The first try has already removed the days, so the second finds them gone. Since the
    // person's own deletion did that, it counts as done, while days that others have taken are
    // reported through `gone`.
    expect(await remove()).toBe(true);
    expect(gone).not.toHaveBeenCalled();
  },
);

test("a series whose first days are gone keeps its last day when all the rest moves", async () => {
  // The five dates are 03-03 to 03-31, and the first two are left out, which makes 03-17 the first
  // that shows. Counting five afresh from 03-18 would run on to 04-15; the moved series has to end
  // on 04-01.
  const recurring = { repeat: "weekly", weekDays: "TU", interval: 1, count: 5 } as const;
  const series = { ...SERIES, recurring, recurringException: ["2026-03-03", "2026-03-10"] };
  calendar = { ...calendar, entries: [series] };
  const [first] = occurrencesOf(series, new Date("2026-03-01"), new Date("2026-07-01"));
  choice.mockReturnValue("ALL_EVENTS");
  const moved = { ...series, ...movedTo(series, first!, new Date("2026-03-18T17:00Z")) };
  await inject(CalendarChangesService).saveCalendarEntry(moved, series, first);
  expect(daysShown()).toEqual(["03-18", "03-25", "04-01"]);
});

test.each([
  { zone: "Europe/Berlin", to: "2026-03-04T17:00Z", leftOut: "2026-03-18" },
  { zone: "Europe/Berlin", to: "2026-03-11T17:00Z", leftOut: "2026-03-18" },
  { zone: "Europe/Berlin", to: "2026-03-10T17:00Z", leftOut: "2026-03-17" },
  // Tuesday evening there, and a Wednesday in the calendar.
  { zone: "America/New_York", to: "2026-03-04T02:00Z", leftOut: "2026-03-18" },
])("moved in $zone to $to, a series leaves out $leftOut", async ({ zone, to, leftOut }) => {
  // Sets the zone of the machine, while the days of the calendar go by Berlin. 02:00 UTC on 03-04
  // is still Tuesday evening in New York and already Wednesday in Berlin.
  vi.stubEnv("TZ", zone);
  const series = { ...SERIES, recurringException: ["2026-03-17"] };
  // What was changed singly is an entry of its own.
  const single = {
    ...SERIES,
    recurring: undefined,
    entryId: "e2",
    start: "2026-03-19T17:00:00.000Z",
  };
  calendar = { ...calendar, entries: [series, single] };
  choice.mockReturnValue("ALL_EVENTS");
  const moved = { ...series, ...movedTo(series, occurrence("2026-03-03"), new Date(to)) };
  await inject(CalendarChangesService).saveCalendarEntry(moved, series, occurrence("2026-03-03"));
  const [saved] = calendar.entries;
  expect(calendar.entries[1]).toBe(single);
  // The day left out keeps its week and takes the new weekday. Moved by one day or by eight, a
  // Tuesday series becomes a Wednesday one and 03-17 becomes 03-18; moved by seven, it remains
  // 03-17.
  expect(saved!.recurringException).toEqual([leftOut]);
  expect(saved!.start).toBe(new Date(to).toISOString());
});

/**
 * The last date is a Friday, so the last day of the series is Thursday 04-09.
 */
const twiceAWeek = { repeat: "weekly", weekDays: "MO,TH", until: "2026-04-10" } as const;
const monthly = { repeat: "monthly", until: "2026-04-30" } as const;
// `shown` has only the days of the month, in order of time, so "31 02" goes from March into April.
// In the row with a count of 12, Thursday 03-19 goes to Sunday 03-15: the old part and the new one
// both reach Monday 03-16, which may stand there once, and both together still make 12. In the row
// for the other week, 03-02 goes to 03-10, so the deleted 03-19 becomes 03-26.
test.each<[name: string, Recurrence, deleted: string, from: string, to: string, shown: string]>([
  ["its weekday moves", twiceAWeek, "", "03-02", "03-03", "03 05 10 12 17 19 24 26 31 02 07 09"],
  [
    "deleted days stay deleted",
    twiceAWeek,
    "03-12 03-16",
    "03-02",
    "03-03",
    "03 05 10 19 24 26 31 02 07 09",
  ],
  [
    "from then on, over a Monday and the change of the clocks",
    twiceAWeek,
    "",
    "03-26",
    "04-01",
    "02 05 09 12 16 19 23 30 01 06 08",
  ],
  [
    "back over a Monday, which comes once",
    { ...twiceAWeek, until: undefined, count: 12 },
    "",
    "03-19",
    "03-15",
    "02 05 09 12 15 16 22 23 29 30 05 06",
  ],
  [
    "onto another of its days, which was deleted",
    twiceAWeek,
    "03-05",
    "03-02",
    "03-05",
    "05 09 12 16 19 23 26 30 02 06 09",
  ],
  [
    "to the other week",
    { ...twiceAWeek, interval: 2 },
    "03-19",
    "03-02",
    "03-10",
    "10 12 24 07 09",
  ],
  [
    "with its last date",
    { repeat: "weekly", weekDays: "MO", until: "2026-03-30" },
    "",
    "03-02",
    "03-04",
    "04 11 18 25 01",
  ],
  ["the second Wednesday", { ...monthly, pos: 2, weekDays: "WE" }, "04-08", "03-11", "03-19", "19"],
  ["the last Friday", { ...monthly, pos: -1, weekDays: "FR" }, "", "03-27", "03-26", "26 30"],
  ["no longer the last", { ...monthly, pos: -1, weekDays: "FR" }, "", "04-24", "04-21", "27 21"],
  ["every second month", { ...monthly, day: 5, interval: 2 }, "", "03-05", "03-08", "08"],
])("a dragged date is where it was dropped: %s", async (_name, rule, deleted, from, to, shown) => {
  /** In Berlin, where the clocks go forward on March 29. */
  const at = (day: string, hour: number) =>
    `2026-${day}T${hour - (day > "03-28" ? 2 : 1)}:00:00.000Z`;
  // The series has to start on a day that its rule allows: for the second Wednesday of the month
  // that is 03-11, not 03-02.
  const first = firstDayOf(rule, "2026-03-02")!.slice(5);
  const series: CalendarEntry = {
    ...SERIES,
    start: at(first, 18),
    end: at(first, 19),
    recurring: rule,
    recurringException: deleted
      .split(" ")
      .filter(Boolean)
      .map((day) => `2026-${day}`),
  };
  calendar = { ...calendar, entries: [series] };
  const [found] = occurrencesOf(series, new Date(at(from, 12)), new Date(at(from, 20)));
  // Dragging the first day moves the whole series; a later one divides it there.
  choice.mockReturnValue(found!.isFirst ? "ALL_EVENTS" : "THIS_AND_ALL_FOLLOWING_EVENTS");
  const dragged = { ...series, ...movedTo(series, found!, new Date(at(to, 18))) };
  await inject(CalendarChangesService).saveCalendarEntry(dragged, series, found, {
    isDragged: true,
  });

  const occurrences = calendar.entries.flatMap((entry) =>
    occurrencesOf(entry, new Date("2026-03-01"), new Date("2026-05-01")),
  );
  const starts = occurrences.map(({ start }) => (start as Date).toISOString()).sort();
  expect(starts.map((start) => start.slice(8, 10)).join(" ")).toBe(shown);
  // Each start has to be 18:00 in Berlin, which is 17:00 UTC up to 03-28 and 16:00 UTC after that.
  expect(starts).toEqual(starts.map((start) => at(start.slice(5, 10), 18)));
});

test("who changes only a title, on another day of the week, leaves the rule alone", async () => {
  vi.stubEnv("TZ", "Australia/Sydney");
  const recurring = { repeat: "monthly", pos: -1, weekDays: "SU", interval: 1 } as const;
  // Sunday 18:00 in Berlin, the last Sunday of February, but already Monday, March 1, in Sydney.
  // Reading the weekday from the clock of the machine would turn the rule into another one.
  const [start, end] = ["2027-02-28T17:00:00.000Z", "2027-02-28T18:00:00.000Z"];
  const series = { ...SERIES, recurring, start, end };
  calendar = { ...calendar, entries: [series] };
  const [first] = occurrencesOf(series, new Date(start), new Date("2027-04-01"));
  choice.mockReturnValue("ALL_EVENTS");
  const edited = { ...series, names: { en: "Running" } };
  await inject(CalendarChangesService).saveCalendarEntry(edited, series, first);
  expect(calendar.entries).toEqual([edited]);
});

test("what others have changed meanwhile stays", async () => {
  const meanwhile = {
    ...SERIES,
    names: { en: "Running" },
    recurringException: ["2026-03-10"],
  };
  calendar = { ...calendar, entries: [meanwhile] };
  choice.mockReturnValue("THIS_EVENT_ONLY");
  await inject(CalendarChangesService).deleteEvent(SERIES, occurrence("2026-03-17"));
  // 03-10 was left out by somebody else and 03-17 by this deletion. Writing back the old SERIES
  // with one exception would have brought 03-10 back.
  expect(daysShown()).toEqual(["03-03", "03-24", "03-31", "04-07", "04-14"]);
  choice.mockReturnValue("ALL_EVENTS");
  const edited = { ...SERIES, locations: { en: "Gym" } };
  await inject(CalendarChangesService).saveCalendarEntry(edited, SERIES, occurrence("2026-03-03"));
  // The edit differs from SERIES only in its place, so only that is written, and the title of the
  // others stays.
  expect(calendar.entries[0]).toMatchObject({ names: { en: "Running" }, locations: { en: "Gym" } });
});

test.each([
  ["all days from an earlier one on", { recurring: { ...SERIES.recurring!, until: "2026-03-24" } }],
  ["this day", { recurringException: ["2026-03-31"] }],
  ["the series, which is at another day of the week", { start: "2026-03-04T17:00:00.000Z" }],
])(
  "where others have changed %s, the day is gone, and nothing is written",
  async (_what, change) => {
    // Without `weekDays`, the weekday comes from `start`. In the third case that is a Wednesday,
    // so the stored series has no Tuesday 03-31 any more.
    const recurring = { ...SERIES.recurring!, weekDays: undefined };
    const series = { ...SERIES, recurring };
    calendar = { ...calendar, entries: [{ ...series, ...change }] };
    const day = occurrence("2026-03-31");
    const changes = inject(CalendarChangesService);
    for (const extent of ["THIS_EVENT_ONLY", "THIS_AND_ALL_FOLLOWING_EVENTS"]) {
      choice.mockReturnValue(extent);
      const edited = { ...series, names: { en: "Running" } };
      await expect(changes.saveCalendarEntry(edited, series, day)).rejects.toThrow();
    }
    await expect(changes.deleteEvent(series, day)).rejects.toThrow();
    expect(sent).toEqual([]);
    // Once for each of the two extents when saving, and once for the deletion.
    expect(gone).toHaveBeenCalledTimes(3);
  },
);

test.each(["THIS_EVENT_ONLY", "THIS_AND_ALL_FOLLOWING_EVENTS"])(
  "who changes only a title leaves a day at the hour that others have chosen since (%s)",
  async (extent) => {
    const [start, end] = ["2026-03-03T15:00:00.000Z", "2026-03-03T16:00:00.000Z"];
    calendar = { ...calendar, entries: [{ ...SERIES, start, end }] };
    choice.mockReturnValue(extent);
    const day = occurrence("2026-03-17");
    // Moved to its own start, the day counts as not moved. The times in the edit are the old 17:00
    // UTC and may not overwrite the 15:00 UTC that others have chosen.
    const edited = { ...SERIES, ...movedTo(SERIES, day, day.start as Date), names: { en: "Run" } };
    await inject(CalendarChangesService).saveCalendarEntry(edited, SERIES, day);
    expect(calendar.entries[1]).toMatchObject({
      names: { en: "Run" },
      start: "2026-03-17T15:00:00.000Z",
      end: "2026-03-17T16:00:00.000Z",
    });
  },
);

test("another rhythm brings no days back that others have taken from the end of a series", async () => {
  const { recurring } = SERIES;
  const shorter = { ...SERIES, recurring: { ...recurring!, until: "2026-03-17" } };
  calendar = { ...calendar, entries: [shorter] };
  choice.mockReturnValue("ALL_EVENTS");
  const edited = { ...SERIES, recurring: { ...recurring!, weekDays: "TU,TH" } };
  await inject(CalendarChangesService).saveCalendarEntry(edited, SERIES, occurrence("2026-03-03"));
  // The edit brings the Thursdays, and its `until` is still that of SERIES, so it counts as
  // unchanged. The stored end on 03-17 holds, and 03-19 does not show.
  expect(daysShown()).toEqual(["03-03", "03-05", "03-10", "03-12", "03-17"]);
});
