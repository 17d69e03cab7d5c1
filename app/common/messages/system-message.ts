import { labelled } from "@/base/language/colon";
import { escapeHtml, Markup } from "@/base/language/markup";
import { t, type TextKey, tMarkup } from "@/base/language/texts";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { Message } from "./message";

/** What stands, as JSON, in a message that the back end has written. */
interface SystemMessageContent {
  type: string;
  value?: unknown;
  /** The rest belongs to a message that was edited. */
  content?: string;
  documentEmbeddedGalleryIds?: string[];
  imageEmbeddedGalleryIds?: string[];
  lastEditedDate?: number;
}

interface EventValue {
  id: string;
  name: string;
  lastModifiedBy: string;
  fromVote?: boolean;
  openVote?: boolean;
  personalNote?: string;
}

const DELETED = "MESSAGE_DELETED";

export function readSystemMessage({ content }: Pick<Message, "content">) {
  try {
    const read: unknown = JSON.parse(content);
    return read && typeof read === "object" ? (read as SystemMessageContent) : undefined;
  } catch {
    return undefined;
  }
}

export const isDeleted = (message: Pick<Message, "content" | "systemMessage">): boolean =>
  message.systemMessage && readSystemMessage(message)?.type === DELETED;

/** A quote keeps what the quoted message has become. */
export const isDeletedQuote = (quote: Pick<Message, "content">): boolean =>
  readSystemMessage(quote)?.type === DELETED;

export const deletedContent = JSON.stringify({ type: DELETED });

/** What remains of a deleted message where others quote it. */
export const deletedQuote = { content: deletedContent, messageType: "TEXT" } as const;

/** The texts of events, some of which began as polls. */
const EVENTS: Record<string, (value: Partial<EventValue>) => string> = {
  EVENT_NEW: () => "event_poll_new",
  EVENT_UPDATED_VOTE: () => "event_poll_updated",
  EVENT_UPDATED_FINALIZED: () => "event_updated",
  EVENT_FINALIZED: ({ fromVote }) => (fromVote ? "event_finalized" : "event_new"),
  EVENT_CANCELED: ({ openVote }) => (openVote ? "event_poll_canceled" : "event_canceled"),
  EVENT_DELETED: ({ openVote }) =>
    openVote ? "event_poll_canceled_and_deleted" : "event_canceled_and_deleted",
};

const textOf = (name: string) => t(`messages.system_message.text.${name}` as TextKey);

/** Whether a message is for people: others only tell the app what has changed. */
export function isShown(message: Pick<Message, "content" | "systemMessage">): boolean {
  if (!message.systemMessage) return true;
  const { type = "" } = readSystemMessage(message) ?? {};
  return !type || type in EVENTS || type === "GROUP_TRASHED" || type === DELETED;
}

/** Who has caused it: the message begins with that name. */
export function causeOf(message: Message): string | undefined {
  if (!message.systemMessage || isDeleted(message)) return message.userId;
  const value = readSystemMessage(message)?.value as Partial<EventValue> | undefined;
  return value?.lastModifiedBy ?? message.userId;
}

/** What it says, after the name of who has caused it. The event is a link with the action "showEvent". */
export function describeSystemMessage(message: Message): Markup {
  const content = readSystemMessage(message);
  if (content?.type === DELETED) return new Markup(escapeHtml(textOf("message_deleted")));
  if (content?.type === "GROUP_TRASHED") return new Markup(escapeHtml(textOf("group_trashed")));
  const value = content?.value as Partial<EventValue> | undefined;
  const text = content && EVENTS[content.type];
  if (!text || !value?.name) return new Markup(escapeHtml(textOf("cannot_be_parsed_error")));
  const name = tMarkup("common.text.quoted", { text: value.name }).html;
  const id = content.type === "EVENT_DELETED" ? "" : (value.id ?? "");
  const event = id
    ? `<a href="#" data-action="showEvent" data-ids="${escapeHtml(id)}">${name}</a>`
    : `<b>${name}</b>`;
  const note = value.personalNote
    ? `<blockquote>${escapeHtml(value.personalNote)}</blockquote>`
    : "";
  return new Markup(escapeHtml(textOf(text(value))).replace("|EVENT|", () => event) + note);
}

/** The same without mark-up, for titles and whoever listens. */
export function systemMessageInWords(message: Message): string {
  const parts = describeSystemMessage(message).html.split("<blockquote>");
  const [text = "", note] = parts.map((part) => getTextWithoutHtmlTags(part).trim());
  return note ? labelled(text, note) : text;
}
