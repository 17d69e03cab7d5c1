import {
  isNavigationFailure,
  type LocationQuery,
  NavigationFailureType,
  type RouteLocationNormalized,
} from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { appRouter, stepBack, untilArrived } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { untilIdle } from "@/base/utils/until-idle";
import { BASE_CONFIG } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { Article } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import type { ArticleMarks } from "./article-marks";
import { pathOfArticle } from "./article-text";
import type { ArticleWrapper } from "./article-wrapper";
import { ChannelCacheService } from "./channel-cache.service";
import type { ChannelWrapper } from "./channel-wrapper";
import { PublicArticlesService } from "./public-articles.service";
import { sayArticleIsGone } from "./told-of-article";

/** How a post is to open, beyond what its address says. */
export interface OpeningWishes {
  scrollToLastComment?: boolean;
  showFooterTextArea?: boolean;
  /** What was new of it where the person has found it. */
  marks?: ArticleMarks;
}

type FoundArticle = { articleWrapper: ArticleWrapper } & (
  { channelWrapper: ChannelWrapper } | { showForPublicArea: true }
);

/**
 * The address says which post is open, so that links, the browser's buttons and a new window all lead to
 * the same one dialog. Whoever opens a post only names it there.
 */
export class ArticleOpenerService {
  private openArticleId?: string;
  private wishes: OpeningWishes = {};
  private isPuttingPageBelow = false;

  constructor() {
    appRouter.afterEach((to, _from, failure) => {
      // A notification about the post that is open closes it, and leads to the same address.
      const isThere = isNavigationFailure(failure, NavigationFailureType.duplicated);
      if (!failure || isThere) void this.follow(to);
    });
    // Where it leads, the navigation knows.
    appEvents.on("push-notification:clicked", ({ type, articleId }) => {
      const scrollToLastComment = type === "CHANNEL_ARTICLE_COMMENT";
      if (articleId) this.wishes = { scrollToLastComment };
    });
  }

  /** For links, which people can also open in a new window. */
  addressOf({ channelId, id }: Pick<Article, "channelId" | "id">, isForPublicArea = false): string {
    return `#${pathOfArticle(channelId, id, isForPublicArea)}`;
  }

  /** Whoever sees posts soon opens one. */
  async prepare(): Promise<void> {
    await untilDrawn();
    await untilIdle();
    await inject(VlModalService)
      .preloadChannelArticle()
      .catch(() => undefined);
  }

  async show(
    { channelId, id }: Pick<Article, "channelId" | "id">,
    wishes: OpeningWishes = {},
  ): Promise<void> {
    const { params, query } = appRouter.currentRoute.value;
    this.wishes = wishes;
    const isOfPage = params.channelId === channelId;
    const named = { ...query, channelId: isOfPage ? undefined : channelId, articleId: id };
    await appRouter.push({ query: named });
  }

  private async follow(to: RouteLocationNormalized): Promise<void> {
    const articleId = String(to.query.articleId ?? "");
    const isForPublicArea = String(to.name).startsWith("public.main.");
    const showsArticles = isForPublicArea || /^(home\.main\.|content_clean$)/.test(String(to.name));
    if (!showsArticles || articleId === (this.openArticleId ?? "")) return;
    if (this.isPuttingPageBelow) return;
    // A dialog that shows another post closes by itself.
    this.openArticleId = articleId;
    if (!articleId) return;
    const wishes = this.wishes;
    this.wishes = {};
    await new Promise<void>((resolve) => inject(VlUpdateService).afterStartup(resolve));
    const channelId = String(to.query.channelId ?? to.params.channelId);
    const found = isForPublicArea
      ? await this.findPublic(articleId)
      : await this.find(channelId, articleId);
    if (articleId !== this.openArticleId) return;
    if (!isForPublicArea) {
      leaveMissingChannel(found && { channelId, articleId });
      if (found) await this.putPageBelow();
    }
    if (found) await inject(VlModalService).showChannelArticle({ ...found, ...wishes });
    await this.closed(articleId);
  }

