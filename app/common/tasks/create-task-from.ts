/*
 * Opens the task editor with a title and description drawn from a message, a comment or a form.
 * Each exported function first gathers names and dates, then builds a source line with the ids
 * that lead back, and at last shows the dialog; no task is saved here. Titles are plain text,
 * whereas descriptions are HTML, so plain words are escaped before they go in. Names are awaited
 * before the dialog opens, so if a user cannot be loaded, the call rejects and no dialog appears.
 */
import { escapeHtml, type Markup } from "@/base/language/markup";
import { t, tMarkup } from "@/base/language/texts";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { CommentWrapper } from "@/common/channels/article-comments.service";
import { getArticleDisplayName } from "@/common/channels/article-text";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { flagsOf } from "@/common/documents/document-facts";
import { prepareInfoForFirstQuestionAndAnswer } from "@/common/forms/first-answer";
import type { FormInstance } from "@/common/forms/form";
import { sendingOf } from "@/common/forms/form-history";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import type { Message, MessageQuote } from "@/common/messages/message";
import { causeOf, systemMessageInWords } from "@/common/messages/system-message";
import { restrictionsOf, unite } from "@/common/users/restriction";
import { UserCacheService } from "@/common/users/user-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";

/** Begins a task with what a message says. It ends with the way back there. */
export async function createTaskFromMessage(
  message: Message,
  { group, displayName }: GroupWrapper,
): Promise<void> {
  // A system message may name somebody as its cause, who then counts as the author; otherwise it
  // is the sender.
  const userId = causeOf(message) ?? message.userId;
  const author = await shortNameOf(userId);
  const source = tMarkup(
    group.rapid
      ? "tasks.label.create-task-from-chat-message.chat.author-info"
      : "tasks.label.create-task-from-chat-message.group.author-info",
    {
      author,
      userId,
      groupName: displayName,
      groupId: group.id,
      messageId: message.id,
      date: dateOf(message.creationDate),
    },
  );
  // titleOf gives plain text, in which a "<" may stand for itself, so it is escaped before it
  // becomes part of the HTML. The name is that of the quoted person, not of the message's author.
  const quote = message.quote
    ? `<blockquote>${escapeHtml(
        titleOf(message.quote, await shortNameOf(message.quote.userId)),
      )}</blockquote>`
    : "";
  // The united restrictions may name somebody twice. The sets below keep the first of each: u1,
  // u2, u1 becomes u1, u2.
  const members = unite(restrictionsOf(group));
  await inject(VlModalService).showEditTask({
    taskTitle: message.systemMessage
      ? `${author} ${systemMessageInWords(message)}`
      : titleOf(message, author),
    taskDescription: quote + closing(source),
    optionalAssigneeRestriction: {
      userIds: [...new Set(members.userIds)],
      userGroupIds: [...new Set(members.userGroupIds)],
    },
    showJumpToTasksLink: true,
  });
}

/**
 * Unlike a task from a message, this one suggests no circle of assignees. The comment's words
 * become the title without their tags, and the description holds only the source line.
 */
export async function createTaskFromComment(
  { article }: ArticleWrapper,
  { comment }: CommentWrapper,
): Promise<void> {
  const { commentId, authorUserId: userId, text, createdAt } = comment;
  const source = tMarkup("tasks.label.create-task-from-chat-message.article-comment", {
    author: await shortNameOf(userId),
    userId,
    articleName: getArticleDisplayName(article),
    channelId: article.channelId,
    articleId: article.id,
    commentId,
    date: dateOf(createdAt),
  });
  await inject(VlModalService).showEditTask({
    taskTitle: plainText(text),
    taskDescription: closing(source),
    showJumpToTasksLink: true,
  });
}

export async function createTaskFromForm(form: FormInstance): Promise<void> {
  // Without a known sending, both stay undefined: the sender is then called anonymous, the user id
  // in the link is empty, and the date is left out.
  const { at, userId } = sendingOf(form) ?? {};
  const formName = inject(FormTemplatesService).nameOf(form);
  const first = prepareInfoForFirstQuestionAndAnswer(form);
  const source = tMarkup("tasks.label.create-task-from-form.author-info", {
    senderName: userId ? await shortNameOf(userId) : t("common.label.anonymous"),
    userId: userId ?? "",
    formName,
    formId: form.id,
    date: at && dateOf(at),
  });
  // Question and answer are escaped one by one, so that only the paragraphs around them are
  // markup. A form without a first answer adds nothing here.
  const answer = first
    ? `<p>${escapeHtml(first.question)}</p><p>${escapeHtml(first.answer)}</p>`
    : "";
  await inject(VlModalService).showEditTask({
    taskTitle: formName,
    taskDescription: answer + closing(source),
    showJumpToTasksLink: true,
  });
}

/** Files without words are named by what they are. */
function titleOf(message: MessageQuote, userName: string): string {
  const { messageType, content } = message;
  // For a document message the content is the id of the document. The lookup runs for the other
  // types too, but its result counts only together with the type below.
  const document = inject(DocumentCacheService).getDocument(content);
  if (messageType === "DOCUMENT" && document) {
    return flagsOf(document).important
      ? t("tasks.label.create-task-from-chat-message.important-document", { userName })
      : document.filename;
  }
  if (messageType === "VOICE") {
    return t("tasks.label.create-task-from-chat-message.voicemessage", { userName });
  }
  // A text of nothing but tags or blanks, such as "<p> </p>", is empty once stripped and gets the
  // general title, as do other types and documents that the cache doesn't have.
  return (
    (messageType === "TEXT" && plainText(content)) ||
    t("tasks.label.create-task-from-chat-message.no-text-only-documents", { userName })
  );
}

/**
 * The source goes in as it is, because it is already markup; escaping it here would show its links
 * as text.
 */
const closing = (source: Markup) => `<p><em>${source.html}</em></p>`;
const plainText = (html: string) => getTextWithoutHtmlTags(html).trim();
const dateOf = (date: number | string) =>
  inject(VlDateFormatService).formatDateAndTime(date, { withYear: true });

async function shortNameOf(userId: string): Promise<string> {
  return (await inject(UserCacheService).getUser(userId)).smallProfile.userDisplayNameShort;
}
