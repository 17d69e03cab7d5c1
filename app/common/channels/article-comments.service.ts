/*
 * Loads, creates, edits, deletes, likes and translates the comments of posts, and sets likes on
 * posts themselves. Views hold reactive wrappers, and a later answer is put into the wrapper that
 * is already there, so what is on the screen stays the same object. What changes on the post, such
 * as its number of comments, goes through the article cache instead. Likes show before the server
 * has answered and are corrected after a failure, while creating, editing and deleting wait for
 * the answer. A deleted comment is announced by an event.
 */
import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import type { TextKey } from "@/base/language/texts";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { storedAfter } from "@/base/requests/stored-after";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { SmallProfile } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Article, ArticleComment, Reactions } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import { languageOf, translatedTexts } from "./article-text";
import type { ArticleWrapper } from "./article-wrapper";
import { ContentDataService } from "./content-data.service";
import { NewestChannelEntriesService } from "./newest-channel-entries.service";
import { toldOfArticle } from "./told-of-article";

/**
 * Merged into the event map for the compiler only, so that emitting and listening are checked
 * against a string payload.
 */
declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The id of one that is gone, whoever has deleted it. */
    "channel:comment-deleted": string;
  }
}

/**
 * The body comes first, then the title, as in the other pairs of texts here. Loading before an
 * edit and saving it fail with the same words.
 */
const NOT_CHANGED: [TextKey, TextKey] = [
  "channel.notification.body.update_comment_error",
  "channel.notification.title.update_comment_error",
];

/** A comment, as long as its post is open. */
export interface CommentWrapper {
  /**
   * Replaced as a whole by renewals and likes, so read it through the wrapper: a comment kept from
   * before may be out of date.
   */
  comment: ArticleComment;
  /** As soon as the person is known. */
  smallProfile?: SmallProfile;
  /** The files that came with it. */
  commentDocuments?: DocumentMetadata[];
}

/** What people say to posts, and which they like. */
export class ArticleCommentsService {
  private readonly data = inject(ContentDataService);
  private readonly user = inject(UserService);
  private readonly articles = inject(ArticleCacheService);
  private readonly newestEntries = inject(NewestChannelEntriesService);
  private readonly serverErrors = inject(ServerErrorService);

  /** The oldest first. Those that are there already are changed in place: somebody may be editing one. */
  async loadArticleComments(
    { article }: ArticleWrapper,
    present: () => readonly CommentWrapper[],
  ): Promise<CommentWrapper[]> {
    const comments = await this.serverErrors.logged(
      "ChannelCacheService: Error loading comments",
      this.data.getArticleComments(article.channelId, article.id),
    );
    // Asked for only after the answer has come, so wrappers that were added while loading are
    // found too and get no second one.
    const known = new Map(present().map((wrapper) => [wrapper.comment.commentId, wrapper]));
    return comments
      .toSorted((a, b) => Date.parse(a.createdAt) - Date.parse(b.createdAt))
      .map((comment) => {
        const wrapper = known.get(comment.commentId);
        if (!wrapper) return this.initCommentWrapper(article.channelId, comment);
        this.renew(article.channelId, wrapper, comment);
        return wrapper;
      });
  }

  /**
   * Returns at once with the bare comment. Author and files are filled in later, in whichever
   * order they arrive.
   */
  initCommentWrapper(channelId: string, comment: ArticleComment): CommentWrapper {
    // The later assignments must go through this reactive object, or the view would not notice
    // them.
    const wrapper: CommentWrapper = reactive({ comment });
    void this.nameAuthor(wrapper);
    void this.loadDocuments(channelId, wrapper);
    return wrapper;
  }

  /** Whoever has written one hears of the next. Without an answer, it is sent once more, and never there twice. */
  async createArticleComment(
    articleWrapper: ArticleWrapper,
    text: string,
    documentEmbeddedGalleryIds: string[] = [],
    others: readonly CommentWrapper[] = [],
  ): Promise<CommentWrapper> {
    const { channelId, id } = articleWrapper.article;
    // Asked for only where nobody knows whether a former attempt has arrived.
    let present = undefined as readonly ArticleComment[] | undefined;
    // Kept as a function because it may run twice: once right away, and again through storedAfter
    // when the first attempt has failed. Somebody must be signed in, as the user's id is taken for
    // granted.
    const create = () =>
      createOnce<ArticleComment>({
        place: id,
        wanted: { text, documentEmbeddedGalleryIds, authorUserId: this.user.getUserId()! },
        id: "commentId",
        known: others.map(({ comment }) => comment),
        // Hands the list on and also keeps it, since the count below is more exact with it.
        load: async () => (present = await this.data.getArticleComments(channelId, id)),
        create: () =>
          savedRecord(
            this.data.createArticleComment(channelId, id, text, documentEmbeddedGalleryIds),
            "commentId",
          ),
      });
    const created = create().catch(async (error: unknown) => {
      // If this brings no comment either, the first error goes on, and that is what the person is
      // told about.
      const saved = await storedAfter(error, create);
      if (saved) return saved;
      throw error;
    });
    const comment = await toldOfArticle("ChannelCacheService: Error creating a comment", created, [
      "channel.notification.body.save_post_comment_error",
      "channel.notification.title.save_post_comment_error",
    ]);
    // Read from the wrapper only now, after the waiting, so that the count starts from the article
    // it holds at this moment.
    const { article } = articleWrapper;
    // A loaded list may already contain the new comment, which therefore must not count twice: 4
    // loaded with the new one among them give 3, and 4 are noted. If nothing was loaded, the count
    // of the article is the base: 3 becomes 4.
    const before =
      present?.filter(({ commentId }) => commentId !== comment.commentId).length ??
      article.countComments;
    this.note(article, { countComments: before + 1, notificationActive: true });
    return this.initCommentWrapper(channelId, comment);
  }

