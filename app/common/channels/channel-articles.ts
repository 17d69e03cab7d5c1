import { computed } from "vue";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { inOrder } from "@/base/utils/in-order";
import { inTime } from "@/base/utils/in-time";
import { Config } from "@/config";
import { toDate } from "@/ui/date/server-date";
import type { Article } from "./article";
import type { ArticleList } from "./article-lists";
import { timesHere } from "./article-times";
import type { ArticleWrapper } from "./article-wrapper";
import type { ChannelType } from "./channel";

/** Where the posts of a channel come from, and where they are kept. */
interface ArticleSource {
  readonly list: ArticleList;
  readonly channelType: ChannelType | undefined;
  /** Those of the list that are there. */
  find(articleIds: readonly string[]): ArticleWrapper[];
  /** The first posts, or those after another one. */
  loadPage(size: number, fromArticleId?: string): Promise<ArticlePage>;
  loadDrafts(): Promise<() => Article[]>;
}

interface ArticlePage {
  hasMore: boolean;
  take(): Article[];
}

/** For drafts, in milliseconds. */
const LONGEST_WAIT = 1000;
/** So many are asked for at once at most. */
export const MOST_REFRESHED = 100;

/** The posts of one channel: what is published, page by page, and the drafts. */
export class ChannelArticles {
  private isPlaceKept = false;
  private readonly firstPage = new SharedLoad(async () => {
    const page = await this.source.loadPage(this.firstPageSize);
    // On phones, drafts stand above them, and would push down what somebody reads already.
    const isFirst = this.published.length === 0;
    if (isFirst && this.allDrafts.isRunning) {
      await inTime(LONGEST_WAIT, this.allDrafts.run()).catch(() => undefined);
    }
    return () => this.replace(page.take(), true, page.hasMore);
  });
  private readonly nextPage = new SharedLoad(async () => {
    const page = await this.source.loadPage(pageSize(), this.published.at(-1)?.article.id);
    return () => {
      const { list } = this.source;
      const ids = page.take().map(({ id }) => id);
      list.articleIds = [...new Set([...list.articleIds, ...ids])];
      list.moreArticlesAvailable = page.hasMore;
    };
  });
  private readonly allDrafts = new SharedLoad(async () => {
    const take = await this.source.loadDrafts();
    return () => this.replace(take(), false);
  });

  private readonly sortedPublished = computed(() => {
    const published = this.all.filter(({ article }) => article.published);
    return this.isStatic
      ? published.sort((a, b) => (a.article.position ?? 0) - (b.article.position ?? 0))
      : published.sort(
          ({ article: a }, { article: b }) =>
            Number(b.pinEnabled) - Number(a.pinEnabled) ||
            inOrder(b.publishedAt ?? "", a.publishedAt ?? ""),
        );
  });
  private readonly sortedDrafts = computed(() =>
    this.all
      .filter(({ article }) => !article.published)
      .sort(
        ({ article: a }, { article: b }) =>
          startOf(a) - startOf(b) ||
          Number(b.scheduledEnabled) - Number(a.scheduledEnabled) ||
          inOrder(b.createdAt, a.createdAt),
      ),
  );

  constructor(private readonly source: ArticleSource) {}

  /** Pinned ones first, then the newest; in some channels in the order of their authors. */
  get published(): readonly ArticleWrapper[] {
    return this.sortedPublished.value;
  }

  /** Those that nobody has given a date, the newest first, and then the others as they will come out. */
  get drafts(): readonly ArticleWrapper[] {
    return this.sortedDrafts.value;
  }

  /** When the next scheduled post comes out. */
  get nextStart(): number | undefined {
    const next = this.drafts.find(({ article }) => article.scheduledEnabled);
    return next && startOf(next.article);
  }

  get loadingState(): `posts_${LoadingState}` {
    return `posts_${this.firstPage.state(this.published.length === 0)}`;
  }

  get loadingStateDraft(): `draft_posts_${LoadingState}` {
    return `draft_posts_${this.allDrafts.state(this.drafts.length === 0)}`;
  }

  get moreArticlesAvailable(): boolean {
    return this.source.list.moreArticlesAvailable;
  }

  get isLoadingMore(): boolean {
    return this.nextPage.isRunning;
  }

  /** For a page that opens: how far somebody has scrolled the last time is of no interest any more. */
  beginAnew(): void {
    const { list } = this.source;
    const further = this.isStatic ? [] : this.published.slice(pageSize());
    if (further.length === 0) return;
    const ids = new Set(further.map(({ article }) => article.id));
    list.articleIds = list.articleIds.filter((id) => !ids.has(id));
    list.moreArticlesAvailable = true;
  }

  /**
   * Begins again with the first page, or with as many posts as are there where somebody may be reading
   * them. Whoever shows the posts sees whether it has failed.
   */
  async refresh({ keepsPlace = false } = {}): Promise<void> {
    this.isPlaceKept = keepsPlace;
    await Promise.allSettled([this.firstPage.runAgain(), this.allDrafts.runAgain()]);
  }

  /** Rejects where it fails. */
  async loadMore(): Promise<void> {
    if (this.moreArticlesAvailable) await this.nextPage.run();
  }

  /** For a post that has just been written, published or withdrawn. */
  add(articleId: string): void {
    const { list } = this.source;
    if (!list.articleIds.includes(articleId)) list.articleIds = [articleId, ...list.articleIds];
  }

  private get isStatic(): boolean {
    return this.source.channelType === "static_content";
  }

  /** A channel whose order is set by hand always shows as many as it did. */
  private get firstPageSize(): number {
    const shown = Math.min(MOST_REFRESHED, this.published.length);
    if (this.isStatic) return shown || pageSize();
    return Math.max(pageSize(), this.isPlaceKept ? shown : 0);
  }

  private get all(): ArticleWrapper[] {
    return this.source.find(this.source.list.articleIds);
  }

  /** Either what is published changes, or the drafts. */
  private replace(articles: Article[], isPublished: boolean, hasMore?: boolean): void {
    const { list } = this.source;
    const others = this.all.filter(({ article }) => article.published !== isPublished);
    const ids = [...articles.map(({ id }) => id), ...others.map(({ article }) => article.id)];
    list.articleIds = [...new Set(ids)];
    if (hasMore !== undefined) list.moreArticlesAvailable = hasMore;
  }
}

/** So many fill a screen. */
function pageSize(): number {
  const { height } = Config.ScreenDimensions;
  return height > 1600 ? 15 : height > 1000 ? 10 : 6;
}

function startOf(article: Article): number {
  const { publishedScheduledStart: start } = timesHere(article);
  return start ? toDate(start).getTime() : 0;
}
