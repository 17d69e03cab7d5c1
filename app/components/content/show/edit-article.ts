/*
 * Loads a post afresh, lets the person edit it in the dialog that fits its kind, and passes on how
 * that dialog ended. The wrapper handed in supplies only the two ids; editing works on the newly
 * loaded one. Failures while loading or editing are reported here and become null, so callers
 * don't need a catch for them.
 */
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Opens a post as the back end has it now. Answers what has become of it. */
export async function editArticle(
  channelWrapper: ChannelWrapper,
  { article: { channelId, id } }: ArticleWrapper,
): Promise<"saved" | "deleted" | null> {
  const articles = inject(ArticleCacheService);
  const modals = inject(VlModalService);
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner();
  try {
    const articleWrapper = await articles.loadArticle(channelId, id);
    await articles.refreshDocumentInfos(articleWrapper);
    // Must come before the dialog opens: the await below lasts until the person is done, and the
    // spinner would show all that time.
    notifications.hide();
    const { simplePost } = articleWrapper.article;
    const parameters = { channelWrapper, articleWrapper, simplePost };
    const end = await (simplePost
      ? modals.showEditSimplePost(parameters)
      : modals.showEditChannelArticle(parameters));
    // Its files may be others now.
    if (end === "saved") await articles.refreshDocumentInfos(articleWrapper);
    return end;
  } catch (error) {
    // Needed for a failure while loading, which gets here before the hide above was reached.
    notifications.hide();
    inject(ServerErrorService).report(error, "EditArticle: Error editing an article");
    return null;
  }
}
