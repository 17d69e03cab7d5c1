import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { ArticleFeedService } from "@/common/channels/article-feed.service";
import { articleMarks } from "@/common/channels/article-marks";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { Config } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import { dashboardChoices } from "../dashboard-choices";

/** What could not be loaded may come by itself. */
const RETRY_PERIOD = 30_000;

/** The newest posts of all channels, and the one that stands out. Those of the last time are there at once. */
export class NewestPosts extends Live {
  private readonly feed = inject(ArticleFeedService);
  private readonly channels = inject(ChannelCacheService);
  private highlights = this.feed.storedArticles(true);
  private newest = this.feed.storedArticles();
  private running?: Promise<void>;
  hasFailed = false;

  /** Follows what happens in the channels until the answered function is called. */
  follow(): () => void {
    const load = () => void this.load();
    const endings = [
      appEvents.on("badges:channels", ({ grown }) => grown.includes("articleSum") && load()),
      appEvents.on("update:articles-changed", load),
      inject(VlUpdateService).onResumeOrOnline(load),
      inject(VlUpdateService).onInterval(() => this.hasFailed && load(), RETRY_PERIOD),
      // What is on its way is as many as were wanted before.
      watch(howMany, async (count, before) => {
        await this.running;
        if (count > before) load();
      }),
    ];
    return () => endings.forEach((end) => end());
  }

  get lead(): ArticleWrapper | undefined {
    return this.feed.present(this.highlights)[0];
  }

  /** As many as the screen is wide enough for. */
  get others(): ArticleWrapper[] {
    const { postsOnDesktop, postsOnMobile } = dashboardChoices();
    const isNarrow = Config.ScreenDimensions.width <= 768;
    const lead = this.lead?.article.id;
    return this.feed
      .present(this.newest)
      .filter(({ article }) => article.id !== lead)
      .slice(0, isNarrow ? postsOnMobile : postsOnDesktop);
  }

  get isLoading(): boolean {
    return this.running !== undefined;
  }

  /** There are none to show yet. */
  get isComing(): boolean {
    return this.isLoading && !this.lead && this.others.length === 0;
  }

  get isShown(): boolean {
    const { showsPosts, showsOnlyNewPosts } = dashboardChoices();
    const posts = [...(this.lead ? [this.lead] : []), ...this.others];
    if (!showsPosts) return false;
    if (this.hasFailed) return true;
    if (showsOnlyNewPosts) return posts.some((post) => this.isNew(post));
    return posts.length > 0 || this.isLoading;
  }

  /** Whoever asks while an answer is on its way waits for that one. */
  load(): Promise<void> {
    if (!dashboardChoices().showsPosts) return Promise.resolve();
    this.running ??= this.ask().finally(() => (this.running = undefined));
    return this.running;
  }

  private async ask(): Promise<void> {
    try {
      if (this.channels.getChannelWrappers().length === 0) await this.channels.loadChannelList();
      const [highlights, newest] = await Promise.all([
        this.feed.loadArticlesOfAllChannels(1, { highlightOnly: true }),
        // One of them may be the one that stands out.
        this.feed.loadArticlesOfAllChannels(howMany() + 1),
      ]);
      this.highlights = highlights.articleWrappers;
      this.newest = newest.articleWrappers;
      this.hasFailed = false;
    } catch {
      this.hasFailed = true;
    }
  }

  private isNew({ article }: ArticleWrapper): boolean {
    const channel = this.channels.getChannelWrapper(article.channelId);
    return articleMarks(article.id, channel?.badgesFromServer).isNew;
  }
}

/** For the widest screen on which they may stand. */
function howMany(): number {
  const { showsPosts, postsOnDesktop, postsOnMobile } = dashboardChoices();
  return showsPosts ? Math.max(postsOnDesktop, postsOnMobile) : 0;
}
