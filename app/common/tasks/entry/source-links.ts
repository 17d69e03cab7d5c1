/*
 * Maps the actions named in a source line to the places they open: a profile, a chat message, an
 * article or a form. The arguments are the ids that were written into the line when the task was
 * begun.
 */
import { appEvents } from "@/base/events/app-events";
import type { MarkupActions } from "@/base/language/markup";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import { FormsService } from "@/common/forms/forms.service";
import { showMessage } from "@/common/messages/show-message";
import { openUserProfile } from "@/common/users/open-user-profile";
import { inject } from "@/registry";

/** A task that was made from something else ends with links that lead back there. */
export const sourceLinks: MarkupActions = {
  // A form without a known sender carries an empty id, and then nothing opens.
  openUserProfile: (userId) => void (userId && openUserProfile(userId)),
  // The dialogs close only once the message could be shown; otherwise the person stays at the
  // task.
  async showChatMessage(groupId, messageId) {
    if (await showMessage(groupId!, messageId!)) appEvents.emit("close-all-modals");
  },
  showArticle(channelId, articleId, commentId) {
    const place = { channelId: channelId!, id: articleId! };
    void inject(ArticleOpenerService).show(place, { scrollToLastComment: Boolean(commentId) });
  },
  showForm: (formId) => void inject(FormsService).showForm(formId!),
};
