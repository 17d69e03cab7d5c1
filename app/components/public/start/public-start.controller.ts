/*
 * Splits the posts of the shared service into one lead and the others, cut to the number that the
 * tenant sets for this width of window. The getters work it out anew at each read; the only state
 * kept here is the id of the lead, which load notes before it asks for posts. Without a tenant key
 * nothing is loaded at the start, and after startup the visitor is sent to the start route.
 */
import { appRouter } from "@/base/router/app-router";
import { postCounts } from "@/base/tenant/post-counts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { PublicArticlesService } from "@/common/channels/public-articles.service";
import { isHighlighted } from "@/common/channels/public-posts";
import { StartService } from "@/common/start/start.service";
import { BASE_CONFIG, Config } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";

/** The first screen of most visitors. */
export class PublicStartController extends Controller {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly news = inject(PublicArticlesService);
  private leadId?: string;

  constructor() {
    super();
    if (BASE_CONFIG.settings.serverTenantKey) void this.load();
    this.untilEnd(inject(VlUpdateService).afterStartup(() => this.needTenant()));
  }

  override beforeEnter(): void {
    inject(StartService).onAppStartLoggedOut();
  }

  get title(): string {
    return this.tenant.getTitle();
  }

  get state(): PublicArticlesService["state"] {
    return this.news.state;
  }

  /** The post on top. It stays there as long as the company highlights it, whatever comes after it. */
  get lead(): ArticleWrapper | undefined {
    const highlights = this.all.filter(({ article }) => isHighlighted(article));
    // With b remembered and n and b highlighted, b stays. Once b has lost its highlight, or before
    // any is remembered, the first in the list leads.
    return highlights.find(({ article }) => article.id === this.leadId) ?? highlights[0];
  }

  get posts(): ArticleWrapper[] {
    // Highlights go before the cut, so they use up none of the places.
    return this.all.filter(({ article }) => !isHighlighted(article)).slice(0, this.mostPosts);
  }

  async load(isForced = false): Promise<void> {
    // Must come before the wait: afterwards the list may be the new one, whose first highlight
    // would take the place.
    this.leadId = this.lead?.article.id;
    // The page says what has failed.
    await this.news.load(isForced).catch(() => undefined);
  }

  private get all(): ArticleWrapper[] {
    return this.news.articles ?? [];
  }

  private get mostPosts(): number {
    const { desktop, mobile } = postCounts(this.tenant.getTenantProperties());
    // A width of 768 still counts as mobile, 769 as desktop.
    return Config.ScreenDimensions.width <= 768 ? mobile : desktop;
  }

  private needTenant(): void {
    if (!BASE_CONFIG.settings.serverTenantKey) void appRouter.push({ name: "start" });
  }
}
