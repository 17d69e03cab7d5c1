import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { GalleryCacheService } from "@/common/groups/gallery-cache.service";
import { inject } from "@/registry";
import type { GroupMessages } from "./group-messages";
import { type ChatMessage, type Message, pictureIdsOf } from "./message";
import { withReaction } from "./reactions";
import { deletedContent, deletedQuote, isDeleted, readSystemMessage } from "./system-message";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Somebody else has reacted to a message of the person, in the group of the live line. */
    "message:new-reaction": { groupId: string };
    "message:deleted": { groupId: string; id: string };
  }
}

/**
 * Some messages only say what has become of another one, whose id they carry. Answers whether this was
 * one of them.
 */
export function takeNews(groupId: string, messages: GroupMessages, news: Message): boolean {
  const content = readSystemMessage(news);
  const known = messages.find(news.id);
  const change = (changes: Partial<ChatMessage>) => known && messages.change(news.id, changes);
  switch (content?.type) {
    case "MESSAGE_REACTION_NEW":
    case "MESSAGE_REACTION_DELETED": {
      const emoji = content.type === "MESSAGE_REACTION_NEW" ? String(content.value) : undefined;
      change({ userReactionTypesDetails: withReaction(known, news.userId, emoji) });
      const me = inject(UserService).getUserId();
      if (emoji && known?.userId === me && news.userId !== me) {
        appEvents.emit("message:new-reaction", { groupId });
      }
      return true;
    }
    case "MESSAGE_EDITED": {
      const { content: text = "", lastEditedDate } = content;
      const { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds } = content;
      const attachments = { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds };
      change({ content: text, lastEditedDate, ...attachments });
      return true;
    }
    case "MESSAGE_DELETED":
      showDeleted(groupId, messages, news.id);
      return true;
    default:
      return false;
  }
}

/** The back end no longer has the message. Both its answer and the live line say so. */
export function showDeleted(groupId: string, messages: GroupMessages, id: string): void {
  const gallery = inject(GalleryCacheService);
  const known = messages.find(id);
  // An old one may have had pictures, too.
  if (!known) gallery.refreshGallery(groupId, true).catch(() => undefined);
  else if (!isDeleted(known)) {
    for (const pictureId of pictureIdsOf(known)) gallery.removeImage(pictureId);
    messages.change(id, DELETED);
  }
  messages.changeQuotes(id, deletedQuote);
  appEvents.emit("message:deleted", { groupId, id });
}

const DELETED: Partial<ChatMessage> = {
  systemMessage: true,
  content: deletedContent,
  state: undefined,
  quote: undefined,
  forward: undefined,
  userReactionTypesDetails: undefined,
  imageEmbeddedGalleryIds: undefined,
  documentEmbeddedGalleryIds: undefined,
};
