/*
 * Keeps the messages of a world in memory, one list for each group, and tells listeners what
 * happens to them. When the store is made, it fills the lists with prepared chats without telling
 * anybody. After that, write appends, change swaps a message for an altered copy, and news of
 * changes travels as system messages that are told but not stored. Whatever enters a list goes
 * through add, which first has the message's files held.
 */
import { randomUUID } from "node:crypto";
import { fileIdsOf, type Message, type MessageQuote } from "../../app/common/messages/message";
import { withReaction } from "../../app/common/messages/reactions";
import { documentsOf } from "../document/documents";
import { groupsOf } from "../group/groups";
import { galleriesOf } from "../image/galleries";
import { languageScoreOf } from "../language-score";
import { ofWorld } from "../of-world";
import { restrictionTo } from "../user/restrictions";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { type FirstMessage, firstMessages } from "./first-messages";
import { manyMessages } from "./many-messages";

const MINUTE = 60_000;
/** Everybody in the company is in it. */
const BUSY_GROUP = "Christmas party 2026";

export const messagesOf = ofWorld((world) => new Messages(world));

type Listener = (groupId: string, message: Message) => void;

/** What people have written in groups and chats, oldest first, and who hears of it. */
class Messages {
  private readonly byGroup = new Map<string, Message[]>();
  private readonly listeners = new Set<Listener>();
  /**
   * Runs through all groups, so an id is unique in its world. News from announce takes a number
   * too, which leaves gaps in the lists.
   */
  private count = 0;

  constructor(private readonly world: World) {
    for (const [name, lines] of Object.entries(firstMessages)) {
      // Chats go by the names of their people.
      const members = /^[a-z]/.test(name) ? restrictionTo(world, name).userIds : [];
      // A chat such as “anna, tom” begins with a small letter and is looked up with its members;
      // for other names their list is empty.
      const group = groupsOf(world).named(name, members);
      if (!group) continue;
      // Must come before the prepared lines to keep the list oldest first. The numbers after “> ”
      // count from the start of the list, so the lines of this group cannot use them once it is
      // filled.
      if (name === BUSY_GROUP) this.fill(group.id, world.wish.messages);
      lines.forEach((line) => this.addFirst(group.id, line));
    }
    if (world.wish.groups > 0) this.writeEverywhere(world.named("anna"));
  }

  of(groupId: string): Message[] {
    // The list itself is handed out, not a copy. A new one is stored at once, so what add pushes
    // into it stays.
    const messages = this.byGroup.get(groupId) ?? [];
    this.byGroup.set(groupId, messages);
    return messages;
  }

  find(groupId: string, id: string): Message | undefined {
    return this.of(groupId).find((message) => message.id === id);
  }

  /** The same sign means the same message, however often it arrives. */
  write(groupId: string, author: DemoUser, message: Partial<Message>): Message {
    // Searched in this group only. A message that comes without a cmId is written each time.
    const known = message.cmId && this.of(groupId).find(({ cmId }) => cmId === message.cmId);
    if (known) return known;
    const written = this.add(groupId, author.id, Date.now(), message);
    groupsOf(this.world).showToAll(groupId);
    // Told last, so a listener that reads the list already finds the message.
    this.tell(groupId, written);
    return written;
  }

  change(groupId: string, id: string, changes: Partial<Message>): Message | undefined {
    const messages = this.of(groupId);
    const index = messages.findIndex((message) => message.id === id);
    if (index < 0) return undefined;
    // A new object, so whoever still holds the former message sees it unchanged and can compare
    // the two.
    messages[index] = { ...messages[index]!, ...changes };
    return messages[index];
  }

  /** Without an emoji, the person takes back what was given. */
  react(groupId: string, id: string, { id: userId }: DemoUser, emoji?: string): Message {
    // The caller must have made sure that the message exists.
    const message = this.find(groupId, id)!;
    const type = emoji ? "MESSAGE_REACTION_NEW" : "MESSAGE_REACTION_DELETED";
    // JSON leaves out an undefined value, so a reaction taken back is told by its type alone.
    this.tellOf(message, groupId, userId, { type, value: emoji });
    const userReactionTypesDetails = withReaction(message, userId, emoji);
    return this.change(groupId, id, { userReactionTypesDetails })!;
  }

  /** For news of the group itself, which no list of messages holds. */
  announce(groupId: string, userId: string, content: object): void {
    const news = { systemMessage: true, content: JSON.stringify(content), cmId: "" };
    this.tell(groupId, this.make(userId, Date.now(), news));
  }

