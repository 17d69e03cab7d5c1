/*
 * Carries out what a person does with messages: sending, deleting, editing, reacting and
 * forwarding. New messages and reactions go into the group's list first and are put right when the
 * back end answers, while edits and deletions are laid over the row only after they were accepted.
 * A new message has a temporary id and a sign, its cmId, by which the saved record later finds its
 * row. Failures end as a state of the row, a report or an answer of false. Sending a message also
 * compares the sign-in number after its waits, so that a late answer does not touch the next
 * session.
 */
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { storedAfter } from "@/base/requests/stored-after";
import { UserService } from "@/base/session/user.service";
import { generateUuid } from "@/base/utils/generate-uuid";
import { untilDrawn } from "@/base/utils/until-drawn";
import { wait } from "@/base/utils/wait";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { isSmallEnough } from "@/common/files/file-size";
import { type DocumentUploadMeta, UploadService } from "@/common/files/upload.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";
import { AlreadyTold } from "@/ui/notification/already-told";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { PAGE } from "./group-messages";
import { type ChatMessage, isUnsaved, type Message, type MessageQuote, unsavedId } from "./message";
import { showDeleted, showEdited } from "./message-news";
import { MessagesCacheService } from "./messages-cache.service";
import { type MessageAttachments, MessagesDataService } from "./messages-data.service";
import { reactionOf, withReaction } from "./reactions";
import { isDeleted } from "./system-message";

/**
 * In milliseconds. The row shows its error during this time, so the person can retry or delete it
 * before the second try.
 */
const RETRY_DELAY = 1000;

