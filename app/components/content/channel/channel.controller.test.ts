/*
 * Tests a channel page through its controller, with pretend caches and services that each test
 * provides for itself. Visits are played by hand: isVisited is set, then the methods for entering,
 * leaving or loading are called in the order the page would need. The tests cover scheduled posts,
 * the way back, links without an answer and the marks on new posts. Each of them finishes by
 * ending its controller.
 */
import { expect, test, vi } from "vitest";
import { reactive } from "vue";
import type { BadgesFromServer } from "@/common/badges/badge";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import type { Channel } from "@/common/channels/channel";
import type { ChannelArticles } from "@/common/channels/channel-articles";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { ChannelController } from "./channel.controller";

const MINUTE = 60_000;

test("an author who looks at a channel sees the scheduled post come out", async () => {
  vi.useFakeTimers();
  const refresh = vi.fn(async () => undefined);
  // Reactive, so that the controller can notice when the start of the next post is set later in
  // the test.
  const articles = reactive({
    beginAnew() {},
    published: [],
    nextStart: undefined as number | undefined,
    refresh,
  });
  provide(ArticleCacheService, { ofChannel: () => articles as unknown as ChannelArticles });
  provide(ChannelCacheService, {
    getChannelWrapper: () => undefined,
    getOrLoadChannelWrapper: async () => ({}) as ChannelWrapper,
  });
  provide(BadgeResetService, {});
  provide(ArticleOpenerService, { prepare: async () => undefined });
  provide(NavigationService, { navigateToChannelInternal() {} });

  const controller = new ChannelController("c1");
  controller.isVisited = true;
  controller.beforeEnter();
  // Moves no time but lets the promises begun on entering settle. The refreshes up to here are
  // then forgotten, so that only later ones count.
  await vi.advanceTimersByTimeAsync(0);
  refresh.mockClear();
  articles.nextStart = Date.now() + 5 * MINUTE;
  // One millisecond before the post is due.
  await vi.advanceTimersByTimeAsync(5 * MINUTE - 1);
  expect(refresh).not.toHaveBeenCalled();
  // Half a minute of leeway: the refresh has to come within 30 seconds of the start, not at the
  // exact moment.
  await vi.advanceTimersByTimeAsync(MINUTE / 2);
  expect(refresh).toHaveBeenCalled();

  controller.isVisited = false;
  controller.beforeLeave();
  await vi.advanceTimersByTimeAsync(0);
  refresh.mockClear();
  // The controller has not ended yet, so it is leaving the page that has to stop the refreshing.
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(refresh).not.toHaveBeenCalled();
  controller.end();
});

test("the way back leads from one channel up to the news, but to one that has others below it", () => {
  const known: Record<string, Partial<Channel>> = { c1: {}, above: { parent: true } };
  // Gives undefined for an id that is not known, as for the channel called gone below.
  const wrapperOf = (id: string) => known[id] && ({ channel: known[id] } as ChannelWrapper);
  provide(ArticleCacheService, { ofChannel: () => ({ beginAnew() {} }) as ChannelArticles });
  provide(ChannelCacheService, { getChannelWrapper: wrapperOf });
  const controller = new ChannelController("c2");
  const ways = ["c1", "above", "gone"].map((id) => controller.wayUp({ type: "channel", id }));
  // Only c1 is known and has no others below it, so only there the way up goes to the news. A
  // parent channel and an unknown one give no such way.
  expect(ways).toEqual(["myArticles", undefined, undefined]);
  expect(controller.wayUp({ type: "dashboard" })).toBeUndefined();
  controller.end();
});

test("a link to a channel waits for the line, and leads home only where there is no such channel", async () => {
  const replaceByHome = vi.fn();
  provide(ArticleCacheService, { ofChannel: () => ({ beginAnew() {} }) as ChannelArticles });
  provide(ArticleOpenerService, { prepare: async () => undefined });
  provide(NavigationService, { navigateToChannelInternal() {}, replaceByHome });
  // Throws at first, which stands for a lost line. Further down it gives undefined instead, which
  // is an answer: there is no such channel.
  const getOrLoadChannelWrapper = vi.fn(async (): Promise<ChannelWrapper | undefined> => {
    throw new Error("no answer");
  });
  provide(ChannelCacheService, { getChannelWrapper: () => undefined, getOrLoadChannelWrapper });
  const controller = new ChannelController("c1");
  controller.isVisited = true;
  await controller.load();
  // Without an answer the page stays and says so. Going home now would lose a link that may well
  // be good.
  expect([controller.isUnanswered, replaceByHome.mock.calls.length]).toEqual([true, 0]);

  getOrLoadChannelWrapper.mockResolvedValue(undefined);
  await controller.load();
  // The second load clears the sign of the missing answer and goes home exactly once.
  expect([controller.isUnanswered, replaceByHome.mock.calls.length]).toEqual([false, 1]);
  controller.end();
});

test("new posts are marked before they count as seen, also where a link leads here first", async () => {
  // Begins without badges, as when a link opens the app here. They appear only once untilKnown()
  // has run.
  const wrapper = {} as ChannelWrapper;
  const articles = { beginAnew() {}, published: [], refresh: async () => undefined };
  provide(ArticleCacheService, { ofChannel: () => articles as unknown as ChannelArticles });
  provide(ChannelCacheService, {
    getChannelWrapper: () => wrapper,
    getOrLoadChannelWrapper: async () => wrapper,
  });
  provide(BadgeCacheService, {
    async untilKnown() {
      wrapper.badgesFromServer = { articleNew: { values: [{ id: "a1" }] } } as BadgesFromServer;
    },
  });
  // Takes the badges away as a real reset would, so marks read only afterwards would find nothing.
  const reset = vi.fn(async () => void delete wrapper.badgesFromServer);
  provide(BadgeResetService, {
    resetBadgeChannelArticleNew: reset,
    resetBadgeChannelArticleReactionNew: reset,
  });
  const controller = new ChannelController("c1");
  // Leaving before anything was loaded must not count the posts as seen.
  controller.beforeLeave();
  expect(reset).not.toHaveBeenCalled();
  controller.isVisited = true;
  await controller.load();
  // Both resets have run and the badges are gone, yet the post is still marked: the marks were
  // taken before.
  expect([controller.marksOf("a1").isNew, reset.mock.calls.length]).toEqual([true, 2]);
  controller.end();
});
