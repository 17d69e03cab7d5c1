/*
 * Tests how the calendar page follows its address, the person's own choice of calendars, and what
 * is done to one day of a weekly series. Fakes of the calendar services serve two calendars and
 * note in two lists, emptied before each test, what they are asked to save or delete. Most tests
 * write a query into the current route and then let the controller or its shown calendars read it;
 * others navigate for real, so that the subscription to page changes is tested too.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appRouter } from "@/base/router/app-router";
import type { Calendar, CalendarEntry } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { CalendarChangesService } from "@/common/calendars/calendar-changes.service";
import type { Occurrence } from "@/common/recurrence/series";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { CalendarController } from "./calendar.controller";

/** Every Tuesday at nine, since January 6. */
const entry = {
  calendarId: "c1",
  entryId: "e1",
  names: { en: "Market" },
  isAllDay: false,
  start: new Date(2026, 0, 6, 9).toISOString(),
  end: new Date(2026, 0, 6, 10).toISOString(),
  recurring: { repeat: "weekly", weekDays: "TU" },
} as unknown as CalendarEntry;

const saved: { from: string; to: string }[] = [];
const deleted: (string | undefined)[] = [];
let calendars: Calendar[];
let fails: boolean;

beforeEach(() => {
  saved.length = 0;
  deleted.length = 0;
  fails = false;
  // Only Date is faked, as a test below waits for a real setTimeout. It is now Monday, June 1,
  // 2026, one day before the next date of the series.
  vi.useFakeTimers({ now: new Date(2026, 5, 1), toFake: ["Date"] });
  const calendar = { id: "c1", names: {}, types: [], entries: [entry] } as unknown as Calendar;
  const holidays = { id: "c2", names: {}, types: [], entries: [] } as unknown as Calendar;
  calendars = [calendar, holidays];
  provide(CalendarCacheService, {
    getCachedCalendars: () => calendars,
    // Without the second calendar: c2 can be seen but not written, and the tests about new entries
    // rest on that.
    getCachedCalendarsWithAuthorPermission: () => [calendar],
    refreshCalendars: async () => [],
    nameOf: () => "Company",
    mayWrite: () => true,
  });
  provide(CalendarChangesService, {
    async saveCalendarEntry(edited, _before, occurrence) {
      if (fails) throw new Error("No line");
      saved.push({ from: occurrence!.day, to: edited.start });
      return true;
    },
    async deleteEvent(_entry: CalendarEntry, occurrence?: Occurrence) {
      deleted.push(occurrence?.day);
      return true;
    },
  });
});

/** Opens the calendar by a link to the entry on one of its days. */
function openAt(day: string): CalendarController {
  const { value: route } = appRouter.currentRoute;
  appRouter.currentRoute.value = { ...route, query: { entryId: "e1", day } };
  const vm = new CalendarController();
  // Has to come before entered(), since the controller opens no entry from a link while the page
  // isn't visited.
  vm.isVisited = true;
  vm.entered();
  return vm;
}

test("what is done to a day of a series that a link has opened is done to that day", async () => {
  const vm = openAt("2026-02-10");
  const item = vm.panels.item!;
  expect([item.start, vm.date]).toEqual([new Date(2026, 1, 10, 9), new Date(2026, 1, 10)]);
  await vm.remove(item);
  expect(deleted).toEqual(["2026-02-10"]);
});

test("moved by days, an entry keeps its time of day, and stays where that fails", async () => {
  const vm = openAt("2026-02-10");
  const item = vm.panels.item!;
  fails = true;
  await vm.moveByDays(item, 7);
  expect(saved).toEqual([]);
  // The controller moves a copy of the entry, so the one in the calendar keeps its start when
  // saving throws.
  expect(entry.start).toBe(new Date(2026, 0, 6, 9).toISOString());

  fails = false;
  await vm.moveByDays(item, 7);
  // The day moved is the one that was opened, February 10 plus 7, not the first day of the series
  // in January.
  expect(saved).toEqual([{ from: "2026-02-10", to: new Date(2026, 1, 17, 9).toISOString() }]);
});

test("who may not write moves and deletes nothing", async () => {
  const vm = openAt("2026-02-10");
  const item = { ...vm.panels.item!, editable: false };
  await vm.moveByDays(item, 1);
  await vm.remove(item);
  expect([saved, deleted]).toEqual([[], []]);
});

