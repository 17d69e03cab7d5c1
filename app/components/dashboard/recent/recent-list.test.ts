/*
 * Checks the order of the recent list and its search, with three groups and one channel held in
 * memory. Fake timers stand in for the clock, so the pause between two changes of order can be
 * walked through exactly. The groups are reactive, since a new date has to be noticed by the list
 * that follows them.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { nextTick, reactive } from "vue";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { NewestChannelEntriesService } from "@/common/channels/newest-channel-entries.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { NewestEntriesService } from "@/common/messages/newest-entries.service";
import { provide } from "@/registry";
import { RecentList } from "./recent-list";

const groups = reactive(
  ["a", "b", "c"].map(
    (id) => ({ group: { id }, displayName: id, newestBadgeDate: `2026-12-0${id}` }) as GroupWrapper,
  ),
);
const news = { channel: { id: "n" }, name: "Büro" } as ChannelWrapper;

beforeEach(() => {
  vi.useFakeTimers();
  provide(GroupCacheService, { getGroupWrappers: () => groups });
  provide(ChannelCacheService, { getChannelWrappers: () => [news] });
  provide(NewestEntriesService, { follow: () => () => {} });
  provide(NewestChannelEntriesService, { refreshIfOutdated: async () => {} });
});

test("what is new comes first, but the order changes once in five seconds at most", async () => {
  const list = new RecentList();
  const end = list.follow();
  // An id such as "group a" is cut down to its letter.
  const order = () => list.shown.map(({ id }) => id.split(" ")[1]).join("");
  const write = async (index: number, date: string) => {
    groups[index]!.newestBadgeDate = date;
    // Vue runs watchers after the current step, so the change has to get through before the clock
    // moves on.
    await nextTick();
  };
  expect(order()).toBe("cban");

  await write(0, "2026-12-10");
  vi.advanceTimersByTime(500);
  expect(order()).toBe("acbn");

  await write(1, "2026-12-11");
  await write(2, "2026-12-12");
  // Both writes fall into the pause. At 5400 ms after the start the old order still stands, and at
  // 6000 ms both show in one change.
  vi.advanceTimersByTime(4900);
  expect(order()).toBe("acbn");
  vi.advanceTimersByTime(600);
  expect(order()).toBe("cban");

  // Neither capitals nor the missing dots of the "ü" keep the name from being found.
  list.searchInput = "BURO";
  expect(order()).toBe("n");
  end();
});
