/*
 * Puts a short line of text, and where possible a name, on the channel wrappers held by the
 * channel cache. A load fetches the latest entries by channel id, then writes them onto the
 * wrappers themselves, so whoever holds a wrapper has the result. Sign-in, new badges and cleared
 * caches only mark the entries as outdated; the request follows when a list asks for a refresh.
 * Names of authors come from the user cache afterwards, so a text can stand for a while without
 * one.
 */
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { SharedLoad } from "@/base/records/shared-load";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { getArticleDisplayName } from "./article-text";
import type { LatestChannelEntries } from "./channel";
import { ChannelCacheService } from "./channel-cache.service";
import type { ChannelWrapper } from "./channel-wrapper";
import { ContentDataService } from "./content-data.service";

/** What stands in lists below the names of channels: the last post, comment or like, and whose it is. */
export class NewestChannelEntriesService {
  private readonly channels = inject(ChannelCacheService);
  private readonly data = inject(ContentDataService);
  private readonly users = inject(UserCacheService);
  private isOutdated = true;
  private readonly latest = new SharedLoad(async () => {
    // Cleared before the request and not after it: an event that comes in while the answer is
    // under way sets it again, and the next list to open then loads once more.
    this.isOutdated = false;
    // The channel list is fetched only where there are no wrappers yet. Both answers are awaited
    // together, since the entries need wrappers to be written on.
    const [latest] = await inject(ServerErrorService).logged(
      "ChannelCacheService: Error loading latest article or comment for channels",
      Promise.all([
        this.data.listLatestArticleOrCommentForChannels(),
        this.channels.getChannelWrappers().length || this.channels.loadChannelList(),
      ]),
    );
    // The wrappers are read again here, so those that the load above has just brought get their
    // entries, too.
    return () => {
      for (const wrapper of this.channels.getChannelWrappers()) {
        this.show(wrapper, latest[wrapper.channel.id]);
      }
    };
  });

  /**
   * The handlers send no request; several events in a row cost one load at the next
   * `refreshIfOutdated`.
   */
  constructor() {
    appEvents.on("user:signin", () => (this.isOutdated = true));
    appEvents.on("badges:channels", () => (this.isOutdated = true));
    appEvents.on("caches-cleared", () => (this.isOutdated = true));
  }

  /** For lists that open. */
  async refreshIfOutdated(): Promise<void> {
    if (this.isOutdated) await this.loadLatestEntriesForChannels();
  }

  /**
   * Loads whether or not anything is outdated. A failure does not reject: it marks the entries as
   * outdated again, so that the next list to open makes another try.
   */
  async loadLatestEntriesForChannels(): Promise<void> {
    try {
      await this.latest.runAgain();
    } catch {
      this.isOutdated = true;
      // What is known stays: people read their lists offline, too.
      const text = t("common.label.loading_error");
      // `??=` gives the error text only to channels that have no entry at all.
      for (const wrapper of this.channels.getChannelWrappers()) wrapper.newestEntry ??= { text };
    }
  }

  /**
   * Writes one answer onto its wrapper. A channel without a post, comment or like loses the entry
   * it had.
   */
  private show(wrapper: ChannelWrapper, latest?: LatestChannelEntries[string]): void {
    const entry = latest && describe(latest);
    if (!entry) {
      delete wrapper.newestEntry;
      return;
    }
    // The badges say nothing of what the person has written, perhaps to come out later.
    const { newestBadgeDate = "" } = wrapper;
    // Dates are compared as strings, which is right for ISO times of one format: "2026-12-01T08…"
    // comes before "2026-12-02T08…". A missing badge date counts as "", which is before any date.
    // A like has no date and leaves the badge date alone.
    if (entry.date && newestBadgeDate < entry.date) wrapper.newestBadgeDate = entry.date;
    // The object is replaced only where the text differs. With the same text it stays, and so does
    // the author's name, which would otherwise vanish until the user is looked up again.
    if (wrapper.newestEntry?.text !== entry.text) wrapper.newestEntry = { text: entry.text };
    // Not awaited: the text shows at once, and one slow user does not hold up the other channels.
    if (entry.userId) void this.nameAuthor(wrapper, entry.userId);
    else delete wrapper.newestEntry!.author;
  }

  private async nameAuthor(wrapper: ChannelWrapper, userId: string): Promise<void> {
    const entry = wrapper.newestEntry;
    const user = await this.users.getUser(userId).catch(() => undefined);
    // While the user was being fetched, a newer load may have put another entry in place. The
    // comparison by identity keeps this name from going to a text that somebody else wrote. An
    // unknown user leaves the entry as it is.
    if (!user || !entry || entry !== wrapper.newestEntry) return;
    const { isSystemUser, userDisplayName } = user.smallProfile;
    entry.author = isSystemUser ? undefined : userDisplayName;
  }
}

/**
 * Takes the first that is there, in the order post, comment, like; with none of them the result is
 * undefined, and `show` removes the entry.
 */
function describe({ article, comment, reaction }: LatestChannelEntries[string]) {
  if (article) {
    return {
      text: getArticleDisplayName(article, "dashboard.newest_entry.label.post_published"),
      userId: article.showAuthorEnabled ? article.authorUserId : undefined,
      date: article.publishedAt,
    };
  }
  if (comment) {
    const { text, authorUserId: userId, createdAt: date } = comment;
    return { text: getTextWithoutHtmlTags(text), userId, date };
  }
  return (
    reaction && {
      text: t("channel.label.post_reported_new_like"),
      userId: reaction.userId,
      date: undefined,
    }
  );
}
