import { VlLanguageService } from "@/base/language/vl-language.service";
import { LatestQuestion } from "@/base/requests/latest-question";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { PublicArticlesService } from "@/common/channels/public-articles.service";
import { StartService } from "@/common/start/start.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";

/** What one channel tells everybody. */
export class PublicOverviewController extends Controller {
  private readonly question = new LatestQuestion();
  private all?: ArticleWrapper[];

  constructor(private readonly channelId: () => string) {
    super();
  }

  override beforeEnter(): void {
    inject(StartService).onAppStartLoggedOut();
    void this.load();
  }

  get articleWrappers(): ArticleWrapper[] {
    return (this.all ?? []).filter(({ article }) => article.channelId === this.channelId());
  }

  get title(): string {
    const names = this.articleWrappers[0]?.article.channelNames;
    return inject(VlLanguageService).getLanguageContentViaContainer(names) ?? "";
  }

  /** What is there already stays where a new answer fails. */
  get state(): "loading" | "loaded" | "failed" {
    if (this.question.hasFailed) return "failed";
    return this.all ? "loaded" : "loading";
  }

  async load(isForced = false): Promise<void> {
    const load = () => inject(PublicArticlesService).load(isForced);
    this.all = (await this.question.ask(load)) ?? this.all;
  }
}
