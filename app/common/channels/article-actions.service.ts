/*
 * Carries out what somebody does with a post: it asks where a question is needed, shows progress,
 * hands the change to ArticleChangesService and reports how it went. Nearly all actions end in
 * done, which turns the promise of the change into true or false and says nothing itself when that
 * fails. Publishing and unpublishing therefore send their promise through ServerErrorService
 * first, with texts of their own. The service keeps no state between calls; what it needs to know
 * comes from the wrapper or, for pins, from the article cache.
 */
import { labelled } from "@/base/language/colon";
import { escapeHtml, Markup, type Wording } from "@/base/language/markup";
import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { SendEmailService } from "@/common/support/send-email.service";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { ArticleToSave } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import { ArticleChangesService } from "./article-changes.service";
import { getArticleDisplayName } from "./article-text";
import { endsUnread, timesHere, timeThere } from "./article-times";
import type { ArticleWrapper } from "./article-wrapper";
import type { ChannelWrapper } from "./channel-wrapper";
import { defaultHighlightEnd } from "./highlight-end";

const MOST_PINNED = 5;

/** By whether a push message goes out, and an e-mail. */
const ANNOUNCEMENTS: Record<`${boolean} ${boolean}`, TextKey> = {
  "true true": "channel.popup.body.publish_post.with_email_and_push",
  "true false": "channel.popup.body.publish_post.with_push",
  "false true": "channel.popup.body.publish_post.with_email",
  "false false": "channel.popup.body.publish_post.without_email_and_push",
};

/**
 * What people do with a post, with the question before it and the word about it afterwards. Each answers
 * whether it was done; of a failure the person has been told.
 */
