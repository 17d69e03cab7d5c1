/*
 * Turns operations on messages into HTTP requests below one root address: ids go into the path,
 * the rest into the body or the query, and a failure reaches the caller uncaught. The lists that
 * page through a group all run through one private method, which limits the waiting time and puts
 * the answer in order. The person's own id is read from the user service at each call that needs
 * it, and nothing is kept between calls. An upload is the exception: for that, only an address is
 * built, and the caller sends the request.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { Message } from "./message";

const ROOT = BaseUrl.message;
/** In milliseconds. After a computer has slept, its old connections take questions and answer none. */
const PATIENCE = 10_000;

export type MessageAttachments = Pick<
  Message,
  "documentEmbeddedGalleryIds" | "imageEmbeddedGalleryIds"
>;

/** The calls of the message service. */
export class MessagesDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  create(groupId: string, message: Message): Promise<Message> {
    // Only the fields picked here reach the back end. Others that the message carries, such as
    // creationDate or messageType, stay behind, so a new field has to be added here and in the
    // body.
    const { userId, cmId, content, systemMessage, quote } = message;
    const { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds } = message;
    const attachments = { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds };
    const body = { userId, cmId, content, ...attachments, systemMessage, quote };
    return this.http.post(path`${ROOT}group/${groupId}`, body);
  }

  deleteMessage(groupId: string, messageId: string): Promise<unknown> {
    const me = this.user.getUserId();
    return this.http.delete(path`${ROOT}group/${groupId}/user/${me}/message/${messageId}`);
  }

  editMessage(
    groupId: string,
    messageId: string,
    content: string,
    attachments: MessageAttachments,
  ): Promise<unknown> {
    const url = path`${ROOT}group/${groupId}/message/${messageId}`;
    // The two lists of ids lie beside content in the body, in the same flat shape that create
    // sends.
    return this.http.put(url, { content, ...attachments });
  }

  /** The newest or, with an id, those after it. */
  listNew(groupId: string, fetchSize: number, fromMessageId = ""): Promise<Message[]> {
    return this.list(groupId, "new", fetchSize, fromMessageId);
  }

  listOld(groupId: string, fetchSize: number, fromMessageId: string): Promise<Message[]> {
    return this.list(groupId, "old", fetchSize, fromMessageId);
  }

  listNext(groupId: string, fetchSize: number, fromMessageId: string): Promise<Message[]> {
    return this.list(groupId, "next", fetchSize, fromMessageId);
  }

  listSurround(groupId: string, fetchSize: number, fromMessageId: string): Promise<Message[]> {
    return this.list(groupId, "surround", fetchSize, fromMessageId);
  }

  async listLatestMessagesForGroups(): Promise<Record<string, Message>> {
    const url = `${ROOT}group/latest`;
    // Keyed by group id. A group may have no entry although the type does not say so:
    // NewestEntriesService then clears what it shows.
    return (await this.http.get<{ latest: Record<string, Message> }>(url)).latest;
  }

  translateMessage(
    groupId: string,
    messageId: string,
    isoCode639_1: string,
  ): Promise<Partial<Message>> {
    const url = path`${ROOT}group/${groupId}/message/${messageId}/translation`;
    return this.http.put(url, { isoCode639_1 });
  }

  forwardMessage(
    groupId: string,
    messageId: string,
    targetGroupIds: string[],
    forwardContent: string,
  ): Promise<unknown> {
    const url = path`${ROOT}group/${groupId}/message/${messageId}/copy`;
    // One request serves all the targets; the group in the address is the one that the message
    // comes from.
    return this.http.post(url, { targetGroupIds, forwardContent });
  }

  addReactionToMessage(groupId: string, messageId: string, reactionType: string): Promise<Message> {
    const url = path`${ROOT}group/${groupId}/message/${messageId}/reaction`;
    // The person's id travels in the body here, while removal names it in the address.
    return this.http.put(url, { userId: this.user.getUserId(), reactionType });
  }

  /** Whichever it was. */
  removeReactionFromMessage(groupId: string, messageId: string): Promise<unknown> {
    const me = this.user.getUserId();
    const url = path`${ROOT}group/${groupId}/message/${messageId}/reaction/user/${me}`;
    return this.http.delete(url);
  }

  /** Where a recording goes, or the file of an important message: the back end makes a message of it. */
  documentUploadUrl(groupId: string, cmId: string): string {
    const me = this.user.getUserId();
    return path`${ROOT}group/${groupId}/user/${me}/cm/${cmId}/document`;
  }

  /** Oldest first. */
  private async list(
    groupId: string,
    which: string,
    fetchSize: number,
    fromMessageId: string,
  ): Promise<Message[]> {
    const url = path`${ROOT}group/${groupId}/${which}`;
    // Of the calls here, only these lists set a time limit of their own.
    const { messages } = await this.http.get<{ messages: Message[] }>(url, {
      params: { fromMessageId, fetchSize },
      timeout: PATIENCE,
    });
    // Ascending, so 500 stands before 1000, whichever way was asked for. NewestEntriesService
    // relies on this when it searches from the end for the last message to show.
    return messages.sort((one, other) => one.creationDate - other.creationDate);
  }
}
