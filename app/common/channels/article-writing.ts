import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { ArticleCacheService } from "./article-cache.service";
import type { ArticleWrapper } from "./article-wrapper";
import { type ChannelWrapper, isChannelEditor } from "./channel-wrapper";

/** Opens an empty sheet for a channel. */
export async function writeArticle(channelWrapper: ChannelWrapper): Promise<void> {
  const modals = inject(VlModalService);
  if (isChannelEditor(channelWrapper)) await modals.showEditChannelArticle({ channelWrapper });
  else await modals.showEditSimplePost({ channelWrapper, simplePost: true });
}

/** As `writeArticle`, for whoever has yet to say where the post is to go. */
export async function createPostWithDialog(): Promise<void> {
  const channelWrapper = await inject(VlModalService).showChooseChannel();
  if (channelWrapper) await writeArticle(channelWrapper);
}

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
    notifications.hide();
    inject(ServerErrorService).report(error, "ArticleWriting");
    return null;
  }
}
