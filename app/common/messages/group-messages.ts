import { shallowReactive } from "vue";
import { type ChatMessage, isUnsaved, type Message, type MessageQuote } from "./message";
import { isShown } from "./system-message";

/** Where the messages of one group come from, oldest first. */
export interface MessageSource {
  newest(count: number): Promise<Message[]>;
  before(id: string, count: number): Promise<Message[]>;
  after(id: string, count: number): Promise<Message[]>;
  around(id: string, count: number): Promise<Message[]>;
}

export type MessagesStatus =
  "messages_loading" | "messages_loaded" | "messages_refreshing" | "messages_loading_error";

/** More rows at once take longer than a frame on slow phones. */
const PAGE = 25;
/** So many stand in the page at most. Farther ones are asked for again. */
const MOST = 300;
/** So long it is said that a message has arrived, in milliseconds. */
const SENT_SHOWN = 2000;
const WITHOUT_FILE = { localFile: undefined, localFileMeta: undefined };

/** One unbroken stretch of a group's messages: the part that its page shows. */
export class GroupMessages {
  /** Also those that nobody sees: the next page begins where this one ends. */
  messages: readonly ChatMessage[] = [];
  hasOlder = true;
  hasNewer = false;
  status?: MessagesStatus;
  /** The reader is at the newest message, and stays with whatever comes. */
  isFollowing = true;
  /** What has come while the reader was elsewhere. */
  unseen = 0;
  /** Of those that the person had not seen when the group was opened, and of unseen ones since. */
  newIds: readonly string[] = [];
  isLoading = false;
  /** Up to there nothing is missing. What came over the live line after a failed load may have a gap before it. */
  private completeUntil = 0;
  private isComplete = false;

  constructor(private readonly source: MessageSource) {
    return shallowReactive(this) as this;
  }

  /** Begins with what was stored. */
  restore(stored: readonly ChatMessage[], hasOlder: boolean): void {
    this.messages = stored;
    this.hasOlder = hasOlder;
    this.completeUntil = stored.findLast((message) => !isUnsaved(message))?.creationDate ?? 0;
  }

  get shown(): ChatMessage[] {
    return this.messages.filter(isShown);
  }

  /** Where the reader goes on. A message with a file is known by that file, too. */
  get firstNewId(): string | undefined {
    if (this.newIds.length === 0) return undefined;
    const isNew = ({ id, content }: Message) =>
      this.newIds.includes(id) || this.newIds.includes(content);
    return this.shown.find(isNew)?.id;
  }

  /** Learns what the group's newest messages are now: new ones, changed ones, and whether some are missing. */
  async refresh(): Promise<void> {
    this.status = this.messages.length > 0 ? "messages_refreshing" : "messages_loading";
    this.isComplete = false;
    try {
      const page = await this.source.newest(PAGE);
      if (!this.hasNewer) this.takeNewest(page);
      this.status = "messages_loaded";
    } catch (error) {
      this.status = "messages_loading_error";
      throw error;
    }
  }

  async showNewest(): Promise<void> {
    const page = await this.source.newest(PAGE);
    const unsaved = this.messages.filter(isUnsaved);
    this.messages = [...page, ...unsaved];
    this.hasOlder = page.length === PAGE;
    this.hasNewer = false;
    this.isComplete = true;
  }

  async showAround(id: string): Promise<void> {
    this.messages = await this.source.around(id, PAGE);
    this.hasOlder = true;
    this.hasNewer = true;
  }

  /** `rest` ends when the page may be put in. */
  async loadOlder(rest?: () => Promise<void>): Promise<void> {
    const first = this.messages[0];
    if (!first || isUnsaved(first) || !this.hasOlder) return;
    await this.load(async () => {
      const page = await this.source.before(first.id, PAGE);
      await rest?.();
      if (this.messages[0]?.id !== first.id) return;
      const all = [...page, ...this.messages];
      this.hasOlder = page.length === PAGE;
      this.hasNewer ||= all.length > MOST;
      this.messages = all.slice(0, MOST);
    });
  }

  async loadNewer(): Promise<void> {
    const last = this.messages.findLast((message) => !isUnsaved(message));
    if (!last || !this.hasNewer) return;
    await this.load(async () => {
      const page = await this.source.after(last.id, PAGE);
      if (!this.messages.includes(last)) return;
      this.hasNewer = page.length === PAGE;
      this.append(page);
    });
    // What has come meanwhile is not in there.
    if (!this.hasNewer) await this.refresh();
  }