/** What people do with messages. The page of the group shows each at once. */
export class MessageChangesService {
  private readonly cache = inject(MessagesCacheService);
  private readonly data = inject(MessagesDataService);
  private readonly user = inject(UserService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  async sendTextMessage(
    groupId: string,
    content: string,
    attachments: MessageAttachments = {},
    quoted?: Message,
  ): Promise<void> {
    const messages = this.cache.messagesOf(groupId);
    // It may have been changed or deleted since the person began to answer.
    const present = quoted && (messages.find(quoted.id) ?? quoted);
    // The quote is a copy made now. With nothing quoted, `present` is undefined and so is the
    // quote.
    const message = this.newMessage({
      messageType: "TEXT",
      content,
      documentEmbeddedGalleryIds: attachments.documentEmbeddedGalleryIds ?? [],
      imageEmbeddedGalleryIds: attachments.imageEmbeddedGalleryIds ?? [],
      quote: present && quoteOf(present),
    });
    messages.receive(message);
    // Taken before the wait: if somebody signs out while the frame is drawn, the message must not
    // be sent under another session.
    const { signInNumber } = this.user;
    // The person sees it before anything else is done with it.
    await untilDrawn();
    if (signInNumber === this.user.signInNumber) await this.save(groupId, message);
  }

  /** Sends a recording, or the file of an important message. The back end makes a message of it. */
  async sendFile(
    groupId: string,
    localFile: File,
    messageType: "VOICE" | "DOCUMENT",
    localFileMeta: DocumentUploadMeta,
  ): Promise<void> {
    // Checked before there is a row, so a file that is too large leaves nothing in the list.
    if (!(await isSmallEnough(localFile))) return;
    const message = this.newMessage({ messageType, content: "", localFile, localFileMeta });
    this.cache.messagesOf(groupId).receive(message);
    await this.upload(groupId, message);
  }

  async retrySendMessage(groupId: string, message: ChatMessage): Promise<void> {
    this.cache.messagesOf(groupId).change(message.id, { state: "sending" });
    // The local file decides the way. It stays on the row after a failed upload, so a retry can
    // send it again.
    if (message.localFile) await this.upload(groupId, message);
    else await this.save(groupId, message);
  }

  async deleteMessage(groupId: string, message: ChatMessage): Promise<void> {
    const messages = this.cache.messagesOf(groupId);
    if (isUnsaved(message)) {
      // While it is being sent, the back end may already be storing it. Only a failed one can be
      // dropped here without a request.
      if (message.state !== "error") return;
      // This also stops a second try that is still waiting, because `save` no longer finds the
      // row.
      messages.remove(message.id);
      const documentIds = message.documentEmbeddedGalleryIds ?? [];
      return inject(DocumentCacheService).deleteUnheld(groupId, documentIds);
    }
    // Replaces a "sent" that may still show, so the timer in the list's own `save` leaves this
    // state alone.
    messages.change(message.id, { state: "deleting" });
    try {
      await this.serverErrors.told(
        "MessagesCacheService: Error occurred deleting message",
        this.data.deleteMessage(groupId, message.id),
        [
          "messages.notification.body.delete_message_error",
          "messages.notification.title.delete_message_error",
        ],
      );
    } catch {
      // The message is still there, so its row becomes an ordinary one again.
      messages.change(message.id, { state: undefined });
      return;
    }
    showDeleted(groupId, messages, message.id);
  }

  /**
   * Answers whether it was taken. `edit` lays the changes over the message as it loads it then, and rejects where
   * that is to stay. One that was deleted stays so: the back end would take the new text all the same.
   */
  async editMessage(
    groupId: string,
    message: ChatMessage,
    edit: (load: () => Promise<Message>) => Promise<Pick<Message, "content"> & MessageAttachments>,
  ): Promise<boolean> {
    // Handed to `edit`, which calls it when it needs the present message. The error thrown here
    // passes through `edit` into the catch below, so no new text is sent for a message that is
    // gone.
    const load = async () => {
      const present = await this.loadMessage(groupId, message.id);
      if (present && !isDeleted(present)) return present;
      showDeleted(groupId, this.cache.messagesOf(groupId), message.id);
      void this.notifications.gone();
      throw new AlreadyTold("The message is gone");
    };
    // Declared outside, as the documents are sorted out only after the whole edit has succeeded.
    let left: readonly string[];
    try {
      const { content, ...attachments } = await edit(load);
      // The back end goes first. If it refuses, the row keeps its old text and no document is
      // deleted.
      await this.data.editMessage(groupId, message.id, content, attachments);
      left = attachments.documentEmbeddedGalleryIds ?? [];
      const changes = { content, ...attachments, lastEditedDate: Date.now() };
      showEdited(groupId, this.cache.messagesOf(groupId), message.id, changes);
      this.notifications.success();
    } catch (error) {
      this.serverErrors.report(error, "MessageController: Error editing message");
      return false;
    }
    // With "a" and "b" before and "b" left, "a" is taken out. An edit that returns no list of
    // documents counts as leaving none.
    const takenOut = message.documentEmbeddedGalleryIds?.filter((id) => !left.includes(id)) ?? [];
    // Not waited for: the edit is already saved, whatever becomes of the documents.
    void inject(DocumentCacheService).deleteUnheld(groupId, takenOut);
    return true;
  }

  async toggleReactionToMessage(
    groupId: string,
    { id }: ChatMessage,
    emoji: string,
  ): Promise<void> {
    const messages = this.cache.messagesOf(groupId);
    const me = this.user.getUserId()!;
    // Kept for the way back, and read from the list, since the message that was passed in may be
    // older.
    const before = reactionOf(messages.find(id), me);
    // Others may react meanwhile.
    const react = (own?: string) =>
      messages.change(id, {
        userReactionTypesDetails: withReaction(messages.find(id), me, own),
      });
    // The same emoji again takes the reaction back; another one takes its place. With 👍 before,
    // choosing 👍 gives undefined and choosing ❤️ gives ❤️.
    const isTakenBack = emoji === before;
    const wanted = isTakenBack ? undefined : emoji;
    react(wanted);
    try {
      if (isTakenBack) await this.data.removeReactionFromMessage(groupId, id);
      else await this.data.addReactionToMessage(groupId, id, emoji);
    } catch (error) {
      this.serverErrors.report(error, "MessagesCacheService: Error add reaction to message");
      // Without an answer the change may have been stored all the same, so the stored message
      // decides. If there is none to go by, the reaction from before returns.
      const stored = await storedAfter(error, () => this.loadMessage(groupId, id));
      // The person may have chosen another one meanwhile.
      if (reactionOf(messages.find(id), me) === wanted)
        react(stored ? reactionOf(stored, me) : before);
    }
  }

  /** Answers whether it was taken. */
  async forwardMessage(
    groupId: string,
    message: ChatMessage,
    targets: readonly GroupWrapper[],
    comment: string,
  ): Promise<boolean> {
    this.notifications.showWithSpinner();
    try {
      const ids = targets.map(({ group }) => group.id);
      await this.forward(groupId, message, ids, comment);
    } catch (error) {
      // The spinner goes before the error is reported.
      this.notifications.hide();
      this.serverErrors.report(error, "MessagesCacheService: Error forwarding message");
      return false;
    }
    this.sayForwarded(targets);
    return true;
  }

  /** As it is now, where there is still such a message. */
  private async loadMessage(groupId: string, messageId: string): Promise<Message | undefined> {
    // The answer may hold neighbours too, or only neighbours if the message is gone, so the id has
    // to match exactly.
    const around = await this.data.listSurround(groupId, 1, messageId);
    return around.find(({ id }) => id === messageId);
  }

  /** The groups get it all at once: the first of them tells whether it has arrived. */
  private forward(
    groupId: string,
    { id, userId: originatorUserId, creationDate: originatorCreateAt }: ChatMessage,
    targetIds: string[],
    content: string,
  ): Promise<unknown> {
    const [first] = targetIds;
    // A forward whose answer was lost may have arrived. `wanted` describes it by sender, original
    // author, original time and comment, so a repeated attempt can recognise it instead of sending
    // it twice. Another comment makes it another forward.
    return createOnce<Message, unknown>({
      place: targetIds.join(),
      wanted: {
        userId: this.user.getUserId(),
        forward: { originatorUserId, originatorCreateAt, content },
      },
      id: "id",
      known: this.cache.messagesOf(first!).messages,
      // Looks at the first target only, among as many messages as one page holds, which is 25.
      load: () => this.data.listNew(first!, PAGE),
      create: () => this.data.forwardMessage(groupId, id, targetIds, content),
    });
  }

  private sayForwarded([only, ...others]: readonly GroupWrapper[]): void {
    const forwarded = t("common.label.forwarded");
    // A link needs exactly one place to go to. With several groups, or none, the plain notice has
    // to do.
    if (!only || others.length > 0) return this.notifications.success(forwarded);
    const jump = only.group.rapid
      ? t("documents.asbutton.jump_to_rapid_group")
      : t("documents.asbutton.jump_to_group");
    const href = `#/external/target?groupId=${only.group.id}`;
    this.notifications.successWithLink(forwarded, undefined, jump, href);
  }

  private newMessage(message: Pick<ChatMessage, "messageType" | "content"> & Partial<ChatMessage>) {
    // The sign is a UUID without hyphens, 32 characters. It stays the same through all tries and
    // also makes up the temporary id. The fields after the spread win over whatever the caller
    // passes.
    const cmId = generateUuid().replaceAll("-", "");
    return {
      ...message,
      id: unsavedId(cmId),
      cmId,
      userId: this.user.getUserId()!,
      creationDate: Date.now(),
      systemMessage: false,
      state: "sending",
    } satisfies ChatMessage;
  }

  /** Tries once more by itself. With the same sign, the back end never has it twice. */
  private async save(groupId: string, message: ChatMessage, isSecondTry = false): Promise<void> {
    const { signInNumber } = this.user;
    // Asked again after each wait, since the person may have signed out in the meantime.
    const isOutdated = () => signInNumber !== this.user.signInNumber;
    try {
      const saved = await savedRecord(this.data.create(groupId, message), "id");
      if (isOutdated()) return;
      // Finds the row by its sign and puts the saved record in its place, with the id and time of
      // the back end.
      this.cache.messagesOf(groupId).save(message.cmId, saved);
      appEvents.emit("message:new-message-sent", { groupId, message: saved });
    } catch (error) {
      if (isOutdated()) return;
      // Set before the delay, so the failure shows at once and the row can be retried by hand.
      this.cache.messagesOf(groupId).change(message.id, { state: "error" });
      // The error is handled on both tries, because that call stands first. A true answer, as
      // without a connection, or a failed second try leaves the rest to the person.
      if (this.serverErrors.handleError(error, true) || isSecondTry) return;
      vlRemoteLogger.error("MessagesCacheService: Save new message: An error occurred", error);
      await wait(RETRY_DELAY);
      if (isOutdated()) return;
      // Somebody may have been faster, or has deleted it.
      const current = this.cache.messagesOf(groupId).find(message.id);
      // A retry by hand has set "sending", and a deleted row is not found: in both cases a second
      // request here would be one too many.
      if (current?.state === "error") await this.save(groupId, message, true);
    }
  }

  private async upload(
    groupId: string,
    { id, cmId, localFile, localFileMeta: meta }: ChatMessage,
  ): Promise<void> {
    // The sign is part of the address, so a retry uploads under the same one.
    const url = this.data.documentUploadUrl(groupId, cmId);
    const messages = this.cache.messagesOf(groupId);
    try {
      await inject(UploadService).uploadDocument(url, localFile!, { meta, hideError: true });
      // Only the state changes: the row keeps its temporary id and its local file, as no saved
      // record is put in its place here.
      messages.change(id, { state: "sent" });
    } catch {
      // Unlike `save`, there is no second try by itself. The row waits until the person retries or
      // deletes it.
      messages.change(id, { state: "error" });
    }
  }
}

/**
 * Copies only what a quote shows. A quote inside the quoted message is left out, so quotes do not
 * nest, and the id lets the list find the copy when the original changes.
 */
function quoteOf(message: Message): MessageQuote {
  const { id, userId, content, messageType } = message;
  const { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds } = message;
  const attachments = { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds };
  return { id, userId, content, messageType, ...attachments };
}
