import { expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { provide } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Article, ArticleComment } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import { ArticleCommentsService } from "./article-comments.service";
import type { ArticleWrapper } from "./article-wrapper";
import { ContentDataService } from "./content-data.service";
import { NewestChannelEntriesService } from "./newest-channel-entries.service";

test("a comment whose answer was lost is sent once, and counts once", async () => {
  const stored: ArticleComment[] = [];
  const createArticleComment = vi.fn(async (_channel, _article, text: string) => {
    const createdAt = new Date().toISOString();
    const comment = { commentId: "k1", text, authorUserId: "u3", createdAt };
    stored.push({ ...comment, documentEmbeddedGalleryIds: [] } as unknown as ArticleComment);
    throw new Error("The line was cut");
  });
  provide(ContentDataService, {
    createArticleComment,
    getArticleComments: async () => stored,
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
  await expect(comments.createArticleComment(wrapper, "Yes")).rejects.toThrow();
  take({ ...wrapper.article, countComments: 1 });
  const { comment } = await comments.createArticleComment(wrapper, "Yes");
  expect([comment.commentId, wrapper.article.countComments]).toEqual(["k1", 1]);
  expect(createArticleComment).toHaveBeenCalledOnce();
});
