import { beforeEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { Article } from "./article";
import { ArticleActionsService } from "./article-actions.service";
import { ArticleCacheService } from "./article-cache.service";
import { ArticleChangesService } from "./article-changes.service";
import type { ArticleWrapper } from "./article-wrapper";
import type { ChannelArticles } from "./channel-articles";

const wrapperOf = (article: Partial<Article>) =>
  ({ article: { id: "a1", channelId: "c1", ...article } }) as ArticleWrapper;

/**
 * Gives back the post it got, so a pin that reaches it counts as done.
 */
const pinArticle = vi.fn(async (one: ArticleWrapper) => one);
const alert = vi.fn();
const unexpectedError = vi.fn();
let published: ArticleWrapper[];

// Clearing the mocks forgets earlier calls but keeps what pinArticle does. The service fetches its
// helpers while it is constructed, so each test creates it only after this.
beforeEach(() => {
  vi.clearAllMocks();
  const tell = () => undefined;
  provide(NotificationFactory, {
    showWithSpinner: tell,
    success: tell,
    successWithLongShowTime: tell,
    unexpectedError,
  });
  provide(VlPopupService, { alert });
  provide(ArticleCacheService, {
    // Reads the variable at each call, so a post that a test pushes later counts at once.
    ofChannel: () => ({ published }) as Pick<ChannelArticles, "published"> as ChannelArticles,
  });
  provide(ArticleChangesService, {
    pinArticle,
    // The back end has other plans.
    subscribeArticle: async () => wrapperOf({ notificationActive: false }),
  });
});

test("five posts stand at the top of a channel, and no sixth", async () => {
  const actions = new ArticleActionsService();
  published = Array.from({ length: 4 }, () => wrapperOf({ pinEnabled: true }));
  expect(await actions.togglePin(wrapperOf({ pinEnabled: false }))).toBe(true);
  published.push(wrapperOf({ pinEnabled: true }));
  expect(await actions.togglePin(wrapperOf({ pinEnabled: false }))).toBe(false);
  expect(alert).toHaveBeenCalledOnce();
  expect(await actions.togglePin(published[0]!)).toBe(true);
  // Two calls only: the refused sixth never got this far. Unpinning passes although five are
  // pinned.
  expect(pinArticle.mock.calls.map(([, isWanted]: unknown[]) => isWanted)).toEqual([true, false]);
});

test("nobody is told of a subscription that has not come about", async () => {
  await new ArticleActionsService().toggleSubscription(wrapperOf({ notificationActive: false }));
  expect(unexpectedError).toHaveBeenCalledOnce();
});
