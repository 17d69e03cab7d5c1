import { expect, onTestFinished, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { provide } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Article, ArticleComment } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import { ArticleCommentsService, type CommentWrapper } from "./article-comments.service";
import type { ArticleWrapper } from "./article-wrapper";
import { ContentDataService } from "./content-data.service";
import { NewestChannelEntriesService } from "./newest-channel-entries.service";

test("a comment that is being edited while others load stays the one that is shown, with its new words", async () => {
  // The edit below answers with a later `lastModified` but leaves this array alone, so later loads
  // still bring "Yes" from the 24th.
  const stored = [{ commentId: "k1", text: "Yes", authorUserId: "u3", lastModified: "2026-12-24" }];
  provide(ContentDataService, {
    // Cloned, so that each load brings new objects, as a real answer would. Otherwise a change to
    // a shown comment could reach into `stored` and hide a mistake.
    getArticleComments: async () => structuredClone(stored) as ArticleComment[],
    updateArticleComment: async () =>
      ({ ...stored[0], text: "No", lastModified: "2026-12-25" }) as ArticleComment,
    translateComment: vi.fn(),
  });
  provide(UserService, {});
  provide(ArticleCacheService, {});
  provide(ServerErrorService, { logged: (_, answer) => answer, told: (_, answer) => answer });
  // No author can be found here, and the comments have to appear all the same.
  provide(UserCacheService, { getUser: () => Promise.reject(new Error("Not here")) });
  provide(DocumentLookupService, { findMetadataForArticleDocuments: async () => undefined });
  provide(NewestChannelEntriesService, { loadLatestEntriesForChannels: async () => undefined });
  const wrapper = { article: { id: "a1", channelId: "c1" } } as ArticleWrapper;
  const comments = new ArticleCommentsService();

  const shown = await comments.loadArticleComments(wrapper, () => []);
  // Held across the next load, like an open editor. The edit is made on this wrapper and must show
  // in `again`, so the second load has to keep it rather than replace it.
  const edited = shown[0]!;
  stored.push({ commentId: "k2", text: "Maybe", authorUserId: "u4", lastModified: "2026-12-24" });
  const again = await comments.loadArticleComments(wrapper, () => shown);
  await comments.updateArticleComment(wrapper, edited, "No");
  expect(again.map(({ comment }) => comment.text)).toEqual(["No", "Maybe"]);
  // This answer is from before the edit.
  const late = await comments.loadArticleComments(wrapper, () => again);
  // The loaded "Yes" is dated the 24th and the shown "No" the 25th, so the older answer must not
  // win.
  expect(late.map(({ comment }) => comment.text)).toEqual(["No", "Maybe"]);
});

