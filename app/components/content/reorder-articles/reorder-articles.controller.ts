/*
 * Loads all posts of a channel, holds them while they are put in order and saves the result. The
 * order is merged on saving with the one the back end has by then, with the ids from the last
 * loading as the common starting point. A failed save leaves the dialog and the arrangement as
 * they are, a successful one closes it.
 */
import { t } from "@/base/language/texts";
import { mergeOrder } from "@/base/records/merge-order";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ArticleChangesService } from "@/common/channels/article-changes.service";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { mayManageChannel } from "@/common/channels/channel-rights";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** The posts of a channel whose order is set by hand. */
export class ReorderArticlesController extends DialogController<{
  channelWrapper: ChannelWrapper;
}> {
  private readonly channelWrapper = this.parameters.channelWrapper;
  readonly mayReorder = mayManageChannel(this.channelWrapper);
  articleWrappers: ArticleWrapper[] = [];
  state: "loading" | "loaded" | "error" = "loading";
  hasNewOrder = false;
  private loadedIds: string[] = [];

  constructor(parameters: { channelWrapper: ChannelWrapper }, closeModal: () => void) {
    super(parameters, closeModal);
    void this.load();
  }

  async load(): Promise<void> {
    const articles = inject(ArticleCacheService);
    this.state = "loading";
    try {
      this.articleWrappers = await this.loadPresent();
      // Copied as ids before anybody moves a post, because articleWrappers changes with the
      // sorting.
      this.loadedIds = this.articleWrappers.map(idOf);
      this.state = "loaded";
    } catch {
      this.state = "error";
      // Without posts there are no files to load.
      return;
    }
    // Posts without any words are told apart by their files.
    for (const wrapper of this.articleWrappers) void articles.refreshDocumentInfos(wrapper);
  }

  async save(): Promise<void> {
    const notifications = inject(NotificationFactory);
    notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      const { id } = this.channelWrapper.channel;
      await inject(ArticleChangesService).reorderArticles(id, await this.mergedArticles());
    } catch {
      // It has been told, and the new order is still here.
      return;
    }
    notifications.success();
    this.closeModal();
  }

  private loadPresent(): Promise<ArticleWrapper[]> {
    return inject(ArticleCacheService).loadAllArticles(this.channelWrapper.channel.id);
  }

  /** Others may have moved posts meanwhile, too. Without an answer, what is known has to do. */
  private async mergedArticles(): Promise<ArticleWrapper[]> {
    const sorted = this.articleWrappers;
    const present = await this.loadPresent().catch(() => sorted);
    // Holds the wrappers just loaded, not those on display, so the newest state of each post is
    // passed on.
    const byId = new Map(present.map((wrapper) => [idOf(wrapper), wrapper]));
    const ids = mergeOrder([...byId.keys()], this.loadedIds, sorted.map(idOf));
    // An id that is no longer present adds nothing: if b was deleted elsewhere, it is not sent,
    // even though it was sorted here.
    return ids.flatMap((id) => byId.get(id) ?? []);
  }

  showArticle({ article }: ArticleWrapper): void {
    // Closes without saving, so a new order is not sent.
    this.closeModal();
    void inject(ArticleOpenerService).show(article);
  }
}

/**
 * May stand below the class, because it is called only from methods that run once the module is
 * evaluated.
 */
const idOf = ({ article }: ArticleWrapper) => article.id;