export class ArticleActionsService {
  private readonly changes = inject(ArticleChangesService);
  private readonly popups = inject(VlPopupService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  async publish(channel: ChannelWrapper, wrapper: ArticleWrapper): Promise<boolean> {
    const isSure = await this.confirmPublication(wrapper.article);
    // Without a yes, neither the progress message nor the request comes about.
    return isSure && this.publishConfirmed(channel, wrapper);
  }

  /** Says when the post goes out, and who hears of it. */
  async confirmPublication(article: ArticleToSave): Promise<boolean> {
    // This comes before the question: a post that would end unread gets an alert in its place and
    // counts as not confirmed.
    if (!this.mayGoOut(article)) return false;
    const { notificationTypes = [] } = article;
    const { publishedScheduledStart: start } = timesHere(article);
    const hasPush = notificationTypes.includes("PUSH");
    const hasEmail = notificationTypes.includes("EMAIL");
    // The two flags form the key as text: with PUSH alone it is "true false", which picks the
    // wording for push only. A post without notification types counts as having neither.
    const announcement = escapeHtml(t(ANNOUNCEMENTS[`${hasPush} ${hasEmail}`]));
    if (!start) {
      return this.ask(
        "channel.popup.title.publish_post",
        new Markup(announcement),
        "channel.button.publish_post",
      );
    }
    const time = inject(VlDateFormatService).formatDateAndTime(start, { withYear: true });
    const label = t("channel.label.schedule_publication.publish.selected_date");
    // The texts are escaped one by one, before they are joined. Escaping the whole would show the
    // line breaks between them as text.
    return this.ask(
      "channel.popup.title.publish_post_scheduled",
      new Markup(`${escapeHtml(labelled(label, time))}<br><br>${announcement}`),
      "channel.button.publish_post_scheduled",
    );
  }

  /** Says so of a post that would be withdrawn before anybody could read it. */
  mayGoOut(article: ArticleToSave): boolean {
    if (!endsUnread(article)) return true;
    const { publishedScheduledEnd: end } = timesHere(article);
    // The end is taken as given here, which holds only as long as endsUnread is true for no post
    // without one.
    const time = inject(VlDateFormatService).formatDateAndTime(end!, { withYear: true });
    const label = t("channel.label.schedule_publication.unpublish.selected_date");
    const lines = [labelled(label, time), t("channel.popup.body.post_ends_unread")];
    // Nobody waits for the alert to be closed: the answer false goes back while it is still open.
    void this.popups.alert(
      t("channel.notification.title.publish_post_error"),
      new Markup(lines.map(escapeHtml).join("<br><br>")),
      t("common.button.ok_got_it"),
    );
    return false;
  }

  publishConfirmed(channel: ChannelWrapper, wrapper: ArticleWrapper): Promise<boolean> {
    this.notifications.showWithSpinner(t("common.notification.publish_progress"));
    // The request is already under way when told gets its promise. Its result must come through
    // unchanged, as the message below reads the article from it.
    const published = this.serverErrors.told(
      "ArticleService: Error publishing channel article",
      this.changes.publishArticle(channel, wrapper),
      [
        "channel.notification.body.publish_post_error",
        "channel.notification.title.publish_post_error",
      ],
    );
    // The answer of the change decides the wording, not the wrapper passed in: a post that is not
    // published yet after this is a scheduled one.
    return this.done(published, ({ article }) =>
      this.notifications.success(
        article.published
          ? t("common.notification.publish_success")
          : t("channel.label.post_state_scheduled"),
      ),
    );
  }

  async unpublish(channel: ChannelWrapper, wrapper: ArticleWrapper): Promise<boolean> {
    const isSure = await this.ask(
      "channel.popup.title.unpublish_post",
      "",
      "channel.button.unpublish_post",
    );
    if (!isSure) return false;
    // Shown only after the yes, so that a refusal leaves no progress message behind.
    this.notifications.showWithSpinner();
    const unpublished = this.serverErrors.told(
      "ArticleService: Error unpublishing channel article",
      this.changes.unpublishArticle(channel, wrapper),
      [
        "channel.notification.body.unpublish_post_error",
        "channel.notification.title.unpublish_post_error",
      ],
    );
    return this.done(unpublished);
  }

  async deleteArticle(channel: ChannelWrapper, wrapper: ArticleWrapper): Promise<boolean> {
    const isSure = await this.popups.confirmDelete(
      t("channel.popup.title.delete_post"),
      t("channel.popup.body.delete_post"),
      t("common.button.yes_delete"),
    );
    if (!isSure) return false;
    // The empty function replaces the default of done, which would show a success message. A
    // deletion that works is thus passed over in silence here.
    return this.done(this.changes.deleteArticle(channel, wrapper), () => {});
  }

  /** The person sends the mail, and says in it what is wrong. */
  async reportArticle({ article, articleChannelDisplayName }: ArticleWrapper): Promise<void> {
    const isSure = await this.ask(
      "report-content.popup.title.report_content",
      t("report-content.popup.body.report_content"),
      "common.button.yes_report",
    );
    if (!isSure) return;
    const articleTitle = getArticleDisplayName(article);
    // The mail is only handed over with its subject and text filled in. Callers learn nothing of
    // what becomes of it, since this method returns no answer.
    inject(SendEmailService).sendEmail(
      t("report-content.email.title.report_content"),
      t("report-content.email.body.report_article", {
        channelName: articleChannelDisplayName,
        articleTitle,
      }),
    );
  }

  async togglePin(wrapper: ArticleWrapper): Promise<boolean> {
    const { channelId, pinEnabled } = wrapper.article;
    const { published } = inject(ArticleCacheService).ofChannel(channelId);
    const pinned = published.filter(({ article }) => article.pinEnabled);
    // The limit holds for pinning alone. With four pinned, a fifth goes through; with five, the
    // next is refused, while any of the five can still be unpinned. Only the published posts that
    // the cache has for the channel are counted.
    if (!pinEnabled && pinned.length >= MOST_PINNED) {
      void this.popups.alert(
        t("channel.notification.title.too_many_posts_are_already_pinned"),
        t("channel.notification.body.too_many_posts_are_already_pinned"),
        t("common.button.ok_got_it"),
      );
      return false;
    }
    this.notifications.showWithSpinner();
    // The flag was read before the change, so it still tells the old state when the message is
    // chosen, whatever the change does to the wrapper. True means that the post has just been
    // unpinned.
    return this.done(this.changes.pinArticle(wrapper, !pinEnabled), () =>
      pinEnabled
        ? this.say("channel.notification.message.unpinned", "channel.notification.subject.unpinned")
        : this.say(
            "channel.notification.message.pinned_to_top",
            "channel.notification.subject.pinned_to_top",
          ),
    );
  }

  toggleHighlight(wrapper: ArticleWrapper): Promise<boolean> {
    const isWanted = !wrapper.article.accentuateEnabled;
    // An end is worked out and passed along in both directions, also when the highlight is being
    // taken away.
    const end = timeThere(defaultHighlightEnd(wrapper.article), wrapper.article);
    this.notifications.showWithSpinner();
    return this.done(this.changes.highlightArticle(wrapper, isWanted, end), () =>
      isWanted ? this.say("channel.label.highlight_success_message") : this.notifications.success(),
    );
  }

  toggleImportant(wrapper: ArticleWrapper): Promise<boolean> {
    this.notifications.showWithSpinner();
    const isWanted = !wrapper.article.importantEnabled;
    // Marking and unmarking share the plain success message of done.
    return this.done(this.changes.markArticleAsImportant(wrapper, isWanted));
  }

  /** Asks before visitors who aren't signed in can see it. */
  async togglePublic(wrapper: ArticleWrapper): Promise<boolean> {
    const { publicEnabled, published } = wrapper.article;
    // Only the way to the public needs a yes. Taking a post back from there starts at once.
    if (!publicEnabled) {
      const addition = published ? "" : t("channel.popup.body.make_post_public_draft_addition");
      // A published post has no addition, and the filter drops the empty text. Otherwise the body
      // would end in two line breaks with nothing after them.
      const parts = [t("channel.popup.body.make_post_public"), addition].filter(Boolean);
      const isSure = await this.ask(
        "channel.popup.title.make_post_public",
        new Markup(parts.map(escapeHtml).join("<br><br>")),
        "channel.button.make_post_public",
      );
      if (!isSure) return false;
    }
    this.notifications.showWithSpinner();
    return this.done(this.changes.makeArticlePublic(wrapper, !publicEnabled));
  }

  /** Whether the person hears of new comments. */
  async toggleSubscription(wrapper: ArticleWrapper): Promise<boolean> {
    const isWanted = !wrapper.article.notificationActive;
    this.notifications.showWithSpinner();
    const subscribed = this.changes.subscribeArticle(wrapper, isWanted);
    return this.done(subscribed, ({ article }) => {
      // The request can succeed and still bring back the old state. The flag in the answer is
      // therefore compared with the wanted one before anybody is told of a success; a difference
      // is logged and shown as an error.
      if (article.notificationActive !== isWanted) {
        vlRemoteLogger.error(
          `ArticleService: Subscription change not worked for article with id: ${article.id}`,
        );
        void this.notifications.unexpectedError();
      } else if (isWanted) {
        this.say(
          "channel.notification.message.post_subscribed",
          "channel.notification.subject.post_subscribed",
        );
      } else {
        this.say(
          "channel.notification.message.post_unsubscribed",
          "channel.notification.subject.post_unsubscribed",
        );
      }
    });
  }

  private async ask(title: TextKey, body: Wording, yes: TextKey): Promise<boolean> {
    // Whatever the popup answers becomes a plain true or false, so callers can return it as it is.
    return Boolean(await this.popups.confirm(t(title), body, t(yes)));
  }

  private say(message: TextKey, subject?: TextKey): void {
    // Without a subject, undefined is passed on and no text is looked up.
    this.notifications.successWithLongShowTime(t(message), subject && t(subject));
  }

  /**
   * Waits for the change and calls tell with its result. A rejection ends here as false, without a
   * message, so whoever passes in the work has to see to it that the person hears of a failure.
   */
  private async done<T>(
    work: Promise<T>,
    tell: (result: T) => void = () => this.notifications.success(),
  ): Promise<boolean> {
    let result: T;
    try {
      result = await work;
    } catch {
      return false;
    }
    // This stands outside the try on purpose of the result: an error thrown while telling rejects,
    // and is not mistaken for a change that failed.
    tell(result);
    return true;
  }
}
