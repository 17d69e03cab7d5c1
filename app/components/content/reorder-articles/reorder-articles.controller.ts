import { t } from "@/base/language/texts";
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

  constructor(parameters: { channelWrapper: ChannelWrapper }, closeModal: () => void) {
    super(parameters, closeModal);
    void this.load();
  }

  async load(): Promise<void> {
    const articles = inject(ArticleCacheService);
    this.state = "loading";
    try {
      this.articleWrappers = await articles.loadAllArticles(this.channelWrapper.channel.id);
      this.state = "loaded";
    } catch {
      this.state = "error";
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
      await inject(ArticleChangesService).reorderArticles(id, this.articleWrappers);
    } catch {
      // It has been told, and the new order is still here.
      return;
    }
    notifications.success();
    this.closeModal();
  }

  showArticle({ article }: ArticleWrapper): void {
    this.closeModal();
    void inject(ArticleOpenerService).show(article);
  }
}
