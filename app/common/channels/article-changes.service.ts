/*
 * Sends each thing a person does with a post to the back end and puts the answer into the article
 * cache, whose wrappers the views show. Creating and forwarding go through `createOnce`, since a
 * repeated attempt could otherwise leave a second post. Switches such as pinning go through
 * `switched` and `take`, which also sees to a new load when a request fails. Actions that alter
 * what a channel publishes end in `changed`, which starts the follow-up work without making the
 * caller wait. The cache is touched only once the back end has answered.
 */
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { storedAfter } from "@/base/requests/stored-after";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { inject } from "@/registry";
import type { ServerDate } from "@/ui/date/server-date";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Article, ArticleToSave } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import { zoneHere } from "./article-times";
import type { ArticleWrapper } from "./article-wrapper";
import type { ChannelWrapper } from "./channel-wrapper";
import { ContentDataService } from "./content-data.service";
import { NewestChannelEntriesService } from "./newest-channel-entries.service";
import { toldOfArticle } from "./told-of-article";

/** Among so many posts stands one that has just come out, also below those that are pinned. */
const NEWEST = 20;

/**
 * The body comes first, then the title. Creating, loading before an edit and updating share this
 * pair.
 */
const NOT_SAVED: [TextKey, TextKey] = [
  "channel.notification.body.save_post_error",
  "channel.notification.title.save_post_error",
];

/**
 * Merges the event into the shared `AppEvents` interface, so that `emit` and `on` accept its name
 * here and elsewhere. `void` means that it carries no data: listeners have to find out for
 * themselves what is different.
 */
declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Lists of posts may have others now, or another one that stands out. */
    "update:articles-changed": void;
  }
}

/**
 * What people do with posts. Whoever shows a post follows at once. What fails rejects; the person has
 * been told why, unless it says otherwise.
 */
