/*
 * Drives the post list of one channel through ArticleCacheService, with an array in place of the
 * back end. Tests change that array, the channel or the user between calls, and the fakes read
 * these variables anew at each call, so a change shows in the next answer. What is compared are
 * the ids of published posts and drafts in the order in which the list gives them. Several tests
 * hold an answer back or never give one, to see what the list does meanwhile.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Config } from "@/config";
import { inject, provide } from "@/registry";
import type { Article } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import type { ChannelArticles } from "./channel-articles";
import { ChannelCacheService } from "./channel-cache.service";
import type { ChannelWrapper } from "./channel-wrapper";
import { ContentDataService } from "./content-data.service";

/** The first is the newest. */
const post = (number: number, changes: Partial<Article> = {}) =>
  ({
    id: `a${number}`,
    channelId: "c1",
    channelNames: {},
    published: true,
    pinEnabled: false,
    scheduledEnabled: false,
    publishedAt: `2026-01-${30 - number}`,
    createdAt: `2026-01-${30 - number}`,
    userReactionTypes: [],
    ...changes,
  }) as Article;

let backEnd: Article[];
let wrapper: Partial<ChannelWrapper>;
let user: Partial<UserService>;
let answerLater: Promise<void> | undefined;
let cache: ArticleCacheService;
let articles: ChannelArticles;

beforeEach(() => {
  // Up to a height of 1000, pageSize gives six, so the eight posts below make one full page and a
  // rest of two.
  Config.ScreenDimensions.height = 900;
  backEnd = Array.from({ length: 8 }, (_, index) => post(index + 1));
  wrapper = { channelType: "news_channel", isCurrentUserChannelAuthor: true };
  user = { signInNumber: 1, signedIn: () => true, getUserId: () => "me" };
  answerLater = undefined;
  provide(UserService, user);
  // Naming the author is a side errand that catches its own failure, so posts must appear without
  // it.
  provide(UserCacheService, { getUser: () => Promise.reject(new Error("offline")) });
  provide(ChannelCacheService, { getChannelWrapper: () => wrapper as ChannelWrapper });
  provide(ContentDataService, {
    async loadChannelArticlesInStatePublished(_channelId, fetchSize, fromArticleId) {
      const published = backEnd.filter((one) => one.published);
      // Without an id, findIndex gives -1 and the page starts at 0. After a6, which has index 5,
      // it starts at 6.
      const start = published.findIndex(({ id }) => id === fromArticleId) + 1;
      // The posts were picked before this wait, so an answer that is held back tells what was
      // published when it was asked for.
      await answerLater;
      // A copy, as over a network: what the cache does to its records must not reach the array,
      // nor the other way round.
      return structuredClone(published.slice(start, start + fetchSize));
    },
    loadChannelArticlesInStateDraft: async () =>
      structuredClone(backEnd.filter((one) => !one.published)),
  });
  cache = inject(ArticleCacheService);
  articles = cache.ofChannel("c1");
});

const published = () => articles.published.map(({ article }) => article.id).join(" ");
const drafts = () => articles.drafts.map(({ article }) => article.id).join(" ");

test("posts come page by page, and begin again with the first", async () => {
  await articles.refresh();
  expect(published()).toBe("a1 a2 a3 a4 a5 a6");
  expect(articles.moreArticlesAvailable).toBe(true);
  const first = articles.published[0];
  await articles.loadMore();
  expect(published()).toBe("a1 a2 a3 a4 a5 a6 a7 a8");
  expect(articles.moreArticlesAvailable).toBe(false);
  await articles.refresh();
  expect(published()).toBe("a1 a2 a3 a4 a5 a6");
  expect(articles.published[0]).toBe(first);
});

