import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { ArticleCacheService } from "./article-cache.service";
import { newestArticles, newestHighlights } from "./article-lists";
import type { ArticleWrapper } from "./article-wrapper";
import { ChannelCacheService } from "./channel-cache.service";
import { ContentDataService } from "./content-data.service";

/** They fill the first screen of the next start. */
const MOST_STORED = 16;

interface DashboardArticlePage {
  articleWrappers: ArticleWrapper[];
  moreDashboardArticlesAvailable: boolean;
}

/** The posts of all channels in one list, the newest first. */
export class ArticleFeedService {
  private readonly data = inject(ContentDataService);
  private readonly articles = inject(ArticleCacheService);
  private readonly channels = inject(ChannelCacheService);
  private readonly serverErrors = inject(ServerErrorService);

  /** The first page as it was the last time, without those that are gone since. */
  storedArticles(highlightOnly = false): ArticleWrapper[] {
    return this.articles
      .find(stored(highlightOnly).value ?? [])
      .filter(({ article }) => article.published);
  }

  /** Of posts that are shown, those that nobody has withdrawn or deleted since. */
  present(wrappers: readonly ArticleWrapper[]): ArticleWrapper[] {
    return this.articles
      .find(wrappers.map(({ article }) => article.id))
      .filter(({ article }) => article.published);
  }

  /** The page after a post, or the first one. Rejects where there is no answer. */
  async loadArticlesOfAllChannels(
    count: number,
    {
      fromArticleId,
      highlightOnly = false,
    }: { fromArticleId?: string; highlightOnly?: boolean } = {},
  ): Promise<DashboardArticlePage> {
    const channelIds = this.channels
      .getChannelWrappers()
      .filter(({ channelType, channel }) => {
        return channelType !== "static_content" && !channel.options?.dashboardDisabled;
      })
      .map(({ channel }) => channel.id);
    if (channelIds.length === 0) return NOTHING;
    try {
      const take = await this.articles.ask(() =>
        this.data.searchArticles(channelIds, count + 1, fromArticleId, highlightOnly),
      );
      const ids = take().map(({ id }) => id);
      const page = ids.slice(0, count);
      if (!fromArticleId) stored(highlightOnly).value = page.slice(0, MOST_STORED);
      return {
        articleWrappers: this.articles.find(page),
        moreDashboardArticlesAvailable: ids.length > count,
      };
    } catch (error) {
      if (!this.serverErrors.notFound(error)) throw error;
      stored(highlightOnly).value = [];
      return NOTHING;
    }
  }
}

const NOTHING: DashboardArticlePage = {
  articleWrappers: [],
  moreDashboardArticlesAvailable: false,
};

const stored = (highlightOnly: boolean) => (highlightOnly ? newestHighlights : newestArticles);
