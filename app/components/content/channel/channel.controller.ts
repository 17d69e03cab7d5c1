import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import type { BadgesFromServer } from "@/common/badges/badge";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { type ArticleMarks, articleMarks } from "@/common/channels/article-marks";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { Config } from "@/config";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { NavigationHistoryEntry } from "@/ui/navigation/navigation-history";
import { NavigationService } from "@/ui/navigation/navigation.service";
import type { PlaceType } from "@/ui/navigation/places";

/** One choice for all channels. Until it is made, phones keep their room for the posts. */
const hidesDrafts = storedEntry<boolean>("hideDraftAndScheduledArticles");

/** The back end looks at its clock only from time to time. */
const LATENESS = 10_000;
/** Longer ones end at once. */
const LONGEST_TIMER = 24 * 60 * 60 * 1000;

/** The page of one channel. */
export class ChannelController extends Controller {
  private readonly channels = inject(ChannelCacheService);
  private readonly articleCache = inject(ArticleCacheService);
  private readonly badges = inject(BadgeResetService);
  private readonly navigation = inject(NavigationService);

  hasFailedToLoadMore = false;
  /** Nobody knows yet whether there is such a channel. */
  isUnanswered = false;
  /** What was new when the visit began, and what has come since: it stays marked until the next one. */
  private news: BadgesFromServer[] = [];
  private hasMarkedNews = false;
  private appearing?: ReturnType<typeof setTimeout>;

  constructor(readonly channelId: string) {
    super();
    this.articles.beginAnew();
    this.untilEnd(
      watch(
        () => (this.isVisited ? this.articles.nextStart : undefined),
        () => this.awaitNextPost(),
      ),
      () => clearTimeout(this.appearing),
      appEvents.on("badges:channels", ({ id, grown }) => {
        if (id !== this.channelId || !this.isVisited || grown.length === 0) return;
        void this.articles.refresh({ keepsPlace: true });
        this.noteNews();
        this.resetBadges();
      }),
      inject(VlUpdateService).onResumeOrOnline(() => {
        if (this.isUnanswered) return void this.load();
        const hasFailed = this.articles.loadingState.endsWith("error");
        if (hasFailed && this.isVisited) void this.articles.refresh({ keepsPlace: true });
      }),
    );
  }

  override beforeEnter(): void {
    this.news = [];
    this.hasMarkedNews = false;
    this.navigation.navigateToChannelInternal(this.channelId);
    void this.load();
    void inject(ArticleOpenerService).prepare();
  }

  override beforeLeave(): void {
    // Whoever goes on before the app knows what is new has not seen it.
    if (this.hasMarkedNews) this.resetBadges();
  }

  get wrapper(): ChannelWrapper | undefined {
    return this.channels.getChannelWrapper(this.channelId);
  }

  get children(): ChannelWrapper[] {
    return this.channels.getChildChannelWrappers(this.channelId);
  }

  /** Back to the news, and not through all channels that were open before; but to one that has others below it. */
  wayUp({ type, id = "" }: NavigationHistoryEntry): PlaceType | undefined {
    const before = type === "channel" ? this.channels.getChannelWrapper(id) : undefined;
    return before && !before.channel.parent ? "myArticles" : undefined;
  }

  get articles() {
    return this.articleCache.ofChannel(this.channelId);
  }

  get areDraftsHidden(): boolean {
    return hidesDrafts.value ?? Config.ScreenDimensions.isPhone;
  }

  set areDraftsHidden(areHidden: boolean) {
    hidesDrafts.value = areHidden;
  }

  get mayWrite(): boolean {
    return Boolean(this.wrapper && this.channels.currentUserMayCreatePostOrArticle(this.wrapper));
  }

  /** Whoever deletes the channel is led home by the cache. */
  editChannel(): void {
    void inject(VlModalService).showEditChannel({ channelWrapper: this.wrapper });
  }

  openArticleSortDialog(): void {
    void inject(VlModalService).showReorderChannelArticles({ channelWrapper: this.wrapper! });
  }

  marksOf = (articleId: string): ArticleMarks => {
    const marks = this.news.map((badges) => articleMarks(articleId, badges));
    return {
      isNew: marks.some(({ isNew }) => isNew),
      hasNewReaction: marks.some(({ hasNewReaction }) => hasNewReaction),
      hasNewComment: marks.some(({ hasNewComment }) => hasNewComment),
      hasNewCommentReaction: marks.some(({ hasNewCommentReaction }) => hasNewCommentReaction),
    };
  };

  async load(): Promise<void> {
    const wrapper = await this.channels.getOrLoadChannelWrapper(this.channelId).catch(() => null);
    this.isUnanswered = wrapper === null;
    if (!this.isVisited || wrapper === null) return;
    if (!wrapper) {
      // Whoever was led to a post hears why it can't be read, and is led on then.
      const isOfPost = Boolean(appRouter.currentRoute.value.query.articleId);
      return isOfPost ? undefined : this.navigation.replaceByHome();
    }
    this.noteNews();
    // What is stored is to be seen before anything else is done.
    if (this.articles.published.length > 0) await untilDrawn();
    await Promise.all([this.articles.refresh({ keepsPlace: true }), this.markNews()]);
  }

  refresh(): Promise<void> {
    return this.articles.refresh();
  }

  async loadMore(): Promise<void> {
    try {
      await this.articles.loadMore();
      this.hasFailedToLoadMore = false;
    } catch {
      this.hasFailedToLoadMore = true;
    }
  }

  /** Others get a badge for a scheduled post that comes out, its author doesn't. */
  private awaitNextPost(): void {
    clearTimeout(this.appearing);
    const { nextStart } = this.articles;
    if (!this.isVisited || nextStart === undefined) return;
    const delay = Math.max(0, nextStart - Date.now()) + LATENESS;
    this.appearing = setTimeout(
      () => void this.articles.refresh({ keepsPlace: true }).then(() => this.awaitNextPost()),
      Math.min(delay, LONGEST_TIMER),
    );
  }

  /** A link, or a reload, may lead here before the app knows what is new. */
  private async markNews(): Promise<void> {
    await inject(BadgeCacheService).untilKnown();
    if (!this.isVisited) return;
    this.noteNews();
    this.hasMarkedNews = true;
    this.resetBadges();
  }

  private noteNews(): void {
    const badges = plain(this.wrapper?.badgesFromServer);
    if (badges) this.news.push(badges);
  }

  /** New comments are seen where they stand: in their posts. */
  private resetBadges(): void {
    if (!this.wrapper) return;
    void this.badges.resetBadgeChannelArticleNew(this.wrapper);
    void this.badges.resetBadgeChannelArticleReactionNew(this.wrapper);
  }
}