  /** News about a message carries its id, and who has changed it. */
  tellOf(message: Message, groupId: string, userId: string, content: object): void {
    const news = { ...message, userId, systemMessage: true, content: JSON.stringify(content) };
    this.tell(groupId, { ...news, cmId: "" });
  }

  listen(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private tell(groupId: string, message: Message): void {
    // Listeners run one after the other within the call that writes, so slow work belongs in a
    // timer, as with the colleagues' answers.
    for (const listener of this.listeners) listener(groupId, message);
  }

  private add(
    groupId: string,
    userId: string,
    creationDate: number,
    message: Partial<Message>,
  ): Message {
    const added = this.make(userId, creationDate, message);
    const fileIds = fileIdsOf(added);
    galleriesOf(this.world).hold(fileIds);
    documentsOf(this.world).hold(fileIds);
    this.of(groupId).push(added);
    return added;
  }

  private make(userId: string, creationDate: number, message: Partial<Message>): Message {
    // The order decides: the message can replace what stands before the spread, but not what
    // stands after it. A body with an id or userId of its own still gets the next number and the
    // author passed in.
    return {
      cmId: randomUUID().replaceAll("-", ""),
      messageType: "TEXT",
      systemMessage: false,
      content: "",
      documentEmbeddedGalleryIds: [],
      imageEmbeddedGalleryIds: [],
      ...message,
      languageScore: languageScoreOf(message.content),
      id: `m${++this.count}`,
      userId,
      creationDate,
    };
  }

  /** No group of the person stays without a word. */
  private writeEverywhere(person: DemoUser): void {
    // Leaves out voice messages and events, which begin with ( or { and are no ordinary words.
    const texts = Object.values(firstMessages).flatMap((lines) =>
      lines.flatMap(({ text }) => (/^[({]/.test(text) ? [] : text)),
    );
    const silent = groupsOf(this.world)
      .of(person)
      .filter(({ id }) => this.of(id).length === 0);
    // The first silent group gets a message from 47 minutes ago, the second one from 94, and the
    // texts start over when they run out.
    silent.forEach(({ id, createdBy }, index) => {
      const content = `<p>${texts[index % texts.length]}</p>`;
      this.add(id, createdBy, Date.now() - (index + 1) * 47 * MINUTE, { content });
    });
  }

  private fill(groupId: string, count: number): void {
    const authors = groupsOf(this.world).membersOf(groupId).slice(0, 40);
    for (const { minutesAgo, author, text } of manyMessages(count, authors)) {
      const content = `<p>${text}</p>`;
      this.add(groupId, author, Date.now() - minutesAgo * MINUTE, { content });
    }
  }

  private addFirst(
    groupId: string,
    { minutesAgo, author, text, answers, attachment, pictures, reactions }: FirstMessage,
  ): void {
    const writer = this.world.named(author);
    const fileNamed = (name?: string) =>
      name && documentsOf(this.world).named(`group/${groupId}`, name)?.record.galleryId;
    const voice = /^\(voice\) (.*)/.exec(text)?.[1];
    const isSystem = text.startsWith("{");
    // The prepared text knows people by name only, so "lastModifiedBy":"kwame" gets his id in
    // place of the name.
    const content = isSystem
      ? text.replace(`"lastModifiedBy":"${author}"`, `"lastModifiedBy":"${writer.id}"`)
      : `<p>${text}</p>`;
    const file = fileNamed(attachment);
    const time = Date.now() - minutesAgo * MINUTE;
    const gallery = galleriesOf(this.world);
    // For the quote, answers counts from 1, so 16 is index 15. The answered message must already
    // be in the list, which is why the lines are added in their order.
    this.add(groupId, writer.id, time, {
      messageType: voice ? "VOICE" : "TEXT",
      systemMessage: isSystem,
      content: (voice && fileNamed(voice)) || content,
      documentEmbeddedGalleryIds: file ? [file] : [],
      imageEmbeddedGalleryIds: pictures.map(
        (name) => gallery.addFirst(name, groupId, writer.id, time).galleryId,
      ),
      quote: answers ? quoteOf(this.of(groupId)[answers - 1]!) : undefined,
      userReactionTypesDetails: Object.fromEntries(
        reactions.map(([emoji, names]) => [
          emoji,
          names.map((name) => ({ userId: this.world.named(name).id })),
        ]),
      ),
    });
  }
}

/**
 * Takes the fields as they are now. Later changes to the message do not reach the quote, so
 * deleting a message has to update its quotes separately.
 */
function quoteOf(message: Message): MessageQuote {
  const { id, userId, content, messageType } = message;
  const { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds } = message;
  return { id, userId, content, messageType, documentEmbeddedGalleryIds, imageEmbeddedGalleryIds };
}
