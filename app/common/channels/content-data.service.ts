/*
 * Turns calls about channels, posts and comments into HTTP requests and hands on what comes back,
 * keeping no records itself. Addresses start at one root and are nested: a post lies below its
 * channel and a comment below its post, so callers need the ids of the whole chain. Requests that
 * name the acting person take the id from the session when they are made. Nothing is caught here,
 * so a failed request rejects towards the caller, who logs it, tells the person or carries on.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { ServerDate } from "@/ui/date/server-date";
import type { Article, ArticleComment, ArticleInfo, ArticleToSave } from "./article";
import type { Channel, LatestChannelEntries, NewChannel } from "./channel";
import { PUBLIC_POSTS } from "./public-posts";

type Id = string;

/**
 * Addresses append "channel" to it directly, so it has to bring its own closing slash.
 */
const ROOT = BaseUrl.content;

/**
 * Ids go in through `path`; callers then append fixed words such as "/read" with a plain template.
 */
const article = (channelId: Id, articleId: Id) =>
  path`${ROOT}channel/${channelId}/article/${articleId}`;
const comment = (channelId: Id, articleId: Id, commentId: Id) =>
  path`${article(channelId, articleId)}/comment/${commentId}`;

/** The calls of the content service that are about channels and their posts. */
export class ContentDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  // Channels

  createChannel(channel: NewChannel): Promise<Channel> {
    // The answer brings the new id, which the upload of pictures and the entry of the owner need
    // afterwards. This request names no owner: `addAuthorToChannel` does that in a second step.
    return this.http.post(`${ROOT}channel`, channel);
  }

  /**
   * Takes the whole record, not just the changed fields, and its id also makes the address.
   * Whoever changes one field therefore spreads a present record first.
   */
  updateChannel(channel: Channel): Promise<Channel> {
    return this.http.put(path`${ROOT}channel/${channel.id}`, channel);
  }

  deleteChannel(channelId: Id): Promise<unknown> {
    return this.http.delete(path`${ROOT}channel/${channelId}`);
  }

  /** Those that the signed-in person may read. */
  loadChannels(): Promise<Channel[]> {
    return this.http.get(`${ROOT}channel/user`);
  }

  /**
   * Not the same list as `loadChannels`: administrators also find channels here that they may not
   * read, which is why it doesn't feed the cache of the person's own channels.
   */
  loadChannelsForAdminRealm(): Promise<Channel[]> {
    return this.http.get(`${ROOT}channel/admin`);
  }

  /**
   * Positions count from 1 and separately on each level. A first channel A with B and C below it
   * comes as B 1, C 2, A 1. A new parent isn't part of this and goes through `updateChannel`.
   */
  reorderChannels(channelOrders: { channelId: Id; position: number }[]): Promise<unknown> {
    return this.http.put(`${ROOT}channel/order`, { channelOrders });
  }

  async listLatestArticleOrCommentForChannels(): Promise<LatestChannelEntries> {
    const answer = this.http.get<{ latest: LatestChannelEntries }>(`${ROOT}channel/latest`);
    // The entries come wrapped in an object, so this waits for the answer to unwrap them.
    return (await answer).latest;
  }

  markChannelAsFavorite(channelId: Id, favorite: boolean): Promise<Channel> {
    return this.http.put(path`${ROOT}channel/${channelId}/favorite`, { favorite });
  }

  /**
   * The role is the last part of the address: without `asOwner` it ends in "author", with true in
   * "owner".
   */
  addAuthorToChannel(channelId: Id, userId: Id, asOwner = false): Promise<Channel> {
    return this.http.put(path`${ROOT}channel/${channelId}/${role(asOwner)}`, { userId });
  }

  // Posts

  createArticle(channelId: Id, post: ArticleToSave): Promise<Article> {
    return this.http.post(path`${ROOT}channel/${channelId}/article`, post);
  }

  updateArticle(channelId: Id, articleId: Id, post: ArticleToSave): Promise<Article> {
    return this.http.put(article(channelId, articleId), post);
  }

  deleteArticle(channelId: Id, articleId: Id): Promise<unknown> {
    return this.http.delete(article(channelId, articleId));
  }

  loadArticle(channelId: Id, articleId: Id): Promise<Article> {
    return this.http.get(article(channelId, articleId));
  }

  /**
   * Shares its address with `unpublishArticle`; only `enabled` differs. The similar word "public"
   * belongs to `makeArticlePublic`, which is another switch.
   */
  publishArticle(channelId: Id, articleId: Id): Promise<Article> {
    return this.switch(channelId, articleId, "publish", true);
  }

  unpublishArticle(channelId: Id, articleId: Id): Promise<Article> {
    return this.switch(channelId, articleId, "publish", false);
  }

  /** Answers one copy for each of the channels. */
  forwardArticle(
    channelId: Id,
    articleId: Id,
    targetChannelIds: Id[],
    publish: boolean,
  ): Promise<Article[]> {
    return this.http.post(`${article(channelId, articleId)}/copy`, { targetChannelIds, publish });
  }

  markArticleAsReadForStatistics(channelId: Id, articleId: Id): Promise<Article> {
    return this.http.put(`${article(channelId, articleId)}/read`, this.me, { isUnasked: true });
  }

  pinArticle(channelId: Id, articleId: Id, enabled: boolean): Promise<Article> {
    return this.switch(channelId, articleId, "pin", enabled);
  }

  highlightArticle(
    channelId: Id,
    articleId: Id,
    enabled: boolean,
    accentuateScheduledEnd: ServerDate,
  ): Promise<Article> {
    return this.switch(channelId, articleId, "accentuate", enabled, { accentuateScheduledEnd });
  }

  markArticleAsImportant(channelId: Id, articleId: Id, enabled: boolean): Promise<Article> {
    return this.switch(channelId, articleId, "important", enabled);
  }

  makeArticlePublic(channelId: Id, articleId: Id, enabled: boolean): Promise<Article> {
    return this.switch(channelId, articleId, "public", enabled);
  }

  subscribeArticle(channelId: Id, articleId: Id, enabled: boolean): Promise<Article> {
    return this.switch(channelId, articleId, "notice", enabled, this.me);
  }

  setArticleReaction(
    channelId: Id,
    articleId: Id,
    reactionType: string,
    enabled: boolean,
  ): Promise<Article> {
    // The body becomes `enabled`, `reactionType` and `userId`.
    return this.switch(channelId, articleId, "reaction", enabled, { reactionType, ...this.me });
  }

  /** The first language is that of the text, the second the one into which it goes. */
  translateArticle(
    channelId: Id,
    articleId: Id,
    language: string,
    isoCode639_1: string,
  ): Promise<Article> {
    // The parameter names are the keys of the body, so renaming one changes the request.
    const body = { language, isoCode639_1 };
    return this.http.put(`${article(channelId, articleId)}/translation`, body);
  }

  /** From 1 to 5. */
  rateTranslation(channelId: Id, articleId: Id, language: string, score: number): Promise<unknown> {
    const url = `${article(channelId, articleId)}/translation/evaluate`;
    return this.http.put(url, { language, score });
  }

  // Lists of posts

  /** The page after a post, or the first one. */
  loadChannelArticlesInStatePublished(
    channelId: Id,
    fetchSize: number,
    fromArticleId?: Id,
  ): Promise<Article[]> {
    // The place in the list is a post, not a page number: the first page leaves `fromArticleId`
    // out, and the next one passes the last post received.
    const params = { fetchSize, fromArticleId };
    return this.http.get(path`${ROOT}channel/${channelId}/article/published`, { params });
  }

  loadChannelArticlesInStateDraft(channelId: Id): Promise<Article[]> {
    return this.http.get(path`${ROOT}channel/${channelId}/article/draft`);
  }

  reorderArticles(
    channelId: Id,
    channelArticleOrders: { articleId: Id; position: number }[],
  ): Promise<unknown> {
    const url = path`${ROOT}channel/${channelId}/article/order`;
    return this.http.put(url, { channelArticleOrders });
  }

  /** As a page of one channel, but of several. */
  searchArticles(
    channelIds: Id[],
    fetchSize: number,
    fromArticleId?: Id,
    accentuateEnabled = false,
  ): Promise<Article[]> {
    // The channel ids travel in the body, hence a PUT for what is a search. `accentuateEnabled` is
    // sent even where it is false.
    const body = { fromArticleId, fetchSize, channelIds, accentuateEnabled };
    return this.http.put(`${ROOT}channel/article/search`, body, { isUnasked: true });
  }

  findArticleInfos(articleIds: Id[]): Promise<ArticleInfo[]> {
    return this.http.put(`${ROOT}channel/article/info/search`, { articleIds }, { isUnasked: true });
  }

  /** For visitors who aren't signed in. */
  loadPublicArticles(): Promise<Article[]> {
    return this.http.get(ROOT + PUBLIC_POSTS);
  }

  // Comments

  getArticleComments(channelId: Id, articleId: Id): Promise<ArticleComment[]> {
    return this.http.get(`${article(channelId, articleId)}/comment`);
  }

  createArticleComment(
    channelId: Id,
    articleId: Id,
    text: string,
    documentEmbeddedGalleryIds: Id[],
  ): Promise<ArticleComment> {
    const body = { text, documentEmbeddedGalleryIds, ...this.me };
    return this.http.post(`${article(channelId, articleId)}/comment`, body);
  }

  updateArticleComment(
    channelId: Id,
    articleId: Id,
    commentId: Id,
    text: string,
    documentEmbeddedGalleryIds: Id[],
  ): Promise<ArticleComment> {
    // Text and gallery ids are sent together, so whoever changes one of them passes the other
    // along too.
    const body = { text, documentEmbeddedGalleryIds, ...this.me };
    return this.http.put(comment(channelId, articleId, commentId), body);
  }

  deleteArticleComment(channelId: Id, articleId: Id, commentId: Id): Promise<unknown> {
    // A delete carries no body here, so the person's id goes into the address instead.
    const { userId } = this.me;
    return this.http.delete(path`${comment(channelId, articleId, commentId)}/user/${userId}`);
  }

  setCommentReaction(
    channelId: Id,
    articleId: Id,
    commentId: Id,
    reactionType: string,
    enabled: boolean,
  ): Promise<ArticleComment> {
    // Built by hand, since `switch` only reaches posts and not the comments below them.
    const body = { reactionType, enabled, ...this.me };
    return this.http.put(`${comment(channelId, articleId, commentId)}/reaction`, body);
  }

  translateComment(
    channelId: Id,
    articleId: Id,
    commentId: Id,
    language: string,
    isoCode639_1: string,
  ): Promise<ArticleComment> {
    const body = { language, isoCode639_1 };
    return this.http.put(`${comment(channelId, articleId, commentId)}/translation`, body);
  }

  /**
   * A getter, so that the id is read anew for each request and follows a change of the signed-in
   * person, though this service lives on.
   */
  private get me() {
    return { userId: this.user.getUserId() };
  }

  /**
   * Sets one property of a post on or off. `what` is a fixed word from the methods above and ends
   * the address. `more` is spread last, so a key `enabled` in it would win over the argument.
   * Highlighting with true sends `enabled: true` and `accentuateScheduledEnd` to "/accentuate".
   */
  private switch(
    channelId: Id,
    articleId: Id,
    what: string,
    enabled: boolean,
    more: object = {},
  ): Promise<Article> {
    return this.http.put(`${article(channelId, articleId)}/${what}`, { enabled, ...more });
  }
}

/**
 * May stand below the class, because it is first read when a method runs, after the module has
 * been set up.
 */
const role = (asOwner: boolean) => (asOwner ? "owner" : "author");
