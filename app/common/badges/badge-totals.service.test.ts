/*
 * Checks with fake timers that the totals start at zero, count once the page is drawn, and are
 * published once for a burst of changes. The sources of the numbers are replaced by plain lists,
 * of which the reactive one drives the recount.
 */
import { expect, test, vi } from "vitest";
import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { inject, provide } from "@/registry";
import { BadgeCacheService } from "./badge-cache.service";
import { BadgeTotalsService } from "./badge-totals.service";

test("ten changes in a row reach the title of the window as one", async () => {
  vi.useFakeTimers();
  const group = { id: "g1" };
  const groups = reactive([
    { group, badges: { sum: 0 } },
    { group, badges: { sum: 2 } },
    { group },
  ]);
  provide(GroupCacheService, { getGroupWrappers: () => groups as unknown as GroupWrapper[] });
  provide(TaskContainersService, { all: [] });
  provide(BadgeCacheService, { getDispatchMappingBadges: () => ["e1"] });
  const published = vi.fn();
  appEvents.on("badges:new-badges", published);

  const service = inject(BadgeTotalsService);
  // The first page is drawn without them.
  expect(service.totals.all).toBe(0);
  await vi.runAllTimersAsync();
  // The groups give 0, 2 and nothing, so 2; one delivered document makes it 3.
  expect([service.totals.group, service.totals.all]).toEqual([2, 3]);
  published.mockClear();
  for (let change = 0; change < 10; change++) {
    groups[0]!.badges!.sum++;
    // Five milliseconds are less than the calm of 100, so each change restarts the wait. Ten more
    // on top of 3 give the 13 in the title.
    await vi.advanceTimersByTimeAsync(5);
  }
  await vi.runAllTimersAsync();
  expect(published).toHaveBeenCalledTimes(1);
  expect(document.title).toMatch(/\(13\)$/);
});