  /** In a new window there is nothing yet that the browser's back button could lead to. */
  private async putPageBelow(): Promise<void> {
    if (history.state?.back) return;
    await untilArrived();
    const { fullPath, query } = appRouter.currentRoute.value;
    this.isPuttingPageBelow = true;
    try {
      await appRouter.replace({ query: withoutArticle(query) });
      await appRouter.push(fullPath);
    } finally {
      this.isPuttingPageBelow = false;
    }
  }

  /** Says why there is nothing to open. */
  private async find(channelId: string, articleId: string): Promise<FoundArticle | undefined> {
    const notifications = inject(NotificationFactory);
    try {
      const channelWrapper = await inject(ChannelCacheService).getOrLoadChannelWrapper(channelId);
      if (!channelWrapper) {
        // What everybody may read needs no channel.
        if (BASE_CONFIG.switches.enablePublicArea) return this.findPublic(articleId, sayNoAccess);
        sayNoAccess();
        return undefined;
      }
      const articles = inject(ArticleCacheService);
      const known = articles.getArticle(articleId);
      if (known) return { channelWrapper, articleWrapper: known };
      notifications.showWithSpinner();
      const articleWrapper = await articles.loadArticle(channelId, articleId);
      notifications.hide();
      return { channelWrapper, articleWrapper };
    } catch (error) {
      notifications.hide();
      if (!inject(UserService).signedIn()) return undefined;
      const errors = inject(ServerErrorService);
      if (errors.notFound(error)) sayArticleIsGone();
      else errors.report(error, "ArticleOpenerService: Error loading an article");
      return undefined;
    }
  }

  private async findPublic(
    articleId: string,
    sayMissing = sayArticleIsGone,
  ): Promise<FoundArticle | undefined> {
    const notifications = inject(NotificationFactory);
    const news = inject(PublicArticlesService);
    const findIn = (articles?: ArticleWrapper[]) =>
      articles?.find(({ article }) => article.id === articleId);
    const known = findIn(news.articles);
    if (known) return { articleWrapper: known, showForPublicArea: true };
    notifications.showWithSpinner();
    try {
      const articleWrapper = findIn(await news.load());
      notifications.hide();
      if (articleWrapper) return { articleWrapper, showForPublicArea: true };
      sayMissing();
    } catch (error) {
      notifications.hide();
      inject(ServerErrorService).report(
        error,
        "ArticleOpenerService: Error loading public articles",
      );
    }
    return undefined;
  }

  /** Whoever has come from a list is there again, and the browser's back button leads further back. */
  private async closed(articleId: string): Promise<void> {
    if (articleId !== this.openArticleId) return;
    this.openArticleId = undefined;
    await untilArrived();
    if (this.openArticleId) return;
    const { query } = appRouter.currentRoute.value;
    if (query.articleId !== articleId) return;
    const rest = withoutArticle(query);
    const before = appRouter.resolve({ query: rest }).fullPath;
    // Where something else still lies over the page, going back would only close that.
    if (history.state?.back === before && !overlayStack.isCovered()) stepBack();
    else void appRouter.replace({ query: rest });
  }
}

/** The page of a channel that the person may not read shows nothing: what is open to all opens over the start page. */
function leaveMissingChannel(named?: { channelId: string; articleId: string }): void {
  const { channelId } = appRouter.currentRoute.value.params;
  const isMissing =
    channelId && !inject(ChannelCacheService).existsCachedChannel(String(channelId));
  if (isMissing) inject(NavigationService).replaceByHome(named);
}

function sayNoAccess(): void {
  void inject(VlPopupService).alert(
    t("channel.popup.title.post_not_accessible"),
    t("channel.popup.body.post_not_accessible"),
    t("common.button.ok_got_it"),
  );
}

const withoutArticle = (query: LocationQuery) => ({
  ...query,
  articleId: undefined,
  channelId: undefined,
});
