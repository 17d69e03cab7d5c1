import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { ArticleCacheService } from "./article-cache.service";
import type { ArticleWrapper } from "./article-wrapper";
import { ContentDataService } from "./content-data.service";

/** The posts that a company shows to everybody, loaded once for all pages. */
export class PublicArticlesService {
  private loading?: { tenantKey: string | null; answer: Promise<ArticleWrapper[]> };

  /** The newest first. Rejects where there is no answer; whoever asks then asks anew. */
  load(isForced = false): Promise<ArticleWrapper[]> {
    const tenantKey = BASE_CONFIG.settings.serverTenantKey;
    if (isForced || this.loading?.tenantKey !== tenantKey) {
      const loading = { tenantKey, answer: this.ask() };
      this.loading = loading;
      loading.answer.catch(() => this.loading === loading && (this.loading = undefined));
    }
    return this.loading!.answer;
  }

  private async ask(): Promise<ArticleWrapper[]> {
    const articles = await inject(ServerErrorService).logged(
      "PublicOverviewCacheService: Error loading public articles",
      inject(ContentDataService).loadPublicArticles(),
    );
    return articles.map((article) => inject(ArticleCacheService).wrap(article, true));
  }
}
