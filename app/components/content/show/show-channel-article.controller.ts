/*
 * Drives the dialog that shows one post with its texts, files, likes, readers and comments. How
 * much it does depends on how it was opened: a preview stops early in the constructor, the public
 * area only follows the address, and otherwise it waits until drawn, loads the comments, marks the
 * post as read, notes its badges and listens for news. The post is read through `wrapper`, which
 * looks into the cache each time. The comments on show are merged by loadComments from the answer,
 * from `sent` and from `deleted`, because requests and events may overlap.
 */
import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { Article, Reactions } from "@/common/channels/article";
import { ArticleActionsService } from "@/common/channels/article-actions.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ArticleChangesService } from "@/common/channels/article-changes.service";
import {
  ArticleCommentsService,
  type CommentWrapper,
} from "@/common/channels/article-comments.service";
import { articleMarks } from "@/common/channels/article-marks";
import type { OpeningWishes } from "@/common/channels/article-opener.service";
import { articleText, headingOf } from "@/common/channels/article-text";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { mayEditArticle } from "@/common/channels/channel-rights";
import { type ChannelWrapper, isChannelEditor } from "@/common/channels/channel-wrapper";
import { sayArticleIsGone } from "@/common/channels/told-of-article";
import type { WrittenMessage } from "@/common/composer/draft";
import { restrictionsOf } from "@/common/users/restriction";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { editArticle } from "./edit-article";

/**
 * In milliseconds: 5 * 60,000 = 300,000, which is five minutes. Within that time countReach
 * doesn't ask again for the same channel wrapper.
 */
const REACH_LASTS = 5 * 60_000;
/** What others may say, or like of what was said, while the post is open. */
const NEWS = ["articleCommentSum", "articleCommentReactionSum"] as const;

interface Parameters extends OpeningWishes {
  articleWrapper: ArticleWrapper;
  /**
   * Where it is left out, the channel is looked up by the channelId of the post. It may still be
   * undefined after that, so users of channelWrapper have to allow for it.
   */
  channelWrapper?: ChannelWrapper;
  /**
   * Switches off editing, the events and the requests of beginToAsk. Following the address stays
   * on.
   */
  showForPublicArea?: boolean;
  /** It is still being written: nothing can be done with it. */
  isPreview?: boolean;
  /** A picture that is not uploaded yet. */
  teaserImageForPreview?: string;
}

/** One post in full, with what people say to it. */
export class ShowChannelArticleController extends DialogController<Parameters> {
  /**
   * The fields are set from top to bottom, after super() and before the rest of the constructor,
   * so their order counts: channelWrapper needs `channels`, and marks needs channelWrapper.
   */
  private readonly articles = inject(ArticleCacheService);
  private readonly comments = inject(ArticleCommentsService);
  private readonly changes = inject(ArticleChangesService);
  private readonly tenant = inject(TenantConfigurationService);
  readonly channels = inject(ChannelCacheService);

  readonly isForPublicArea = Boolean(this.parameters.showForPublicArea);
  readonly isPreview = Boolean(this.parameters.isPreview);
  readonly picture = this.parameters.teaserImageForPreview;
  readonly channelWrapper =
    this.parameters.channelWrapper ??
    this.channels.getChannelWrapper(this.parameters.articleWrapper.article.channelId);
  /** As it was when the dialog opened: from then on, nothing of it is new. */
  readonly marks =
    this.parameters.marks ??
    articleMarks(this.parameters.articleWrapper.article.id, this.channelWrapper?.badgesFromServer);

  /** The ids of those that the person has not seen yet, and of those that others like since. */
  readonly newComments = new Set<string>();
  readonly newlyLiked = new Set<string>();
  commentWrappers: CommentWrapper[] = [];
  commentsState: "loading" | "loaded" | "error" = "loading";
  private readonly loadingComments = new LatestQuestion();
  /** What the person has written here. */
  readonly sent: CommentWrapper[] = [];
  /** The ids of comments that are gone. */
  private readonly deleted = new Set<string>();
  isWriting = Boolean(this.parameters.showFooterTextArea);
  readonly isLastCommentWanted = Boolean(this.parameters.scrollToLastComment);
  /**
   * While it is set, `texts` reads from here instead of the languages of the article. `translate`
   * only returns its result and doesn't set it.
   */
  translation?: Article["languages"];

