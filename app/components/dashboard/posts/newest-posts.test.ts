/*
 * Takes the newest posts through a growing count and a failing request, with a feed and channels
 * that answer from memory. The settings are the real ones, so a changed setting reaches the posts
 * through the watch that follow sets up. It therefore has to be called before the count changes.
 */
import { expect, test, vi } from "vitest";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { ArticleFeedService } from "@/common/channels/article-feed.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { inject, provide } from "@/registry";
import { NewestPosts } from "./newest-posts";

test("more posts come as soon as more are wanted, and a failure shows where only news would", async () => {
  // No highlights come back, so there is no lead to be taken out of the others.
  const load = vi.fn(async (count: number, { highlightOnly = false } = {}) => ({
    articleWrappers: Array.from(
      { length: highlightOnly ? 0 : count },
      (_, id) => ({ article: { id: String(id) } }) as ArticleWrapper,
    ),
    moreDashboardArticlesAvailable: false,
  }));
  provide(ArticleFeedService, {
    storedArticles: () => [],
    present: (wrappers) => [...wrappers],
    loadArticlesOfAllChannels: load,
  });
  provide(ChannelCacheService, {
    // One channel is enough to keep the posts from asking for the channel list, which is not
    // provided here.
    getChannelWrappers: () => [{} as ChannelWrapper],
    getChannelWrapper: () => undefined,
  });
  const settings = inject(VlLocalSettings);
  const posts = new NewestPosts();
  const end = posts.follow();
  await posts.load();
  // On a narrow screen.
  expect(posts.others).toHaveLength(1);

  settings.setDashboardArticleCount(6);
  // Nobody calls load here: the watch sees the larger count and asks for 7, one more than wanted,
  // of which 6 are shown.
  await vi.waitFor(() => expect(posts.others).toHaveLength(6));

  settings.setDashboardShowArticlesOnlyIfThereAreNewArticles(true);
  expect(posts.isShown).toBe(false);
  load.mockRejectedValue(new Error("no answer"));
  await posts.load();
  // The failure is looked at before the question whether anything is new. The promise of load
  // itself does not reject.
  expect(posts.isShown).toBe(true);
  end();
});
