import { markRaw, reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { LiveRecords } from "@/base/records/live-records";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilScrollingRests } from "@/base/utils/until-untouched";
import { CacheService } from "@/common/cache/cache.service";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { forgetKeptImagesOf } from "@/common/images/kept-images";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Article, ArticleInfo } from "./article";
import { channelLists, newestArticles, newestHighlights } from "./article-lists";
import { type ArticleWrapper, deriveArticleWrapper } from "./article-wrapper";
import { ChannelArticles, MOST_REFRESHED } from "./channel-articles";
import { ChannelCacheService } from "./channel-cache.service";
import { isChannelEditor } from "./channel-wrapper";
import { ContentDataService } from "./content-data.service";

const MOST_POSTS = 500;

/** The posts that the app knows, and those that each channel shows. */
export class ArticleCacheService {
  private readonly data = inject(ContentDataService);
  private readonly user = inject(UserService);
  private readonly channels = inject(ChannelCacheService);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly articles = new LiveRecords<Article, ArticleWrapper>(
    "cachedArticles",
    "article",
    (wrapper) => deriveArticleWrapper(wrapper),
  );
  private readonly ofChannels = new Map<string, ChannelArticles>();

  constructor() {
    inject(VlUpdateService).onSignInAndSignOut(
      () => this.clear(),
      () => this.clear(),
    );
    appEvents.on("language:changed", () => this.deriveAgain());
    appEvents.on("channel:clearcache", ({ channelId }) => this.clearChannel(channelId));
    const clear = () => this.clear();
    inject(CacheService).register({ name: "articles", turn: "documents", clear });
    this.forgetUnlisted();
  }

  /** What a channel shows: stored posts at once, fresh ones after `refresh`. */
  ofChannel(channelId: string): ChannelArticles {
    const known = this.ofChannels.get(channelId);
    if (known) return known;
    const { channels } = this;
    const articles = new ChannelArticles({
      get list() {
        return (channelLists.items[channelId] ??= { articleIds: [], moreArticlesAvailable: false });
      },
      get channelType() {
        return channels.getChannelWrapper(channelId)?.channelType;
      },
      find: (ids) => this.find(ids),
      loadPage: (size, fromArticleId) => this.loadPage(channelId, size, fromArticleId),
      loadDrafts: () => this.loadDrafts(channelId),
    });
    this.ofChannels.set(channelId, markRaw(articles));
    return articles;
  }

  getArticle(articleId: string): ArticleWrapper | undefined {
    return this.articles.all[articleId];
  }

  /** Those that are there. */
  find(articleIds: readonly string[]): ArticleWrapper[] {
    return articleIds.flatMap((id) => this.articles.all[id] ?? []);
  }

  /** Asks for a post anew. Rejects where there is none, or no answer. */
  async loadArticle(channelId: string, articleId: string): Promise<ArticleWrapper> {
    const take = await this.ask(() => this.data.loadArticle(channelId, articleId), {
      failure: `ChannelCacheService: Error loading channel article with id ${articleId} for channel with id ${channelId}`,
    });
    take();
    return this.getArticle(articleId)!;
  }

  /** Everything that is published in a channel, to put it in order. */
  async loadAllArticles(channelId: string): Promise<ArticleWrapper[]> {
    const load = () => this.data.loadChannelArticlesInStatePublished(channelId, MOST_POSTS);
    const take = await this.ask(load);
    return this.find(take().map(({ id }) => id));
  }

  /** Takes over what the back end has answered to a change, and shows it where it belongs. */
  take(article: Article): ArticleWrapper {
    const known = plain(this.getArticle(article.id))?.article;
    const wrapper = this.articles.take(article);
    // One that stands further below comes into the list with its page.
    if (known?.published !== article.published) this.ofChannel(article.channelId).add(article.id);
    return wrapper;
  }

  /** As `take`, for a list that is to be shown elsewhere. Nobody else is to wait for it. */
  async ask<T extends Article | Article[]>(
    question: () => Promise<T>,
    { failure = "ChannelCacheService: Error loading channel articles" } = {},
  ): Promise<() => Article[]> {
    const { signInNumber } = this.user;
    const asked = this.articles.ask();
    const answer = await this.serverErrors.logged(failure, question());
    if (signInNumber !== this.user.signInNumber) throw new Error("The sign-in has ended");
    // What the person has changed meanwhile, the answer may not know yet.
    if (this.articles.hasChangedSince(asked)) return this.ask(question, { failure });
    return () => {
      const articles = [answer].flat() as Article[];
      this.articles.merge(articles, asked, []);
      return articles;
    };
  }

  remove({ channelId, id }: Pick<Article, "channelId" | "id">): void {
    this.articles.remove(id);
    void forgetKeptImagesOf(
      `/channel/${encodeURIComponent(channelId)}/article/${encodeURIComponent(id)}/`,
    );
  }

  /** For a post that is no channel's here: one of the public area, or one that a search has found. */
  wrap(article: Article, isForPublicArea = false): ArticleWrapper {
    const wrapper = reactive({ article }) as ArticleWrapper;
    deriveArticleWrapper(wrapper, isForPublicArea);
    return wrapper;
  }

