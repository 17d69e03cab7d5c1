import { appEvents } from "@/base/events/app-events";
import { takeFirstNews } from "@/base/start/first-news";
import { BASE_CONFIG } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Article } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import type { ArticleWrapper } from "./article-wrapper";
import { ContentDataService } from "./content-data.service";

interface Load {
  tenantKey: string | null;
  answer: Promise<ArticleWrapper[]>;
  articles?: ArticleWrapper[];
  hasFailed?: boolean;
  /** Somebody waits for it where the page has said that there are no newer ones. */
  isNextTry?: boolean;
}

/** The posts that a company shows to everybody, loaded once for all pages. */
export class PublicArticlesService extends Live {
  private latest?: Load;
  private latestFine?: Load;

  constructor() {
    super();
    appEvents.on("visitor:online", () => {
      if (this.latest) this.load(true).catch(() => undefined);
    });
  }

  /** Those of the last load that has brought any, the newest first. */
  get articles(): ArticleWrapper[] | undefined {
    return isOfCompany(this.latestFine) ? this.latestFine?.articles : undefined;
  }

  /** What there is already stays where a new answer fails. */
  get state(): "loading" | "loaded" | "failed" {
    if (isOfCompany(this.latest) && this.latest?.hasFailed) return "failed";
    const isAwaited = this.latest !== this.latestFine && this.latest?.isNextTry;
    return this.articles && !isAwaited ? "loaded" : "loading";
  }

  /** Rejects where there is no answer; whoever asks then asks anew. */
  load(isForced = false): Promise<ArticleWrapper[]> {
    if (isForced || !isOfCompany(this.latest) || this.latest?.hasFailed) {
      this.latest = {
        tenantKey: BASE_CONFIG.settings.serverTenantKey,
        answer: this.ask(),
        isNextTry: this.latest?.hasFailed,
      };
      void this.follow(this.latest);
    }
    return this.latest!.answer;
  }

  private async follow(load: Load): Promise<void> {
    try {
      load.articles = await load.answer;
      if (load === this.latest) this.latestFine = load;
    } catch {
      load.hasFailed = true;
    }
  }

  private async ask(): Promise<ArticleWrapper[]> {
    const first = takeFirstNews<Article>(BASE_CONFIG.settings.serverTenantKey);
    const articles =
      (first && (await first)) ??
      (await inject(ServerErrorService).logged(
        "PublicOverviewCacheService: Error loading public articles",
        inject(ContentDataService).loadPublicArticles(),
      ));
    return articles.map((article) => inject(ArticleCacheService).wrap(article, true));
  }
}

function isOfCompany(load?: Load): boolean {
  return load?.tenantKey === BASE_CONFIG.settings.serverTenantKey;
}
