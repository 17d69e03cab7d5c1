/*
 * Holds the feed of posts from all channels. It begins with the posts that are stored, replaces
 * them with a fresh first page and adds further pages on demand. Grown badges, changed articles,
 * entering the view and coming back after an error all lead to the same refresh, which keeps about
 * as many posts as are shown. Refreshes are numbered, and an answer that a newer refresh has
 * overtaken is dropped.
 */
import { appEvents } from "@/base/events/app-events";
import { storedEntry } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { ArticleFeedService } from "@/common/channels/article-feed.service";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { Controller } from "@/controller";
import { inject } from "@/registry";

/**
 * Lies outside the class, so the chosen style outlives the controller.
 */
const isListStyle = storedEntry<boolean>("articleStyleFlowActive");

const FIRST_PAGE = 16;
const NEXT_PAGE = 6;
const MOST_REFRESHED = 100;

/** Posts that stand below each other and come from one channel. */
interface FeedPart {
  channelWrapper: ChannelWrapper;
  articleWrappers: ArticleWrapper[];
}

/** The posts of all channels, the newest first. */
export class MyArticlesController extends Controller {
  private readonly feed = inject(ArticleFeedService);
  readonly channels = inject(ChannelCacheService);

  articleWrappers = this.feed.storedArticles();
  loadingState: "loading" | "loaded" | "error" = "loading";
  hasMore = false;
  isLoadingMore = false;
  hasFailedToLoadMore = false;
  private questions = 0;

  constructor() {
    super();
    this.untilEnd(
      appEvents.on("badges:channels", ({ grown }) => {
        if (grown.includes("articleSum")) void this.refresh({ keepsPlace: true });
      }),
      appEvents.on("update:articles-changed", () => void this.refresh({ keepsPlace: true })),
      inject(VlUpdateService).onResumeOrOnline(() => {
        // Loads only after a failure; posts that are already loaded are left as they are.
        if (this.loadingState === "error") void this.refresh({ keepsPlace: true });
      }),
    );
  }

  override beforeEnter(): void {
    void this.refresh({ keepsPlace: true });
    void inject(ArticleOpenerService).prepare();
  }

  get isListStyle(): boolean {
    return Boolean(isListStyle.value);
  }

  set isListStyle(isList: boolean) {
    isListStyle.value = isList;
  }

  /** Without those that were withdrawn or deleted since. */
  get present(): ArticleWrapper[] {
    return this.feed.present(this.articleWrappers);
  }

  partsOf(articleWrappers: readonly ArticleWrapper[]): FeedPart[] {
    const parts: FeedPart[] = [];
    for (const wrapper of articleWrappers) {
      const { channelId } = wrapper.article;
      const last = parts.at(-1);
      const channelWrapper = this.channels.getChannelWrapper(channelId);
      // Only neighbours are joined: posts from c1, c1, c2, c1 make three parts. A post whose
      // channel is not known is left out and does not split the part before it.
      if (last?.channelWrapper.channel.id === channelId) last.articleWrappers.push(wrapper);
      else if (channelWrapper) parts.push({ channelWrapper, articleWrappers: [wrapper] });
    }
    return parts;
  }

  /** Begins again with the first page, or with as many posts as are there: somebody may be reading them. */
  async refresh({ keepsPlace = false } = {}): Promise<void> {
    const count = keepsPlace ? Math.min(this.articleWrappers.length, MOST_REFRESHED) : 0;
    const question = ++this.questions;
    this.loadingState = "loading";
    try {
      // The channels have to be there first, since partsOf leaves out posts without one.
      if (this.channels.getChannelWrappers().length === 0) await this.channels.loadChannelList();
      // With 5 posts shown this asks for 16, with 40 for 40 and with 250 for 100.
      const page = await this.feed.loadArticlesOfAllChannels(Math.max(FIRST_PAGE, count));
      if (question !== this.questions) return;
      this.articleWrappers = page.articleWrappers;
      this.hasMore = page.moreDashboardArticlesAvailable;
      this.hasFailedToLoadMore = false;
      this.loadingState = "loaded";
    } catch {
      // The failure of an overtaken refresh must not cover the state of the newer one.
      if (question === this.questions) this.loadingState = "error";
    }
  }

  async showMore(): Promise<void> {
    const last = this.articleWrappers.at(-1);
    if (!last || !this.hasMore || this.isLoadingMore) return;
    // Takes the number without raising it: a refresh overtakes this page, but this page overtakes
    // no refresh. After a refresh, the page may no longer fit the end of the list.
    const question = this.questions;
    this.isLoadingMore = true;
    try {
      const options = { fromArticleId: last.article.id };
      const page = await this.feed.loadArticlesOfAllChannels(NEXT_PAGE, options);
      // Somebody is scrolling: to take the posts over and to draw them is too much for one frame.
      await untilDrawn();
      if (question !== this.questions) return;
      // The set compares objects, not ids, so a post on both pages is dropped only if it comes as
      // the same wrapper.
      this.articleWrappers = [...new Set([...this.articleWrappers, ...page.articleWrappers])];
      this.hasMore = page.moreDashboardArticlesAvailable;
      this.hasFailedToLoadMore = false;
    } catch {
      this.hasFailedToLoadMore = true;
    } finally {
      // Runs after the early return as well; otherwise no further page could be loaded.
      this.isLoadingMore = false;
    }
  }
}
