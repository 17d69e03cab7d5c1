/*
 * Tests the schedule dialog against a small pretend store. The variable stored plays the back end:
 * the user cache reads from it, and the presence service writes to it after recording the call in
 * save. Tests open a dialog with a given week, act on it, and move fake timers to just below or
 * beyond the two seconds that a change waits. What counts is which weeks were sent, and how often.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { OwnPresenceService } from "@/common/users/own-presence.service";
import type { PresenceSchedule, Weekday } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { ConfigureNotificationScheduleController } from "./configure-notification-schedule.controller";
import { DAYS } from "./weekly-times";

/**
 * Full hours only. hours(0, 0) runs from midnight to midnight and so means the whole day.
 */
const hours = (from: number, until: number) => ({
  from: { hour: from, minute: 0 },
  until: { hour: until, minute: 0 },
});
/**
 * Each day gets a key, with null where it is not among the given days. week(null) is therefore a
 * week without hours on any day.
 */
const week = (span: ReturnType<typeof hours> | null, days: readonly Weekday[] = DAYS) =>
  Object.fromEntries(DAYS.map((day) => [day, days.includes(day) ? span : null]));
const WORKDAYS = DAYS.slice(0, 5);

let stored: PresenceSchedule | undefined;
const save = vi.fn();
const confirm = vi.fn();
const closed = vi.fn();

async function open(schedule?: PresenceSchedule): Promise<ConfigureNotificationScheduleController> {
  stored = schedule;
  const dialog = new ConfigureNotificationScheduleController({}, closed);
  // Awaited, so that the stored week has been read before a test acts on the dialog.
  await dialog.beforeEnter();
  return dialog;
}

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
  // Built anew on each call, so that the cache shows what is in the store now and not what was
  // there when the test began.
  const me = () => ({ user: { presence: { schedule: stored } } }) as UserWrapper;
  provide(UserCacheService, {
    getCurrentUser: async () => me(),
    get currentUser() {
      return me();
    },
  });
  provide(OwnPresenceService, {
    savePresenceSchedule: async (schedule) => {
      // Recorded before it is stored: a save made to throw then skips the line below, and the test
      // itself decides what reached the store.
      save(schedule);
      stored = schedule;
      return me();
    },
  });
  provide(VlPopupService, { confirm });
  provide(VlModalService, {});
  provide(NotificationFactory, {});
});

// The pair under shown says whether the schedule is on and whether it is extended. Whole days from
// Monday to Friday count as extended, because the simple form has one limited span for its days
// and cannot show them.
test.each([
  { name: "nothing", schedule: undefined, shown: [false, false] },
  { name: "all days at all times", schedule: week(hours(0, 0)), shown: [false, false] },
  { name: "the same hours", schedule: week(hours(9, 17), WORKDAYS), shown: [true, false] },
  {
    name: "different hours",
    schedule: { ...week(null), monday: hours(9, 17), tuesday: hours(10, 16) },
    shown: [true, true],
  },
  { name: "whole days and none", schedule: week(hours(0, 0), WORKDAYS), shown: [true, true] },
  { name: "no day", schedule: week(null), shown: [true, true] },
])("$name: shown as it is stored, and left so", async ({ schedule, shown }) => {
  const dialog = await open(schedule);
  expect([dialog.notificationScheduleActive, dialog.expertInputMode]).toEqual(shown);
  await dialog.cancel();
  // Lets any waiting timer run out, so that a late save would be noticed too.
  await vi.runAllTimersAsync();
  expect(save).not.toHaveBeenCalled();
  expect(closed).toHaveBeenCalled();
});

test("switched on, it is office hours on workdays, saved once when the person has finished", async () => {
  const dialog = await open();
  dialog.switchSchedule(true);
  // Each pause is shorter than the delay of 2000, and each change starts it anew. The changes come
  // at 0, 1900 and 3800, so the only save is due at 5800, and the clock stops at 5900.
  await vi.advanceTimersByTimeAsync(1900);
  dialog.changeSpan(hours(8, 16));
  await vi.advanceTimersByTimeAsync(1900);
  dialog.changeSpan(hours(8, 18));
  await vi.advanceTimersByTimeAsync(2100);
  expect(save.mock.calls).toEqual([[week(hours(8, 18), WORKDAYS)]]);
});