  constructor(parameters: Parameters, closeModal: () => void) {
    super(parameters, closeModal);
    if (this.channelWrapper) {
      // Stands before the early returns, so a preview and the public area get the colour of the
      // channel, too.
      this.tenant.theme.pushThemeColorToStack(this.channelWrapper.channelColorBackground);
    }
    if (this.isPreview) return;
    this.followAddress();
    if (this.isForPublicArea) return;
    void untilDrawn().then(() => this.beginToAsk());
    this.untilEnd(
      appEvents.on("badges:channels", ({ id, grown }) => {
        // The event names a channel, not a post: news on another post of the same channel also
        // leads to a load here. Example: for this channel, a grown "articleCommentSum" goes on,
        // while growth in sums outside NEWS alone returns.
        if (id !== this.article.channelId || !NEWS.some((sum) => grown.includes(sum))) return;
        void this.loadComments();
        this.noteAsSeen();
      }),
      appEvents.on("channel:comment-deleted", (commentId) => this.forgetComment(commentId)),
      inject(VlUpdateService).onResumeOrOnline(() => {
        // Being back online repeats only a load that failed with nothing to show. A list that is
        // already there is left as it is.
        if (this.commentsState === "error") void this.loadComments();
      }),
    );
  }

  /** Also where the cache has begun anew meanwhile. */
  get wrapper(): ArticleWrapper {
    const { articleWrapper } = this.parameters;
    if (this.isPreview) return articleWrapper;
    // The cache may hold another object than the one the dialog was opened with, so the result
    // shouldn't be kept for long. The one handed in is the fallback where the cache has none, as
    // after the removal in markAsRead.
    return this.articles.getArticle(articleWrapper.article.id) ?? articleWrapper;
  }

  get article(): Article {
    return this.wrapper.article;
  }

  get texts() {
    const languages = this.translation ?? this.article.languages;
    return {
      heading: headingOf(languages),
      subHeading: articleText(languages, "subHeading"),
      teaser: articleText(languages, "teaserText"),
      content: articleText(languages, "contentText"),
    };
  }

  get documents() {
    return this.articles.documentsOf(this.wrapper);
  }

  isLiked = (one: Reactions) => this.comments.isLiked(one);
  /**
   * A post or comment that has no LIKE entry gives an empty list, so callers can map over the
   * result without a check.
   */
  likesOf = ({ userReactionTypesDetails }: Reactions) => userReactionTypesDetails.LIKE ?? [];

  /** Whether the person may know who has read it. In some companies nobody does. */
  get showsReaders(): boolean {
    return this.mayKnowReach && !this.tenant.getTenantProperties().hideArticleUserReadDetails;
  }

  /**
   * Asks for the comments and merges the answer with what happened while it was on its way. The
   * answer sets the order; comments sent since the call began are put after it if it lacks them,
   * and deleted ones are dropped. Where comments aren't allowed it returns at once and leaves
   * commentsState untouched.
   */
  async loadComments(): Promise<void> {
    if (!this.article.commentAllowed) return;
    // `sent` only gets longer, so its length marks the moment at which this load began. Example:
    // with one comment sent before and two during the load, slice(1) yields those two. Older ones
    // must come from the answer; adding them here would bring back one that has been removed
    // elsewhere.
    const sentBefore = this.sent.length;
    // The present list is passed as a function, so it can be read when it is needed and not only
    // as it stands now.
    const load = () => this.comments.loadArticleComments(this.wrapper, () => this.commentWrappers);
    // No result doesn't have to mean a failure, which is why hasFailed is asked separately below.
    // In that case list and state stay as they are.
    const loaded = await this.loadingComments.ask(load);
    if (loaded) {
      // What was sent or deleted meanwhile, the answer may not know yet.
      const ids = new Set(loaded.map(({ comment }) => comment.commentId));
      const others = this.sent
        .slice(sentBefore)
        .filter(({ comment }) => !ids.has(comment.commentId));
      // The filter for deleted ids runs over both parts, so a deletion wins over an older answer
      // as well as over `sent`.
      this.commentWrappers = [...loaded, ...others].filter(
        ({ comment }) => !this.deleted.has(comment.commentId),
      );
      this.commentsState = "loaded";
    } else if (this.loadingComments.hasFailed && this.commentWrappers.length === 0) {
      // Reached only with an empty list. When a later load fails, the comments already shown stay,
      // and so does their state.
      this.commentsState = "error";
    }
  }