export class ArticleChangesService {
  private readonly data = inject(ContentDataService);
  private readonly articles = inject(ArticleCacheService);
  private readonly newestEntries = inject(NewestChannelEntriesService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** It begins as a draft. */
  async createArticle(
    { channel }: ChannelWrapper,
    article: ArticleToSave,
    editor: object,
    picture?: Blob,
  ): Promise<ArticleWrapper> {
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    // Sent with the first attempt as well as with a later save of a draft that had already
    // arrived. They are left out of `wanted`, which holds only the content and the author.
    const added = { publishTimezone: zoneHere(), imageUpdated: Boolean(picture) };
    const creation = createOnce<Article>(
      {
        place: channel.id,
        wanted: { ...article, authorUserId: inject(UserService).getUserId() },
        id: "id",
        known: this.articles.ofChannel(channel.id).drafts.map((draft) => draft.article),
        load: () => this.data.loadChannelArticlesInStateDraft(channel.id),
        create: () =>
          savedRecord(this.data.createArticle(channel.id, { ...article, ...added }), "id"),
      },
      {
        editor,
        // Goes by the id of the draft that has arrived, so this changes that draft instead of
        // adding another.
        save: (arrived) =>
          this.data.updateArticle(channel.id, arrived.id, { ...arrived, ...added }),
      },
    );
    const created = await this.serverErrors.told(
      "EditChannelArticleController: Error creating channel article",
      creation,
      NOT_SAVED,
    );
    // The address of the picture contains the id of the post, so the upload can't start before the
    // post exists.
    await this.upload(created, picture);
    return this.articles.take(created);
  }

  /** As it is now, for whoever is about to save it: others may have changed it since it was opened. */
  async loadPresent({ article: { channelId, id } }: ArticleWrapper): Promise<Article> {
    // Loading also brings the cached wrapper up to date, so views of this post show the present
    // state too.
    const wrapper = await this.saved("loading", this.articles.loadArticle(channelId, id));
    return plain(wrapper.article);
  }

  /** The picture stays unless there is a new one, or null. */
  async updateArticle(article: Article, picture?: Blob | null): Promise<ArticleWrapper> {
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    const { id, channelId, publicEnabled } = article;
    // Three cases: a Blob gives `imageUpdated` true, null gives `imageDeleted` true, and undefined
    // leaves both false, which keeps the stored picture.
    const post = { ...article, imageUpdated: Boolean(picture), imageDeleted: picture === null };
    const saved = await this.saved("updating", this.data.updateArticle(channelId, id, post));
    await this.upload(saved, picture);
    const wrapper = this.articles.take(saved);
    appEvents.emit("update:articles-changed");
    // Not awaited, and its rejection is swallowed: the post is saved by now, and `switched` has
    // already passed the failure to `told`. Without the catch it would surface as an unhandled
    // rejection.
    if (publicEnabled) this.makeArticlePublic(wrapper, true).catch(() => undefined);
    return wrapper;
  }

  async deleteArticle(channelWrapper: ChannelWrapper, { article }: ArticleWrapper): Promise<void> {
    this.notifications.showWithSpinner(t("common.notification.delete_progress"));
    await this.serverErrors.told(
      "ChannelCacheService: An error occurred deleting the channel article",
      this.data.deleteArticle(article.channelId, article.id),
      [
        "channel.notification.body.delete_post_error",
        "channel.notification.title.delete_post_error",
      ],
    );
    // Reached only when the back end has confirmed, because `told` rejects otherwise. A failed
    // deletion therefore leaves the post in the cache and on display.
    this.articles.remove(article);
    this.notifications.success(t("common.notification.delete_success"));
    this.changed(channelWrapper);
  }

  /** Says nothing where it fails, as the next two. */
  async publishArticle(
    channelWrapper: ChannelWrapper,
    { article }: ArticleWrapper,
  ): Promise<ArticleWrapper> {
    const published = this.data.publishArticle(article.channelId, article.id);
    // The wrapper now holds the article from the answer, so the check below goes by the state that
    // the back end reports and not by what was asked for.
    const wrapper = await this.take(article, published);
    // Nothing there is unread by its author. It comes first among the channels all the same.
    if (wrapper.article.published) channelWrapper.newestBadgeDate = new Date().toISOString();
    this.changed(channelWrapper);
    return wrapper;
  }

  /**
   * The counterpart of `publishArticle`, with the same follow-up work. The cache notices that
   * `published` differs from before and adds the post to its channel's articles anew.
   * `newestBadgeDate` stays as it is.
   */
  async unpublishArticle(
    channelWrapper: ChannelWrapper,
    { article }: ArticleWrapper,
  ): Promise<ArticleWrapper> {
    const draft = this.data.unpublishArticle(article.channelId, article.id);
    const wrapper = await this.take(article, draft);
    this.changed(channelWrapper);
    return wrapper;
  }

  /** Answers the copy in the other channel. */
  async forwardArticle(
    { article }: ArticleWrapper,
    target: ChannelWrapper,
    publish: boolean,
  ): Promise<ArticleWrapper> {
    const { channelId, id, languages } = article;
    const targetId = target.channel.id;
    const present = this.articles.ofChannel(targetId);
    // The copy gets an id of its own, so it has to be recognised by its texts and author.
    // Published copies and drafts have separate places: forwarding a post as a draft and then
    // publishing it to the same channel are two different wishes.
    const copy = await createOnce<Article>({
      place: `${publish ? "published" : "draft"} copies in ${targetId}`,
      wanted: { languages: plain(languages), authorUserId: inject(UserService).getUserId() },
      id: "id",
      known: [...present.published, ...present.drafts].map((wrapper) => wrapper.article),
      // Looks where the copy would have landed: among the newest 20 published posts, or among the
      // drafts of the target.
      load: () =>
        publish
          ? this.data.loadChannelArticlesInStatePublished(targetId, NEWEST)
          : this.data.loadChannelArticlesInStateDraft(targetId),
      create: async () => {
        const copies = await this.data.forwardArticle(channelId, id, [targetId], publish);
        // One target was given, so exactly one copy is expected. An empty answer ends in the error
        // below as well.
        if (copies.length === 1) return copies[0]!;
        throw new Error("ChannelCacheService: Forwarded one article, returned > 1 articles");
      },
    });
    // A draft stays out of the published order and the newest entries, so it needs no follow-up
    // work.
    if (publish) this.changed(target);
    return this.articles.take(copy);
  }

  /** For the statistics of its authors. Answers no where the post is gone. */
  async markArticleAsReadForStatistics({ article }: ArticleWrapper): Promise<boolean> {
    const { channelId, id } = article;
    try {
      this.articles.take(await this.data.markArticleAsReadForStatistics(channelId, id));
    } catch (error) {
      // Only a missing post answers false. Other failures are logged and still answer true, so
      // true means that the post isn't known to be gone, not that the reading was counted.
      if (this.serverErrors.notFound(error)) return false;
      vlRemoteLogger.error(
        `ChannelCacheService: Error marking article with id ${id} as read for statistics`,
        error,
      );
    }
    return true;
  }

  async pinArticle({ article }: ArticleWrapper, enabled: boolean): Promise<ArticleWrapper> {
    const { channelId, id } = article;
    const answer = this.data.pinArticle(channelId, id, enabled);
    // The list is refreshed only after the switch has succeeded, and the caller gets the wrapper
    // without waiting for that refresh.
    const wrapper = await this.switched("pinning", article, answer);
    // It may have stood further below than the list reaches, or belong there again.
    void this.articles.ofChannel(channelId).refresh({ keepsPlace: true });
    return wrapper;
  }

  async highlightArticle(
    { article }: ArticleWrapper,
    enabled: boolean,
    end: ServerDate,
  ): Promise<ArticleWrapper> {
    const { channelId, id } = article;
    const answer = this.data.highlightArticle(channelId, id, enabled, end);
    const wrapper = await this.switched("highlighting", article, answer);
    // Tells lists outside the channel. The order within the channel is untouched, so `changed`
    // with its renumbering isn't needed.
    appEvents.emit("update:articles-changed");
    return wrapper;
  }

  /**
   * Concerns this one post: the wrapper takes over the answer, and no list is told or loaded
   * again. The same goes for the next two.
   */
  markArticleAsImportant({ article }: ArticleWrapper, enabled: boolean): Promise<ArticleWrapper> {
    const { channelId, id } = article;
    const answer = this.data.markArticleAsImportant(channelId, id, enabled);
    return this.switched("marking as important", article, answer);
  }

  makeArticlePublic({ article }: ArticleWrapper, enabled: boolean): Promise<ArticleWrapper> {
    const { channelId, id } = article;
    const answer = this.data.makeArticlePublic(channelId, id, enabled);
    return this.switched("making public", article, answer);
  }

  subscribeArticle({ article }: ArticleWrapper, enabled: boolean): Promise<ArticleWrapper> {
    const { channelId, id } = article;
    const answer = this.data.subscribeArticle(channelId, id, enabled);
    return this.switched("subscribing", article, answer);
  }

  /** All posts of the channel, in their new order. */
  async reorderArticles(channelId: string, articles: readonly ArticleWrapper[]): Promise<void> {
    // Positions count from 1 in the order of the array, so the third post gets 3. Passing only
    // part of a channel would give out numbers that the remaining posts may already have.
    const orders = articles.map(({ article }, index) => {
      return { articleId: article.id, position: index + 1 };
    });
    await this.serverErrors.told(
      "ChannelCacheService: Error reordering articles",
      this.data.reorderArticles(channelId, orders),
    );
    // The answer to the reordering isn't put into the cache, so the new order becomes visible
    // through this refresh. It has to come after the request, or it could bring the old order
    // back.
    await this.articles.ofChannel(channelId).refresh();
  }

  /** Closes the gaps in an order that is set by hand. */
  async renumberStaticChannel({ channel, channelType }: ChannelWrapper): Promise<void> {
    // Other channel types have no order set by hand, and end here without a request.
    if (channelType !== "static_content") return;
    try {
      // Relies on the posts arriving in their present order. If the third of four is deleted,
      // those at 1, 2 and 4 are sent back as 1, 2 and 3.
      const articles = await this.articles.loadAllArticles(channel.id);
      if (articles.length > 0) await this.reorderArticles(channel.id, articles);
    } catch {
      // It has been told. The next change closes them.
    }
  }

  /**
   * Nothing here is awaited, so the action that calls it finishes first. Renumbering catches its
   * own failures; it does nothing unless the channel is of the static type.
   */
  private changed(channelWrapper: ChannelWrapper): void {
    appEvents.emit("update:articles-changed");
    void this.renumberStaticChannel(channelWrapper);
    void this.newestEntries.loadLatestEntriesForChannels();
  }

  /**
   * `doing` completes the text for the log: "updating" becomes "Error updating channel article".
   */
  private saved<T>(doing: string, request: Promise<T>): Promise<T> {
    const failure = `EditChannelArticleController: Error ${doing} channel article`;
    return toldOfArticle(failure, request, NOT_SAVED);
  }

  /** The service says what came of the picture. The post itself is saved. */
  private async upload({ id, channelId }: Article, picture?: Blob | null): Promise<void> {
    // Null ends here too: the removal has already travelled with the post as `imageDeleted`, and
    // there is nothing to upload.
    if (!picture) return this.notifications.success(t("common.notification.save_success"));
    const url = inject(ImageUrlService).channelArticlePreviewUpload(channelId, id);
    await inject(UploadService).uploadImage(url, picture);
  }

  /**
   * `told` wraps the request before `take` waits for it, so a failure is reported first and then
   * handled there. `publishArticle` and `unpublishArticle` call `take` directly, which is why they
   * stay silent.
   */
  private switched(
    doing: string,
    article: Article,
    answer: Promise<Article>,
  ): Promise<ArticleWrapper> {
    const failure = `ChannelCacheService: Error ${doing} article`;
    return this.take(article, this.serverErrors.told(failure, answer));
  }

  private async take(
    { channelId, id }: Article,
    answer: Promise<Article>,
  ): Promise<ArticleWrapper> {
    try {
      return this.articles.take(await answer);
    } catch (error) {
      // A request may have been carried out although its answer got lost, so the error is passed
      // on with a way to load the post again. This isn't awaited, and the caller still receives
      // the original error.
      void storedAfter(error, () => this.articles.loadArticle(channelId, id));
      throw error;
    }
  }
}
