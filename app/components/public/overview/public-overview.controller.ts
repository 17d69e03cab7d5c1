/*
 * Feeds the page of public articles, for one channel or for all. Entering reports the start
 * without sign-in and then loads the articles into the shared service. The getters read from that
 * service each time, so nothing is copied here that could grow old.
 */
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { PublicArticlesService } from "@/common/channels/public-articles.service";
import { StartService } from "@/common/start/start.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";

/** What one channel tells everybody; without a channel, what all of them do. */
export class PublicOverviewController extends Controller {
  private readonly posts = inject(PublicArticlesService);

  /**
   * A function and not a value, so the getters follow when the channel changes.
   */
  constructor(private readonly channelId: () => string | undefined = () => undefined) {
    super();
  }

  override beforeEnter(): void {
    inject(StartService).onAppStartLoggedOut();
    void this.load();
  }

  get articleWrappers(): ArticleWrapper[] {
    const channelId = this.channelId();
    const all = this.posts.articles ?? [];
    return channelId ? all.filter(({ article }) => article.channelId === channelId) : all;
  }

  get title(): string {
    if (!this.channelId()) return t("public-area.link.label.news");
    // The name comes from the channel's first article. Until one is loaded the title is empty.
    const names = this.articleWrappers[0]?.article.channelNames;
    return inject(VlLanguageService).getLanguageContentViaContainer(names) ?? "";
  }

  get state(): PublicArticlesService["state"] {
    return this.posts.state;
  }

  /** The page says what has failed. */
  async load(isForced = false): Promise<void> {
    // The rejection is dropped here because state carries the outcome to the page.
    await this.posts.load(isForced).catch(() => undefined);
  }
}
