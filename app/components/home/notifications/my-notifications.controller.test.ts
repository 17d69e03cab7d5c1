/*
 * Drives the notifications panel through its public methods, with its services replaced in the
 * registry by small fakes. The fakes read groups and unread when they are called, so a test sets
 * these first and then calls open, which shows the panel and waits for its first list. Tests of
 * retries and of drawing ahead build the controller themselves and move fake time forward step by
 * step.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import type { BadgeHistory, BadgeHistoryEntry } from "@/common/badges/badge";
import { BadgeDataService } from "@/common/badges/badge-data.service";
import { BadgeTotalsService } from "@/common/badges/badge-totals.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { MyNotificationsController } from "./my-notifications.controller";

let groups: GroupWrapper[];
/**
 * Stands for the total of all badges. When it is above the unread entries in the history, the
 * panel adds what the history lacks.
 */
let unread: number;
const loadBadgeHistoryForUser = vi.fn<() => Promise<BadgeHistory>>();
const setHistorySeenDate = vi.fn(async () => undefined);

/** One a minute, the newest first. */
const history = (count: number, seenFrom = count): BadgeHistory => ({
  lastDisplay: "2026-12-01T10:50",
  badges: Array.from({ length: count }, (_, index) => ({
    id: `m${index}`,
    type: "messageNew",
    topType: "group",
    topId: "g1",
    createdAt: `2026-12-01T10:${String(59 - index).padStart(2, "0")}`,
    seen: index >= seenFrom,
  })) satisfies BadgeHistoryEntry[],
});

/**
 * Holds only the fields these tests need; the cast hides the rest from the type check.
 */
const group = (id: string, badges: object, badgesFromServer = {}) =>
  ({ group: { id }, badges, badgesFromServer }) as GroupWrapper;

async function open(answer: BadgeHistory): Promise<MyNotificationsController> {
  loadBadgeHistoryForUser.mockResolvedValue(answer);
  const panel = new MyNotificationsController();
  panel.show();
  // The list arrives only after the frame is drawn and the load has answered, so checks made right
  // after show would see an empty panel.
  await vi.waitFor(() => expect(panel.list).toBeDefined());
  return panel;
}

beforeEach(() => {
  [groups, unread] = [[], 0];
  vi.clearAllMocks();
  // This one never calls back, so nothing loads until a test shows the panel.
  provide(VlUpdateService, { afterStartup: () => () => {} });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ groupEnabled: true }) as never,
  });
  // A function over the variable, so that groups assigned later in a test are still seen.
  provide(GroupCacheService, { getGroupWrappers: () => groups });
  provide(ChannelCacheService, { getChannelWrappers: () => [] });
  provide(TaskContainersService, { all: [] });
  provide(BadgeDataService, { loadBadgeHistoryForUser, setHistorySeenDate });
  provide(BadgeTotalsService, {
    // A getter for the same reason: a plain value would stay at the 0 set above.
    get totals() {
      return { all: unread } as never;
    },
  });
});

test("twenty are shown, the others follow; what is new since the last look stands apart", async () => {
  const panel = await open(history(25));
  // The minutes run down from 59, and the last look was at 10:50. Index 9 is exactly 10:50 and
  // still counts as new, so the old ones begin at index 10.
  expect([panel.shown.length, panel.firstOld]).toEqual([20, 10]);
  panel.showMore();
  expect(panel.shown).toHaveLength(25);
  expect(setHistorySeenDate).toHaveBeenCalled();
});

test("the filter leaves all that is unread, and groups to come back to stand first", async () => {
  groups = [group("g2", { groupUnread: true }), group("g3", {})];
  const panel = await open(history(40, 30));
  expect(panel.shown[0]).toMatchObject({ topId: "g2", type: "vlGroupMarkedAsUnread" });
  panel.toggleShowOnlySeen();
  // 30 unread entries and the one marked group. The filter also raises the limit from 20 to 100
  // rows, otherwise the list would be cut.
  expect(panel.shown).toHaveLength(31);
});

test("whoever plays with the filter is told once that it is well done", async () => {
  const success = vi.fn();
  // Must come before open, because the controller injects this service while it is being built.
  provide(NotificationFactory, { success });
  const panel = await open(history(1));
  const told = Array.from({ length: 6 }, () => {
    panel.toggleShowOnlySeen();
    return success.mock.calls.length;
  });
  // The fifth change in a row brings the praise. The sixth counts on past five and so brings none.
  expect(told).toEqual([0, 0, 0, 0, 1, 1]);
});

