/*
 * Drives the real controller through votes and saves, with the cache, the notifications and the
 * popups replaced. Each test opens its own poll with open, changes votes on the vm and looks at
 * what reaches vote. What others did meanwhile is played by giving reload another answer after the
 * controller has taken its first picture of the votes.
 */
import { expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import type { GroupEvent, PossibleEventDate } from "@/common/group-events/group-event";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EventVoteAndFinalizeController } from "./vote-and-finalize.controller";

/**
 * Without an answer the date counts as not voted on, while false is a stored no. The controller
 * treats these differently.
 */
const date = (id: string, day: number, answer?: boolean): PossibleEventDate => ({
  id,
  date: { year: 2026, month: 4, day },
  end: { year: 2026, month: 4, day },
  usersAlreadyVoted: answer === undefined ? [] : ["me"],
  currentUserHasPositivelyVoted: answer,
});

const success = vi.fn();

function open(...possibleEventDates: PossibleEventDate[]) {
  const vote = vi.fn(async (event: GroupEvent) => event);
  // Unless a test changes it, reload gives back the same event, so no option has moved. The event
  // declared below is read when this runs, not here.
  const reload = vi.fn(async (): Promise<GroupEvent | undefined> => event);
  // With no locations, save gives no advice to vote for one, and the second list sent is empty.
  const poll = { id: "e1", state: "VOTE", possibleEventDates, possibleLocations: [] };
  const event = poll as unknown as GroupEvent;
  provide(UserService, { getUserId: () => "me" });
  provide(EventCacheService, { find: () => event, reload, vote: vote as never });
  provide(NotificationFactory, { showWithSpinner() {}, success, info() {}, hide() {} });
  const parameters = { eventId: "e1", memberIds: ["me"], isFinalizeEventMode: false };
  return { vote, reload, event, vm: new EventVoteAndFinalizeController(parameters, () => {}) };
}

test("what is left open says no as soon as there is a vote", () => {
  const { vm } = open(date("d1", 1), date("d2", 2));
  const shown = () => vm.options.dates.map((option) => vm.ownVote(option));
  expect(shown()).toEqual(["none", "none"]);
  vm.toggle(vm.options.dates[1]!);
  expect(shown()).toEqual(["no", "yes"]);
});

test("a date that came later is not turned down before the person has seen that", async () => {
  // The first save turns the unanswered d2 into a no and stops there. The second finds nothing
  // open and sends d1.
  const { vm, vote } = open(date("d1", 1, true), date("d2", 2));
  await vm.save();
  expect(vote).not.toHaveBeenCalled();
  expect(vm.ownVote(vm.options.dates[1]!)).toBe("no");
  await vm.save();
  expect(vote).toHaveBeenCalledWith(expect.anything(), ["d1"], []);
});

test.each([
  { before: "other votes", answers: [true, false, false] },
  { before: "no votes", answers: [] },
])("what was voted in another window meanwhile stays, after $before", async ({ answers }) => {
  const [first, second, third] = answers;
  const { vm, vote, reload, event } = open(
    date("d1", 1, first),
    date("d2", 2, second),
    date("d3", 3, third),
  );
  // The other window took back d1 and added d2. Here d1 and d2 are as they were at opening, so the
  // stored no and yes win; d3 was changed here to a yes, which wins over the stored no. That
  // leaves d2 and d3.
  const possibleEventDates = [date("d1", 1, false), date("d2", 2, true), date("d3", 3, false)];
  reload.mockImplementation(async () => ({ ...event, possibleEventDates }));
  vm.toggle(vm.options.dates[2]!);
  await vm.save();
  expect(vote).toHaveBeenCalledExactlyOnceWith(expect.anything(), ["d2", "d3"], []);
});

test("no votes are sent to a poll that was closed meanwhile", async () => {
  const { vm, vote, reload, event } = open(date("d1", 1, true));
  const alert = vi.fn(async () => true);
  provide(VlPopupService, { alert: alert as never });
  // The record is the same everywhere.
  reload.mockImplementation(async () => Object.assign(event, { state: "FINALIZED" }));
  // The mock is shared, and earlier tests have saved with success.
  success.mockClear();
  await vm.save();
  expect(alert).toHaveBeenCalledOnce();
  expect(vote).not.toHaveBeenCalled();
  expect(success).not.toHaveBeenCalled();
});

test("a yes to a date that was moved meanwhile counts for no other one", async () => {
  const alert = vi.fn(async () => true);
  provide(VlPopupService, { alert: alert as never });
  const { vm, vote, reload, event } = open(date("d1", 1), date("d2", 2));
  // Keeps the id of d1 but moves it from day 1 to day 5, which also puts it behind d2.
  const possibleEventDates = [date("d1", 5), date("d2", 2)];
  reload.mockImplementation(async () => ({ ...event, possibleEventDates }));
  vm.toggle(vm.options.dates[0]!);
  await vm.save();
  expect([alert.mock.calls.length, vote.mock.calls.length]).toEqual([1, 0]);
  const shown = vm.options.dates.map((option) => [option.id, vm.ownVote(option)]);
  // The answer to d1 is dropped, as it was meant for day 1. The no for d2 came with the first
  // toggle and stays, since d2 has not moved.
  expect(shown).toEqual([
    ["d2", "no"],
    ["d1", "none"],
  ]);
  // Index 1 is d1 by now. The second save meets the same moved dates, which are already shown, and
  // goes through.
  vm.toggle(vm.options.dates[1]!);
  await vm.save();
  expect(vote).toHaveBeenCalledExactlyOnceWith(expect.anything(), ["d1"], []);
});
