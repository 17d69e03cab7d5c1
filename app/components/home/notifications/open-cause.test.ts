/*
 * Checks where opening a notification leads and what happens when its target is gone. Services are
 * replaced in the registry by spies and small stubs, so the tests see which call was made with
 * which ids. The second test goes through one task twice, first with the task module off and then
 * with it on, and also covers the words loaded for the same notification.
 */
import { expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { loadCauseWords } from "./cause-words";
import { openCause } from "./open-cause";

test("news of a comment lead to the end of its post", () => {
  const show = vi.fn();
  provide(NavigationService, {});
  provide(ArticleOpenerService, { show });
  const comment = { topType: "channel", topId: "c1", id: "k1", seen: false } as const;
  // The post is taken from parentId, here a1, since id k1 belongs to the comment. The answer is
  // false because the post lies over the open page.
  expect(openCause({ ...comment, type: "articleCommentNew", parentId: "a1" })).toBe(false);
  expect(show).toHaveBeenCalledWith({ channelId: "c1", id: "a1" }, { scrollToLastComment: true });
});

test("what is new of a task that is gone counts no longer, and nobody asks for it again; nor without tasks", async () => {
  const resetBadgeForOneTask = vi.fn(async () => undefined);
  const getOrLoadTask = vi.fn(async () => undefined);
  // The stub below reads this variable at each call, so changing it later switches the module on
  // without another provide.
  let taskEnabled = false;
  provide(TenantConfigurationService, { getTenantProperties: () => ({ taskEnabled }) as never });
  provide(NavigationService, { navigateToAllTasks: async () => undefined });
  provide(TasksCacheService, { getCachedTask: () => undefined, getOrLoadTask });
  provide(VlPopupService, { alert: () => Promise.resolve() as never });
  provide(BadgeResetService, { resetBadgeForOneTask });
  const task = { topType: "taskContainer", topId: "l1", parentId: "t1", id: "h1" } as const;
  const notification = { ...task, type: "taskTrashed", seen: false } as const;
  expect(openCause(notification)).toBe(false);
  expect((await loadCauseWords(notification)).taskTitle).toContain("does_not_exist_anymore");
  expect(getOrLoadTask).not.toHaveBeenCalled();

  taskEnabled = true;
  openCause(notification);
  // openCause does not hand out the promise of its background work, so the test has to wait for
  // the reset.
  await vi.waitFor(() => expect(resetBadgeForOneTask).toHaveBeenCalledWith("l1", "t1"));
  // Opening may already have asked for the task; from here only the requests made for the words
  // count.
  getOrLoadTask.mockClear();
  for (let start = 0; start < 2; start++) await loadCauseWords(notification);
  expect(getOrLoadTask).toHaveBeenCalledOnce();
});