  /**
   * Takes the comment off the list and also remembers its id, since a load that is already under
   * way may still bring it. An id that isn't in the list is remembered as well.
   */
  forgetComment(commentId: string): void {
    this.deleted.add(commentId);
    this.commentWrappers = this.without(commentId);
  }

  /** Answers whether the comment has arrived. */
  async send({ messageContent, addedDocuments = [] }: WrittenMessage): Promise<boolean> {
    const galleryIds = addedDocuments.map(({ galleryId }) => galleryId);
    const notifications = inject(NotificationFactory);
    // The next comment can be written meanwhile.
    notifications.showWithSpinner(t("common.notification.send_progress"), { clickThrough: true });
    try {
      const comment = await this.comments.createArticleComment(
        this.wrapper,
        messageContent,
        galleryIds,
        this.commentWrappers,
      );
      // Has to come before the reload below. A load that began earlier then finds the comment past
      // its mark in `sent` and adds it if need be, while the new load counts it as sent before and
      // takes it from the answer.
      this.sent.push(comment);
      // Where its first answer was lost, it may stand there already.
      this.commentWrappers = [...this.without(comment.comment.commentId), comment];
      // Others may have written above it meanwhile.
      if (this.commentsState === "loaded") void this.loadComments();
      // Doesn't wait for the reload: the comment is in the list already, and only what others
      // wrote is still to come.
      notifications.success(t("common.notification.send_success"));
      return true;
    } catch {
      return false;
    }
  }

  toggleLike = () => this.comments.toggleArticleReaction(this.wrapper);

  translate = (into: string) => this.comments.translateArticle(this.wrapper, into);
  rateTranslation = (language: string, score: number) =>
    this.comments.rateTranslation(this.wrapper, language, score);

  toggleSubscription(): void {
    void inject(ArticleActionsService).toggleSubscription(this.wrapper);
  }

  get mayEdit(): boolean {
    // The public area and a preview rule out editing before any rights are asked. The menu uses
    // this getter for publishing and deleting, too.
    const isReader = this.isForPublicArea || this.isPreview;
    return !isReader && mayEditArticle(this.article, this.channelWrapper);
  }

  /**
   * Acts on two outcomes only; null, as after a failure, leaves the dialog as it was. After
   * saving, the translation has to go, because it belongs to the old text and `texts` would go on
   * preferring it.
   */
  async edit(): Promise<void> {
    const end = await editArticle(this.channelWrapper!, this.wrapper);
    if (end === "deleted") this.closeModal();
    if (end === "saved") this.translation = undefined;
  }

  showLikes(): void {
    const userIds = this.likesOf(this.article).map(({ userId }) => userId);
    const headerTranslationKey = "statistics.label.liked_by";
    void inject(VlModalService).showUsers({ userIds, headerTranslationKey });
  }

  /** Also says who has not read it yet. */
  showReaders(): void {
    // Without the channel there is no audience to set against the readers, so nothing opens.
    if (!this.channelWrapper) return;
    void inject(VlModalService).showReadStatistics({
      readers: this.article.userReadDetails,
      audience: restrictionsOf(this.channelWrapper.channel),
      headerTranslationKey: "statistics.label.read_by",
      doneTranslationKey: "statistics.label.read_by",
      notDoneTranslationKey: "statistics.label.not_read_yet_by",
      notDoneYetTranslationKey: "statistics.label.not_read_yet_by",
    });
  }