test("what is found begins with what comes next, and goes on with what was last", () => {
  const found = new CalendarController().search("market");
  // Coming dates run forwards and past ones backwards, so the first past item is the latest: June
  // 2 leads the list, and May 26 leads what is over.
  const past = found.findIndex(({ start }) => start < new Date());
  const days = [found[0]!, found[past]!].map(({ start }) => start.toDateString());
  expect(days).toEqual(["Tue Jun 02 2026", "Tue May 26 2026"]);
});

test("calendars that others write offer no new entries when a link has opened them", () => {
  const { value: route } = appRouter.currentRoute;
  const vm = new CalendarController();
  expect(vm.mayAdd).toBe(true);
  for (const [calendarIds, mayAdd] of [
    ["c2", false],
    ["c1,c2", true],
  ] as const) {
    appRouter.currentRoute.value = { ...route, query: { calendarIds } };
    vm.entered();
    expect(vm.mayAdd).toBe(mayAdd);
  }
});

test("a new entry begins in the only calendar that shows, unless others write that", () => {
  const showAddOrEditCalendarEvent = vi.fn(async () => {});
  provide(VlModalService, { showAddOrEditCalendarEvent });
  const vm = new CalendarController();
  for (const calendar of vm.shown.all) {
    vm.shown.show([calendar], false);
    vm.addEvent();
  }
  // c2 is not writable, so no calendar is handed on for it. The match is partial because the calls
  // also carry selectedDate.
  expect(showAddOrEditCalendarEvent.mock.calls).toMatchObject([
    [{ calendarId: "c1" }],
    [{ calendarId: undefined }],
  ]);
});

test("where the calendars that a link or the person has chosen are gone, others show", () => {
  const { value: route } = appRouter.currentRoute;
  const { shown } = new CalendarController();
  const named = (calendarIds: string | null) => {
    appRouter.currentRoute.value = { ...route, query: { calendarIds, navigated: "true" } };
    shown.readAddress();
    return shown.shown.map(({ id }) => id);
  };
  const [first, second] = shown.all;
  shown.show([second!], false);
  expect(named("gone,c1")).toEqual(["c1"]);
  expect(named("gone")).toEqual(["c2"]);
  named(null);
  // The stored choice was c2 alone, without events. Once c2 is gone, only the hidden c1 is left,
  // so the choice counts as lost and all shows.
  calendars = [first!];
  expect(shown.shown).toEqual([first]);
  expect(shown.areEventsShown).toBe(true);
  // Hiding everything on purpose is not a lost choice: no calendar is stored as visible, so the
  // page stays empty.
  shown.show([], false);
  expect(shown.shown).toEqual([]);
});

test("the way back leads from one calendar to another, and to the own choice", async () => {
  appRouter.addRoute({ path: "/calendar", component: {} });
  const { shown } = new CalendarController();
  for (const calendarIds of ["c1", "c2"]) {
    await appRouter.push({ path: "/calendar", query: { calendarIds } });
    // No test code calls readAddress here; the controller's constructor has subscribed it to page
    // changes.
    expect(shown.only?.id).toBe(calendarIds);
  }
  await appRouter.push("/calendar");
  expect(shown.areAllShown).toBe(true);
});

test("whoever only looks at the options goes on seeing all calendars that a link has named", async () => {
  appRouter.addRoute({ path: "/calendar", component: {} });
  const { shown } = new CalendarController();
  shown.show([shown.all[0]!]);
  await appRouter.push({ path: "/calendar", query: { calendarIds: "c1,c2,group-events" } });
  shown.writeAddress();
  // Were writeAddress to navigate, it would drop the ids, since all shows, and the own choice of
  // c1 would come back. The wait gives such a navigation time to take effect.
  await new Promise((resolve) => setTimeout(resolve));
  expect(shown.areAllShown).toBe(true);
});

test("after a reload, one calendar and the events of groups show as they were chosen", () => {
  const { value: route } = appRouter.currentRoute;
  const { shown: before } = new CalendarController();
  before.show([before.all[1]!], true);
  const open = (query: Record<string, string>) => {
    appRouter.currentRoute.value = { ...route, query };
    const { shown } = new CalendarController();
    shown.readAddress();
    return [shown.areEventsShown, ...shown.shown.map(({ id }) => id)];
  };
  // The choice of c2 with events is written to the address as plain c2, so that same text means
  // the own choice. With navigated, or with another id, the address counts as opened from
  // elsewhere, and events show only if it names them.
  expect(open({ calendarIds: "c2" })).toEqual([true, "c2"]);
  expect(open({ calendarIds: "c2", navigated: "true" })).toEqual([false, "c2"]);
  expect(open({ calendarIds: "c1" })).toEqual([false, "c1"]);
});