test("likes whose answers were lost show what is stored, refused ones go, and so does a comment that is gone", async () => {
  const nobody = { userReactionTypes: [], userReactionTypesDetails: { LIKE: [] } };
  const mine = {
    userReactionTypes: ["LIKE"],
    userReactionTypesDetails: { LIKE: [{ userId: "u3" }] },
  };
  const article = { id: "a1", channelId: "c1" } as Article;
  const post = { article: { ...article, ...nobody } } as unknown as ArticleWrapper;
  const comment = { comment: { commentId: "k1", ...nobody } } as unknown as CommentWrapper;
  const take = (taken: Article) => Object.assign(post, { article: taken });
  // `fail` reads this at each call, so assigning a new status changes how the next press fails.
  let status = NO_ANSWER;
  const fail = () =>
    Promise.reject(new RequestFailure(status, undefined, {}, { method: "PUT", url: "" }));
  provide(ContentDataService, {
    setArticleReaction: fail,
    setCommentReaction: fail,
    // The stored comment carries the like, although the request that set it got no answer.
    // `loadArticle` below does the same for the post.
    getArticleComments: async () => [{ commentId: "k1", ...mine } as unknown as ArticleComment],
    translateComment: vi.fn(),
  });
  provide(UserService, { getUserId: () => "u3" });
  provide(ServerErrorService, {
    told: (_, answer) => answer,
    notFound: () => status === 404,
  });
  // Replaces the article inside the same wrapper, so `post` shows what was taken.
  provide(ArticleCacheService, {
    take,
    getArticle: () => post,
    loadArticle: async () => take({ ...article, ...mine } as unknown as Article),
  });
  const comments = new ArticleCommentsService();
  const press = async () => {
    await comments.toggleArticleReaction(post);
    await comments.toggleCommentReaction(post, comment);
    return [comments.isLiked(post.article), comments.isLiked(comment.comment)];
  };
  // Both requests fail without an answer, yet the likes stay, because that is what is stored.
  expect(await press()).toEqual([true, true]);
  status = 409;
  // Both are liked by now, so this press tries to take the likes back. The refusal with 409 must
  // leave them standing.
  expect(await press()).toEqual([true, true]);

  const deleted = vi.fn();
  // `on` returns the function that ends the subscription, so the listener doesn't outlive the
  // test.
  onTestFinished(appEvents.on("channel:comment-deleted", deleted));
  status = 404;
  await press();
  // The post's request fails with 404 as well, but only the comment is announced, once and by its
  // id.
  expect(deleted).toHaveBeenCalledExactlyOnceWith("k1");
});

test("a comment whose answer was lost is sent once, and counts once", async () => {
  const stored: ArticleComment[] = [];
  // While this is true, loading fails too, so the service can't find out whether its comment has
  // arrived and has to reject.
  let isCut = false;
  const createArticleComment = vi.fn(async (_channel, _article, text: string) => {
    const createdAt = new Date().toISOString();
    const comment = { commentId: "k1", text, authorUserId: "u3", createdAt };
    // Stored before the error is thrown: the back end has done its work, and only the answer is
    // missing.
    stored.push({ ...comment, documentEmbeddedGalleryIds: [] } as unknown as ArticleComment);
    throw new Error("The line was cut");
  });
  provide(ContentDataService, {
    createArticleComment,
    getArticleComments: async () => (isCut ? Promise.reject(new Error("It still is")) : stored),
    translateComment: vi.fn(),
  });
  provide(UserService, { getUserId: () => "u3" });
  provide(ServerErrorService, { notFound: () => false, told: (_, answer) => answer });
  provide(UserCacheService, { getUser: () => Promise.reject(new Error("Not here")) });
  provide(DocumentLookupService, { findMetadataForArticleDocuments: async () => undefined });
  provide(NewestChannelEntriesService, { loadLatestEntriesForChannels: async () => undefined });
  const wrapper = { article: { id: "a1", channelId: "c1", countComments: 0 } } as ArticleWrapper;
  // The post was loaded anew between the attempts, and knows of the comment.
  const take = (article: Article) => Object.assign(wrapper, { article }) as ArticleWrapper;
  provide(ArticleCacheService, { take });

  const comments = new ArticleCommentsService();
  isCut = true;
  await expect(comments.createArticleComment(wrapper, "Yes")).rejects.toThrow();
  isCut = false;
  // The count already includes the comment. The second attempt has to find it in `stored` and
  // leave the count at 1 instead of raising it to 2.
  take({ ...wrapper.article, countComments: 1 });
  const { comment } = await comments.createArticleComment(wrapper, "Yes");
  expect([comment.commentId, wrapper.article.countComments]).toEqual(["k1", 1]);
  expect(createArticleComment).toHaveBeenCalledOnce();
  // With a line again, nobody notices.
  stored.length = 0;
  // Creating throws again, but this time the comments can be loaded. The new comment is found
  // there, so the call resolves at the first attempt.
  const next = await comments.createArticleComment(wrapper, "No");
  expect([next.comment.text, stored.length]).toEqual(["No", 1]);
});