  /** As it is now, for whoever is about to change it; nothing where it was deleted. */
  async loadPresent(
    { article: { channelId, id } }: ArticleWrapper,
    commentId: string,
  ): Promise<ArticleComment | undefined> {
    // A failed request rejects, whereas an answer without this comment gives undefined. Callers
    // have to tell the two apart.
    const comments = await toldOfArticle(
      "ChannelCacheService: Error loading a comment to change",
      this.data.getArticleComments(channelId, id),
      NOT_CHANGED,
    );
    return comments.find((comment) => comment.commentId === commentId);
  }

  async updateArticleComment(
    { article }: ArticleWrapper,
    wrapper: CommentWrapper,
    text: string,
    documentEmbeddedGalleryIds: string[] = [],
  ): Promise<void> {
    const { channelId, id } = article;
    const { commentId } = wrapper.comment;
    // On failure this rejects and nothing below runs, so the wrapper keeps its former words.
    const saved = await this.toldOfComment(
      commentId,
      "ChannelCacheService: Error updating comment",
      this.data.updateArticleComment(channelId, id, commentId, text, documentEmbeddedGalleryIds),
      NOT_CHANGED,
    );
    // Goes through the check of dates, so an answer older than what the wrapper holds by now is
    // dropped.
    this.renew(channelId, wrapper, saved);
    void this.newestEntries.loadLatestEntriesForChannels();
  }

  async deleteArticleComment(
    articleWrapper: ArticleWrapper,
    { comment }: CommentWrapper,
  ): Promise<void> {
    const { channelId, id } = articleWrapper.article;
    await this.toldOfComment(
      comment.commentId,
      "ChannelCacheService: Error deleting comment",
      this.data.deleteArticleComment(channelId, id, comment.commentId),
      [
        "channel.notification.body.delete_comment_error",
        "channel.notification.title.delete_comment_error",
      ],
    );
    appEvents.emit("channel:comment-deleted", comment.commentId);
    // Taken after the deletion has been confirmed, so that the count is lowered from its present
    // value and not from one read before the request.
    const { article } = articleWrapper;
    this.note(article, { countComments: article.countComments - 1 });
  }

  /** Shows at once, and afterwards what is stored. */
  async toggleCommentReaction({ article }: ArticleWrapper, wrapper: CommentWrapper): Promise<void> {
    const { channelId, id } = article;
    // Also tells afterwards which comment was meant, since the wrapper gets a new object in the
    // next steps.
    const before = plain(wrapper.comment);
    const isLiked = !this.isLiked(before);
    wrapper.comment = this.withLike(before, isLiked);
    try {
      const { userReactionTypes, userReactionTypesDetails } = await this.toldOfComment(
        before.commentId,
        "ChannelCacheService: Error setting comment reaction",
        this.data.setCommentReaction(channelId, id, before.commentId, LIKE, isLiked),
        [
          "channel.notification.body.set_post_comment_reaction_error",
          "channel.notification.title.set_post_comment_reaction_error",
        ],
      );
      // Of its text, a translation may be on the screen.
      Object.assign(wrapper.comment, { userReactionTypes, userReactionTypesDetails });
    } catch (error) {
      // The request may have arrived although its answer did not, so the stored state decides
      // where it can be had. Otherwise the like goes back to what it was before the press.
      const comments = await storedAfter(error, () => this.data.getArticleComments(channelId, id));
      const stored = comments?.find(({ commentId }) => commentId === before.commentId);
      // Starts from what the wrapper holds now, not from the copy made before the press, so a
      // change of the text in between is kept. Example: the first press likes, a second one takes
      // it back, then the first fails. The comment is not liked now, which differs from the first
      // wish, and the later press stands.
      const present = plain(wrapper.comment);
      // The person may have pressed again meanwhile.
      if (this.isLiked(present) !== isLiked) return;
      wrapper.comment = this.withLike(present, stored ? this.isLiked(stored) : !isLiked);
    }
  }

