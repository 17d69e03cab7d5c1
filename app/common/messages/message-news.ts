import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { GalleryCacheService } from "@/common/groups/gallery-cache.service";
import { inject } from "@/registry";
import type { GroupMessages } from "./group-messages";
import { type ChatMessage, fileIdsOf, type Message } from "./message";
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
      const changes = { content: text, lastEditedDate, ...attachments };
      showEdited(groupId, messages, news.id, changes);
      return true;
    }
    case "MESSAGE_DELETED":
      showDeleted(groupId, messages, news.id);
      return true;
    default:
      return false;
  }
}

/** Files that were taken out are gone. Both the back end's answer and the live line say so. */
export function showEdited(
  groupId: string,
  messages: GroupMessages,
  id: string,
  changes: Partial<ChatMessage>,
): void {
  const known = messages.find(id);
  if (!known) return loadFilesAnew(groupId);
  const left = fileIdsOf({ ...known, ...changes });
  forgetFiles(fileIdsOf(known).filter((fileId) => !left.includes(fileId)));
  messages.change(id, changes);
}

/** The back end no longer has the message, nor its files. Both its answer and the live line say so. */
export function showDeleted(groupId: string, messages: GroupMessages, id: string): void {
  const known = messages.find(id);
  if (!known) loadFilesAnew(groupId);
  else if (!isDeleted(known)) {
    forgetFiles(fileIdsOf(known));
    messages.change(id, DELETED);
  }
  messages.changeQuotes(id, deletedQuote);
  appEvents.emit("message:deleted", { groupId, id });
}

function forgetFiles(ids: readonly string[]): void {
  const gallery = inject(GalleryCacheService);
  for (const id of ids) gallery.removeImage(id);
  inject(DocumentCacheService).forget(ids);
}

/** Of an old message, nobody knows here which files it had. */
function loadFilesAnew(groupId: string): void {
  const loads = [
    inject(GalleryCacheService).refreshGallery(groupId, true),
    inject(DocumentCacheService).refreshAllDocuments(true),
  ];
  for (const load of loads) load.catch(() => undefined);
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