test.each([
  {
    name: "days there, hours here",
    elsewhere: week(hours(9, 17), ["monday", "sunday"]),
    // Only the hours differ from what was read here, so the days are taken from the store: 8 to 16
    // on Monday and Sunday.
    change: (dialog: ConfigureNotificationScheduleController) => dialog.changeSpan(hours(8, 16)),
    saved: week(hours(8, 16), ["monday", "sunday"]),
  },
  {
    name: "another day there",
    elsewhere: { ...week(hours(9, 17), WORKDAYS), monday: hours(10, 12) },
    // Monday was not touched here and keeps the 10 to 12 set elsewhere. Friday was edited here and
    // becomes null.
    change: (dialog: ConfigureNotificationScheduleController) => {
      dialog.activateExtendedMode();
      return dialog.editDay("friday");
    },
    saved: { ...week(hours(9, 17), WORKDAYS), monday: hours(10, 12), friday: null },
  },
])("what was set in another window stays: $name", async ({ elsewhere, change, saved }) => {
  // An answer without a span makes the day silent. No answer at all would mean that the person
  // changed nothing.
  provide(VlModalService, { showNotificationScheduleEditDay: async () => ({ span: undefined }) });
  const dialog = await open(week(hours(9, 17), WORKDAYS));
  // Changes the very object the cache hands out, as if a setting from elsewhere had come in. The
  // dialog compares with its own copy, which stays at 9 to 17 on workdays.
  Object.assign(stored!, elsewhere);
  await change(dialog);
  await vi.advanceTimersByTimeAsync(2100);
  expect(save.mock.calls).toEqual([[saved]]);
});

test("what was taken back after a lost answer is saved as it shows", async () => {
  const dialog = await open(week(hours(9, 17), WORKDAYS));
  provide(ServerErrorService, { report: () => undefined });
  // The week reaches the store, but the dialog sees only a failure and cannot know which of the
  // two happened.
  save.mockImplementationOnce((schedule: PresenceSchedule) => {
    stored = schedule;
    throw new Error("The answer got lost");
  });
  dialog.switchSchedule(false);
  await vi.advanceTimersByTimeAsync(2100);
  dialog.switchSchedule(true);
  // What shows is again the week first read, so comparing the two would find nothing to send. Only
  // the save without an answer makes closing send it once more.
  await dialog.cancel();
  await vi.runAllTimersAsync();
  expect(stored).toEqual(week(hours(9, 17), WORKDAYS));
});

test("an end before the beginning is not saved, and closing asks", async () => {
  const dialog = await open(week(hours(9, 17), WORKDAYS));
  dialog.changeSpan(hours(18, 8));
  // Well beyond the delay: the timer has run out and has refused to save hours from 18 to 8.
  await vi.advanceTimersByTimeAsync(3000);
  expect(dialog.errorEndDateAfterStartDate).toBe(true);
  // The first answer keeps the dialog open, the second closes it. Neither saves.
  confirm.mockResolvedValueOnce(false);
  await dialog.cancel();
  expect(closed).not.toHaveBeenCalled();
  confirm.mockResolvedValueOnce(true);
  await dialog.cancel();
  expect(closed).toHaveBeenCalled();
  expect(save).not.toHaveBeenCalled();
});

test("what waits to be saved gives way to a later choice, and ends with the sign-in", async () => {
  provide(VlModalService, { showNotificationScheduleEditDay: async () => ({ span: undefined }) });
  const dialog = await open(week(hours(9, 17), WORKDAYS));
  dialog.changeSpan(hours(8, 18));
  dialog.activateExtendedMode();
  // Editing a day saves at once and cancels the waiting timer. That one call already holds the new
  // hours, because the extended week was begun from them.
  await dialog.editDay("friday");
  await vi.advanceTimersByTimeAsync(2100);
  expect(save.mock.calls).toEqual([[week(hours(8, 18), WORKDAYS.slice(0, 4))]]);

  dialog.expertInputMode = false;
  dialog.changeSpan(hours(7, 18));
  // The waiting save remembers the number under which it was set up. With another number it does
  // nothing, and the count stays at one.
  inject(UserService).signInNumber++;
  await vi.advanceTimersByTimeAsync(2100);
  expect(save).toHaveBeenCalledOnce();
});

test("what was set comes back when the schedule is switched off and on again", async () => {
  const dialog = await open(week(hours(9, 17), ["monday"]));
  dialog.switchSchedule(false);
  await vi.advanceTimersByTimeAsync(2100);
  dialog.switchSchedule(true);
  await vi.advanceTimersByTimeAsync(2100);
  // Off is stored as whole days all week, so the store no longer knows about Monday. Only the
  // dialog's own memory can bring it back.
  expect(save.mock.calls).toEqual([[week(hours(0, 0))], [week(hours(9, 17), ["monday"])]]);
});