  /** As for comments. */
  async toggleArticleReaction({ article }: ArticleWrapper): Promise<void> {
    const { channelId, id } = article;
    const isLiked = !this.isLiked(article);
    // The cache gets a changed copy; the article that was passed in is not written to.
    this.articles.take(this.withLike(plain(article), isLiked));
    try {
      const answer = await toldOfArticle(
        "ChannelCacheService: Error setting reaction",
        this.data.setArticleReaction(channelId, id, LIKE, isLiked),
        [
          "channel.notification.body.set_post_reaction_error",
          "channel.notification.title.set_post_reaction_error",
        ],
      );
      this.articles.take(answer);
    } catch (error) {
      // If the article can be loaded after the failure, there is nothing to undo by hand.
      if (await storedAfter(error, () => this.articles.loadArticle(channelId, id))) return;
      // The like is undone on the article as the cache has it now. If it is gone from there,
      // nothing is put back.
      const present = plain(this.articles.getArticle(id))?.article;
      if (present) this.articles.take(this.withLike(present, !isLiked));
    }
  }

  isLiked({ userReactionTypesDetails }: Reactions): boolean {
    const me = this.user.getUserId();
    // Missing where nobody has liked yet, which counts as not liked.
    const likes = userReactionTypesDetails[LIKE];
    return Boolean(likes && plain(likes).some(({ userId }) => userId === me));
  }

  /**
   * The texts go to the caller only; neither the article nor the cache is changed here.
   */
  async translateArticle({ article }: ArticleWrapper, into: string): Promise<Article["languages"]> {
    const { channelId, id, languages } = article;
    const translated = this.data.translateArticle(channelId, id, languageOf(languages), into);
    return translatedTexts((await translated).languages, into);
  }

  /** From one star to five. */
  rateTranslation({ article }: ArticleWrapper, language: string, score: number): Promise<unknown> {
    return this.data.rateTranslation(article.channelId, article.id, language, score);
  }

  /**
   * Fields are set in the order they are written, so this must stay below the one for data.
   * Binding keeps the right receiver when the function is passed on by itself.
   */
  translateComment = this.data.translateComment.bind(this.data);

  /** Others may have deleted it meanwhile. */
  private toldOfComment<T>(
    commentId: string,
    textOfFailure: string,
    answer: Promise<T>,
    words: [TextKey, TextKey],
  ): Promise<T> {
    // The error is thrown on after the event, so callers still take their own path for failures.
    return this.serverErrors.told(textOfFailure, answer, words).catch((error: unknown) => {
      if (this.serverErrors.notFound(error)) appEvents.emit("channel:comment-deleted", commentId);
      throw error;
    });
  }

  private withLike<T extends Reactions>(reactions: T, isLiked: boolean): T {
    const me = this.user.getUserId()!;
    // The person is taken out first in both cases, so liking twice never lists them twice. With A
    // and me in the list, unliking leaves A, and liking again gives A and me.
    const others = (reactions.userReactionTypesDetails[LIKE] ?? []).filter(
      ({ userId }) => userId !== me,
    );
    return {
      ...reactions,
      userReactionTypes: isLiked ? [LIKE] : [],
      userReactionTypesDetails: { [LIKE]: isLiked ? [...others, { userId: me }] : others },
    };
  }

  private note(article: Article, changes: Partial<Article>): void {
    // The changes are laid over a full copy, so fields that are not named keep their values.
    this.articles.take({ ...plain(article), ...changes });
    void this.newestEntries.loadLatestEntriesForChannels();
  }

  private renew(channelId: string, wrapper: CommentWrapper, comment: ArticleComment): void {
    // An answer that was asked for before the last edit knows only the former words.
    const isOlder = Date.parse(comment.lastModified) < Date.parse(wrapper.comment.lastModified);
    // Equal dates pass: with 10:05 in the wrapper, an answer of 10:04 is dropped and one of 10:05
    // is taken.
    if (isOlder) return;
    wrapper.comment = comment;
    // An edit may have changed the files, so they are looked up anew.
    void this.loadDocuments(channelId, wrapper);
  }

  private async loadDocuments(channelId: string, wrapper: CommentWrapper): Promise<void> {
    const { documentEmbeddedGalleryIds: galleryIds } = wrapper.comment;
    const lookup = inject(DocumentLookupService);
    const found = await lookup.findMetadataForArticleDocuments(channelId, galleryIds);
    const { images = [], videos = [], documents = [] } = found ?? {};
    // Without any result this becomes an empty list, while undefined means that the lookup has not
    // finished. Images come first, then videos, then other documents.
    wrapper.commentDocuments = [...images, ...videos, ...documents];
  }

  private async nameAuthor(wrapper: CommentWrapper): Promise<void> {
    // Nobody waits for this call, so a failure is caught here and merely leaves the comment
    // without a profile.
    const author = await inject(UserCacheService)
      .getUser(wrapper.comment.authorUserId)
      .catch(() => undefined);
    wrapper.smallProfile = author?.smallProfile;
  }
}

/**
 * May stand below the class because it is read only when methods run, after the module has been
 * evaluated.
 */
const LIKE = "LIKE";