  /** Sees to it that the files of a post are there. Those that could not be loaded are asked for again. */
  async refreshDocumentInfos(wrapper: ArticleWrapper, isForPublicArea = false): Promise<void> {
    const { channelId, languagesDocumentGalleryIds = {} } = plain(wrapper.article);
    const known = plain(wrapper.languagesArticleDocuments) ?? {};
    const languages = await Promise.all(
      Object.entries(languagesDocumentGalleryIds).map(async ([language, galleryIds]) => {
        const present = known[language] ?? [];
        const isThere = galleryIds.join() === present.map(({ galleryId }) => galleryId).join();
        const documents = isThere
          ? present
          : await this.loadDocuments(channelId, galleryIds, isForPublicArea);
        return [language, documents] as const;
      }),
    );
    const hasChanged = languages.some(([language, documents]) => documents !== known[language]);
    if (hasChanged || languages.length !== Object.keys(known).length) {
      wrapper.languagesArticleDocuments = Object.fromEntries(languages);
    }
  }

  /** For lists: what comes into the posts that pass by would stop whoever scrolls. */
  async refreshDocumentInfosAtRest(
    wrapper: ArticleWrapper,
    isForPublicArea = false,
  ): Promise<void> {
    await untilScrollingRests();
    await this.refreshDocumentInfos(wrapper, isForPublicArea);
  }

  /** The files of a post in the best language that has any. */
  documentsOf({ languagesArticleDocuments }: ArticleWrapper): DocumentMetadata[] {
    const language = inject(VlLanguageService);
    return language.getLanguageContentViaContainer(languagesArticleDocuments) ?? [];
  }

  findArticleInfos(articleIds: string[]): Promise<ArticleInfo[]> {
    return this.data.findArticleInfos(articleIds);
  }

  private async loadDocuments(
    channelId: string,
    galleryIds: string[],
    isForPublicArea: boolean,
  ): Promise<DocumentMetadata[]> {
    const lookup = inject(DocumentLookupService);
    const found = await lookup.findMetadataForArticleDocuments(
      channelId,
      galleryIds,
      isForPublicArea,
    );
    if (!found) return [];
    const documents = [...found.images, ...found.videos, ...found.documents];
    const failed = documents.filter(({ loadingDocumentError }) => loadingDocumentError);
    const inOrder = galleryIds.flatMap(
      (id) => documents.find(({ galleryId }) => galleryId === id) ?? [],
    );
    return [...inOrder, ...failed];
  }

  /** One more than the page holds tells whether there are others. */
  private async loadPage(channelId: string, size: number, fromArticleId?: string) {
    let hasMore = false;
    const take = await this.ask(async () => {
      const articles = await this.data.loadChannelArticlesInStatePublished(
        channelId,
        size + 1,
        fromArticleId,
      );
      hasMore = articles.length > size;
      return articles.slice(0, size);
    });
    return { hasMore, take };
  }

  /**
   * Readers have none, and neither has whom the back end doesn't let ask. Where everybody may post, the drafts of
   * others are their own affair.
   */
  private async loadDrafts(channelId: string): Promise<() => Article[]> {
    const wrapper = this.channels.getChannelWrapper(channelId);
    const isForEveryone = wrapper?.channelType === "channel_for_everyone";
    if (!isForEveryone && !isChannelEditor(wrapper)) return () => [];
    const me = this.user.getUserId();
    return this.ask(async () => {
      const drafts = await this.data
        .loadChannelArticlesInStateDraft(channelId)
        .catch((error: unknown) => {
          if (this.serverErrors.getStatusCode(error) === 403) return [];
          throw error;
        });
      return isForEveryone ? drafts.filter(({ authorUserId }) => authorUserId === me) : drafts;
    });
  }

  private deriveAgain(): void {
    for (const wrapper of Object.values(this.articles.all)) deriveArticleWrapper(wrapper);
  }

  private clear(): void {
    this.articles.clear();
    channelLists.clear();
    this.ofChannels.clear();
  }

  private clearChannel(channelId: string): void {
    delete channelLists.items[channelId];
    this.ofChannels.delete(channelId);
    for (const [id, { article }] of Object.entries(plain(this.articles.all))) {
      if (article.channelId === channelId) delete this.articles.all[id];
    }
    void forgetKeptImagesOf(`/channel/${encodeURIComponent(channelId)}/`);
  }

  /** Of a long list that somebody has scrolled through, the first posts are enough for the next start. */
  private forgetUnlisted(): void {
    const listed = new Set([...(newestArticles.value ?? []), ...(newestHighlights.value ?? [])]);
    for (const [channelId, { articleIds }] of Object.entries(plain(channelLists.items))) {
      const kept = articleIds.slice(0, MOST_REFRESHED);
      kept.forEach((id) => listed.add(id));
      if (kept.length < articleIds.length) channelLists.items[channelId]!.articleIds = kept;
    }
    for (const id of Object.keys(plain(this.articles.all))) {
      if (!listed.has(id)) delete this.articles.all[id];
    }
  }
}
