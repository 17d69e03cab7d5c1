/*
 * Fits a comment on a post into the menu that comments share. It passes on the data of the comment
 * and a callback for each action, and the callbacks tie that action to the open post and this
 * comment.
 */
import { t } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import {
  ArticleCommentsService,
  type CommentWrapper,
} from "@/common/channels/article-comments.service";
import { getArticleDisplayName } from "@/common/channels/article-text";
import { mayManageChannel } from "@/common/channels/channel-rights";
import { showCommentMenu } from "@/common/comments/comment-menu";
import { createTaskFromComment } from "@/common/tasks/create-task-from";
import { inject } from "@/registry";
import type { ShowChannelArticleController } from "./show-channel-article.controller";

/** Offers what can be done with what somebody has said to the post that is open. */
export function showArticleCommentMenu(
  vm: ShowChannelArticleController,
  wrapper: CommentWrapper,
  event?: Event,
): void {
  const comments = inject(ArticleCommentsService);
  // Where the tenant has no tasks, createTask is undefined.
  const { taskEnabled } = inject(TenantConfigurationService).getTenantProperties();
  const { commentId: id, authorUserId: userId, text } = wrapper.comment;
  const { documentEmbeddedGalleryIds: galleryIds } = wrapper.comment;
  showCommentMenu(
    {
      id,
      userId,
      text,
      galleryIds,
      documents: wrapper.commentDocuments,
      mayDelete: mayManageChannel(vm.channelWrapper),
      createTask: taskEnabled ? () => createTaskFromComment(vm.wrapper, wrapper) : undefined,
      // Fetches the comment as it is now, since it may have changed after it was drawn. If there
      // is none, the empty answer is passed on instead of a text.
      async load() {
        const present = await comments.loadPresent(vm.wrapper, id);
        return present && { text: present.text, galleryIds: present.documentEmbeddedGalleryIds };
      },
      save: (written) =>
        comments.updateArticleComment(vm.wrapper, wrapper, written.text, written.galleryIds),
      delete: () => comments.deleteArticleComment(vm.wrapper, wrapper),
      // The names from the menu are spread first, so the channel and the title set here win. An
      // unknown channel gives an empty name.
      describe: (names) =>
        t("report-content.email.body.report_article_comment", {
          ...names,
          channelName: vm.channelWrapper?.name ?? "",
          articleTitle: getArticleDisplayName(vm.article),
        }),
    },
    event,
  );
}
