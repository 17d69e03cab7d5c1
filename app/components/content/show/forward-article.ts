/*
 * Copies a post into a channel that the person picks. Two questions come first, which channel and
 * whether to publish at once; leaving either without an answer ends the flow before anything is
 * copied. A published copy ends with a notice and the open post stays. A draft goes on to
 * editArticle, with the target as its channel, and the open post is closed afterwards.
 */
import { t } from "@/base/language/texts";
import { ArticleChangesService } from "@/common/channels/article-changes.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { editArticle } from "./edit-article";
import type { ShowChannelArticleController } from "./show-channel-article.controller";

/** Copies the open post into another channel: at once for its readers, or to change it first. */
export async function forwardArticle(vm: ShowChannelArticleController): Promise<void> {
  const target = await inject(VlModalService).showChooseChannel();
  if (!target) return;
  const isPublishing = await inject(VlPopupService).show<boolean>(
    t("channel.popup.title.publish_or_edit_forwarded_article"),
    t("channel.popup.body.publish_or_edit_forwarded_article"),
    [
      { text: t("common.button.cancel") },
      {
        text: t("channel.popup.choice_create_as_draft.publish_or_edit_forwarded_article"),
        onTap: () => false,
      },
      {
        text: t("channel.popup.choice_publish.publish_or_edit_forwarded_article"),
        type: "main",
        onTap: () => true,
      },
    ],
  );
  // Has to compare with undefined: a plain `!isPublishing` would also stop at false, which is the
  // choice to make a draft.
  if (isPublishing === undefined) return;
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner();
  try {
    const copy = await inject(ServerErrorService).told(
      "ForwardArticle: Error forwarding article",
      inject(ArticleChangesService).forwardArticle(vm.wrapper, target, isPublishing),
    );
    if (isPublishing) return notifications.success(t("common.label.forwarded"));
    // editArticle turns its failures into null and its result isn't looked at here, so the open
    // post closes whether the draft was saved, deleted or left as it was.
    await editArticle(target, copy);
    vm.closeModal();
  } catch {
    // It has been told.
  }
}