  /** Takes a message that has come just now, or that the person has written. */
  receive(message: ChatMessage): void {
    const isUnseen = !this.isFollowing || document.hidden;
    if (isUnseen && !isUnsaved(message) && !this.firstNewId) this.newIds = [message.id];
    if (!this.isFollowing) {
      this.unseen++;
      // No room without dropping what the reader looks at: it is asked for again on the way down.
      this.hasNewer ||= this.messages.length >= MOST;
    }
    if (!isUnsaved(message)) this.noteArrival(message);
    if (!this.hasNewer || isUnsaved(message)) this.append([message]);
  }

  find(id: string): ChatMessage | undefined {
    return this.messages.find((message) => message.id === id);
  }

  /** The one that this device has sent under that sign, saved or not. */
  findSent(cmId?: string): ChatMessage | undefined {
    // What the back end writes itself has no sign.
    return cmId ? this.messages.find((message) => message.cmId === cmId) : undefined;
  }

  change(id: string, changes: Partial<ChatMessage>): void {
    this.messages = this.messages.map((message) =>
      message.id === id ? { ...message, ...changes } : message,
    );
  }

  /** What is known of a message, also where others quote it. */
  changeQuotes(id: string, changes: Partial<MessageQuote>): void {
    this.messages = this.messages.map((message) =>
      message.quote?.id === id ? { ...message, quote: { ...message.quote, ...changes } } : message,
    );
  }

  /** The back end has a message that was on its way. It takes the place that its time gives it. */
  save(cmId: string, saved: Message): void {
    const sent = this.findSent(cmId);
    if (!sent) return;
    const message: ChatMessage = { ...sent, ...saved, state: "sent", ...WITHOUT_FILE };
    const others = this.messages.filter((other) => other !== sent && other.id !== saved.id);
    this.messages = inOrder([...others, message]);
    this.noteArrival(saved);
    setTimeout(() => {
      // Meanwhile it may be on its way out.
      if (this.find(saved.id)?.state === "sent") this.change(saved.id, { state: undefined });
    }, SENT_SHOWN);
  }

  remove(id: string): void {
    this.messages = this.messages.filter((message) => message.id !== id);
  }

  private noteArrival({ creationDate }: Message): void {
    if (this.isComplete) this.completeUntil = Math.max(this.completeUntil, creationDate);
  }

  private takeNewest(page: Message[]): void {
    const [first, last] = [page[0], page.at(-1)];
    const saved = this.messages.filter((message) => !isUnsaved(message));
    const isGap = page.length === PAGE && this.completeUntil < first!.creationDate;
    const ids = new Set(page.map(({ id }) => id));
    // What is older than the answer or has come after it was made stays. What it should hold is gone.
    const kept = saved.filter(
      ({ id, creationDate }) =>
        !ids.has(id) &&
        !isGap &&
        (!first || creationDate <= first.creationDate || creationDate >= last!.creationDate),
    );
    const signs = new Set(page.map(({ cmId }) => cmId));
    const unsaved = this.messages.filter(
      (message) => isUnsaved(message) && !signs.has(message.cmId),
    );
    if (isGap || saved.length === 0) this.hasOlder = page.length === PAGE;
    this.messages = inOrder([...kept, ...page, ...unsaved]);
    this.isComplete = true;
    if (last) this.noteArrival(last);
  }

  private append(page: readonly ChatMessage[]): void {
    const all = [...this.messages, ...page];
    const isFull = all.length > MOST;
    this.hasOlder ||= isFull;
    // A whole page goes at once: dropping a row for each that comes would lay out everything each time.
    this.messages = isFull ? all.slice(PAGE - MOST) : all;
  }

  private async load(work: () => Promise<void>): Promise<void> {
    if (this.isLoading) return;
    this.isLoading = true;
    try {
      await work();
    } finally {
      this.isLoading = false;
    }
  }
}

/** Those that nobody else has yet stand at the end, whatever the clock of this device says. */
function inOrder(messages: ChatMessage[]): ChatMessage[] {
  const saved = messages.filter((message) => !isUnsaved(message));
  return [
    ...saved.sort((one, other) => one.creationDate - other.creationDate),
    ...messages.filter(isUnsaved),
  ];
}