  openChannel(): void {
    // Read before the dialog closes, so the navigation doesn't depend on a controller that has
    // ended.
    const { channelId } = this.article;
    this.closeModal();
    void inject(NavigationService).navigateToChannel(channelId);
  }

  /** How many may read it, for those who may know. */
  get reach(): number {
    // 0 stands for several cases: the person may not know, the channel is missing, or no count has
    // arrived yet. `||` is needed because the left side can be false, which `??` would let
    // through.
    return (this.mayKnowReach && this.channelWrapper?.userReachCount) || 0;
  }

  /**
   * Builds a new array and leaves the list itself alone; the callers assign the result.
   */
  private without(commentId: string): CommentWrapper[] {
    return this.commentWrappers.filter(({ comment }) => comment.commentId !== commentId);
  }

  private get mayKnowReach(): boolean {
    return isChannelEditor(this.channelWrapper) || inject(UserService).hasRoleAdmin();
  }

  /**
   * Nothing here waits for anything else, so a slow answer to one request doesn't hold up the
   * others.
   */
  private beginToAsk(): void {
    void this.loadComments();
    void this.markAsRead();
    this.noteAsSeen();
    if (this.mayKnowReach) void this.countReach();
  }

  /** In a large company that is a long answer, and it hardly changes. */
  private async countReach(): Promise<void> {
    const wrapper = this.channelWrapper;
    // The time is kept on the channel wrapper, so dialogs with the same wrapper share it. Example:
    // 4 minutes after the last request, 240,000 is less than 300,000 and nothing is asked; after
    // exactly 5 minutes it is asked again. Without an earlier request, `?? 0` makes the difference
    // far larger than the limit.
    if (!wrapper || Date.now() - (wrapper.userReachCountRequestDate ?? 0) < REACH_LASTS) return;
    // Set before the await, so a second dialog doesn't ask the same meanwhile. It stays after a
    // failure, too: the old count is kept, and the next try waits out the five minutes.
    wrapper.userReachCountRequestDate = Date.now();
    const users = await this.channels.loadUserVisibilityForChannel(wrapper).catch(() => undefined);
    if (users) wrapper.userReachCount = users.length;
  }

  /** What is stored may be gone by now. */
  private async markAsRead(): Promise<void> {
    const isThere = await this.changes.markArticleAsReadForStatistics(this.wrapper);
    // The person may have closed the dialog during the await. Then it must not be closed a second
    // time, nor a notice appear about a post no longer open.
    if (isThere || this.hasEnded) return;
    this.articles.remove(this.article);
    this.closeModal();
    sayArticleIsGone();
  }

  /**
   * Collects the ids before the reset is asked for, since the badges are the source of what is
   * new. The sets are added to and not replaced, so what was marked earlier keeps its mark when
   * more news comes in.
   */
  private noteAsSeen(): void {
    const { channelId, id } = this.article;
    const { articleCommentNew, articleCommentReactionNew } =
      this.channelWrapper?.badgesFromServer ?? {};
    // Badges of the channel cover all its posts, and parentId tells them apart: for post "a1", one
    // with the parent "a1" gives its id and one with "a2" is left out. Missing badges give an
    // empty list.
    const idsOf = (badges: typeof articleCommentNew) =>
      badges?.values.filter(({ parentId }) => parentId === id).map((one) => one.id) ?? [];
    for (const one of idsOf(articleCommentNew)) this.newComments.add(one);
    for (const one of idsOf(articleCommentReactionNew)) this.newlyLiked.add(one);
    void inject(BadgeResetService).resetBadgeChannelArticleNewForOneArticle(channelId, id);
  }

  /** Another post, or none, may be named there at any time, also before the dialog stands. */
  private followAddress(): void {
    const { id } = this.article;
    // Boils the route down to yes or no for this post, so other changes of the address don't set
    // off the watcher.
    const isNamed = () => appRouter.currentRoute.value.query.articleId === id;
    this.untilEnd(
      watch(isNamed, (isStillNamed) => !isStillNamed && this.closeModal(), { immediate: true }),
    );
  }
}