test("what counts as unread is there, also when the history has forgotten it", async () => {
  const messageNew = { values: [{ id: "m0" }, { id: "old" }] };
  groups = [group("g1", { sum: 2 }, { messageNew })];
  // Two are unread but the history knows one, which makes the panel look into the groups. There m0
  // turns up again, yet it is listed once.
  unread = 2;
  const panel = await open(history(1));
  expect(panel.shown.map(({ id }) => id)).toEqual(["m0", "old"]);
});

test("posts have their names, also those that the history has forgotten", async () => {
  const findArticleInfos = vi.fn(async (ids: string[]) => ids.map((articleId) => ({ articleId })));
  provide(ArticleCacheService, { findArticleInfos: findArticleInfos as never });
  const articleNew = { values: [{ id: "a1" }] };
  const channel = { channel: { id: "c1" }, badges: { sum: 1 }, badgesFromServer: { articleNew } };
  provide(ChannelCacheService, { getChannelWrappers: () => [channel as never] });
  unread = 1;
  const panel = await open(history(0));
  // The list does not wait for the names, so they may come after open has returned.
  await vi.waitFor(() => expect(panel.articleNames.infos).toHaveProperty("a1"));
});

test("a failed load is tried again, after longer and longer waits, until the frame is gone", async () => {
  vi.useFakeTimers();
  loadBadgeHistoryForUser.mockRejectedValue(new Error("offline"));
  const panel = new MyNotificationsController();
  panel.show();
  const callsAfter = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time);
    return loadBadgeHistoryForUser.mock.calls.length;
  };
  // The first retry follows after 3000 ms: one call at 2900, two at 3100.
  expect([await callsAfter(2900), await callsAfter(200)]).toEqual([1, 2]);
  // The wait has grown by 10,000 to 13,000 ms, so the third call falls between 15,900 and 16,100
  // ms after the start.
  expect([await callsAfter(12_800), await callsAfter(200)]).toEqual([2, 3]);
  panel.end();
  // The next wait would have been 23,000 ms; ending the controller clears that timer.
  expect(await callsAfter(100_000)).toBe(3);
});

test("before the panel opens, its first rows are drawn, but not while somebody signs out", async () => {
  vi.useFakeTimers();
  // Runs the load at once and returns an empty function to unsubscribe with. The panel stays
  // closed throughout, which is what makes it draw ahead.
  const afterStartup = (load: () => void) => (load(), () => {});
  provide(VlUpdateService, { afterStartup });
  loadBadgeHistoryForUser.mockResolvedValue(history(20));
  const idle: (() => void)[] = [];
  // Idle callbacks are collected instead of run, so the test decides when each step of drawing
  // goes on.
  vi.stubGlobal("requestIdleCallback", (run: () => void) => idle.push(run));
  const panel = new MyNotificationsController();
  const rowsAfterIdle = async () => {
    // Long enough for the delayed first load to finish and for the next step to queue its idle
    // callback.
    await vi.advanceTimersByTimeAsync(60_000);
    idle.shift()!();
    await vi.advanceTimersByTimeAsync(0);
    return panel.shown.length;
  };
  const drawn = await rowsAfterIdle();
  expect(drawn).toBeGreaterThan(0);
  // Drawing compares this number with the one it began with and stops when they differ, so the
  // next idle moment adds no rows.
  inject(UserService).signInNumber++;
  expect(await rowsAfterIdle()).toBe(drawn);
  panel.end();
});

test("a tap on what the phone says of a task opens it", () => {
  const getOrLoadTask = vi.fn(async () => undefined);
  provide(TasksCacheService, { getOrLoadTask });
  provide(NavigationService, { navigateToAllTasks: async () => undefined });
  const panel = new MyNotificationsController();
  // The listener is set up in the constructor, so the panel need not be shown for this.
  appEvents.emit("push-notification:clicked", { taskContainerId: "l1", taskId: "t1" });
  expect(getOrLoadTask).toHaveBeenCalledExactlyOnceWith("t1");
  panel.end();
});