test("whose drafts do not come reads the posts after a moment", async () => {
  vi.useFakeTimers();
  inject(ContentDataService).loadChannelArticlesInStateDraft = () => new Promise(() => {});
  // Not awaited, because refresh waits for the drafts as well, and their promise never settles.
  void articles.refresh();
  // An empty list gives running drafts LONGEST_WAIT, 1000 ms, before it takes in its first page.
  // The clock moves just that far.
  await vi.advanceTimersByTimeAsync(1000);
  expect(published()).toBe("a1 a2 a3 a4 a5 a6");
});

test("a list that renews itself leaves people where they read", async () => {
  await articles.refresh();
  await articles.loadMore();
  // Index 6 is a7, which lies beyond the first page.
  backEnd.splice(6, 1);
  // Eight posts are shown, so firstPageSize is eight instead of six, and the seven that are left
  // all come back.
  await articles.refresh({ keepsPlace: true });
  expect(published()).toBe("a1 a2 a3 a4 a5 a6 a8");
  // Cuts the list to its first six at once, without a request, and so has to say again that there
  // are more.
  articles.beginAnew();
  expect(published()).toBe("a1 a2 a3 a4 a5 a6");
  expect(articles.moreArticlesAvailable).toBe(true);
});

test("a post that is withdrawn is a draft at once, whatever an older answer says", async () => {
  await articles.refresh();
  let answer = () => {};
  // Keeps the resolver, so that the test decides when the posts arrive.
  answerLater = new Promise((resolve) => (answer = resolve));
  const refresh = articles.refresh();
  await Promise.resolve();
  backEnd[1] = post(2, { published: false });
  cache.take(backEnd[1]);
  // Looked at while the request still hangs: the record that the cache has just taken must be
  // enough to move a2.
  expect([published(), drafts()]).toEqual(["a1 a3 a4 a5 a6", "a2"]);
  answer();
  await refresh;
  expect([published(), drafts()]).toEqual(["a1 a3 a4 a5 a6 a7", "a2"]);
});

// Neither draft has a start time, so the scheduled a9 precedes a8, although a8 is newer: the 22nd
// against the 21st. Only a9 belongs to "me", which is why it alone is left in a channel for
// everyone, even for an author.
test.each([
  { channelType: "news_channel", isCurrentUserChannelAuthor: true, sees: "a9 a8" },
  { channelType: "channel_for_everyone", isCurrentUserChannelAuthor: true, sees: "a9" },
  { channelType: "channel_for_everyone", isCurrentUserChannelAuthor: false, sees: "a9" },
  { channelType: "news_channel", isCurrentUserChannelAuthor: false, sees: "" },
] as const)(
  "of the drafts in a $channelType, this person sees: $sees",
  async ({ sees, ...one }) => {
    wrapper = one;
    backEnd = [
      post(8, { published: false }),
      post(9, { published: false, scheduledEnabled: true, authorUserId: "me" }),
    ];
    await articles.refresh();
    expect(drafts()).toBe(sees);
  },
);

// A 403 counts as loaded, with nothing to show, while a 500 is an error. The refresh itself
// rejects in neither case, as it waits with allSettled, so the state is the only place to see it.
test.each([
  { status: 403, says: "draft_posts_loaded" },
  { status: 500, says: "draft_posts_loading_error" },
])("drafts that are answered with $status: $says", async ({ status, says }) => {
  inject(ContentDataService).loadChannelArticlesInStateDraft = () =>
    Promise.reject(new RequestFailure(status, undefined, {}, { method: "GET", url: "" }));
  await articles.refresh();
  expect(articles.loadingStateDraft).toBe(says);
});

test("posts that were asked for before a sign-out are nobody's", async () => {
  const refresh = articles.refresh();
  // Changes while the posts are still under way, so their answer belongs to an earlier sign-in and
  // must be dropped.
  user.signInNumber = 2;
  await refresh;
  expect(published()).toBe("");
  // The new sign-in can load at once, and gets all eight posts instead of a page.
  await expect(cache.loadAllArticles("c1")).resolves.toHaveLength(8);
});
