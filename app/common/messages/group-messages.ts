import { shallowReactive } from "vue";
import { isEqual } from "@/base/utils/is-equal";
import { untilDrawn } from "@/base/utils/until-drawn";
import { type ChatMessage, isUnsaved, type Message, type MessageQuote } from "./message";
import { isShown } from "./system-message";

/** Where the messages of one group come from, oldest first. */
export interface MessageSource {
  newest(count: number): Promise<Message[]>;
  before(id: string, count: number): Promise<Message[]>;
  after(id: string, count: number): Promise<Message[]>;
  around(id: string, count: number): Promise<Message[]>;
}

type MessagesStatus =
  "messages_loading" | "messages_loaded" | "messages_refreshing" | "messages_loading_error";

/** More rows at once take longer than a frame on slow phones. */
export const PAGE = 25;
/** So many stand in the page at most. Farther ones are asked for again. */
const MOST = 150;
/** So long it is said that a message has arrived, in milliseconds. */
const SENT_SHOWN = 2000;
const WITHOUT_FILE = { localFile: undefined, localFileMeta: undefined };

/** One unbroken stretch of a group's messages: the part that its page shows. */
export class GroupMessages {
  /**
   * Also those that nobody sees: the next page begins where this one ends. What nobody else has yet stands at
   * the end, whatever the clock of this device says.
   */
  messages: readonly ChatMessage[] = [];
  hasOlder = true;
  hasNewer = false;
  status?: MessagesStatus;
  /** The reader is at the newest message, and stays with whatever comes. */
  isFollowing = true;
  /** The reader looks elsewhere or has no line, until all is known that was written meanwhile. */
  isAway = false;
  /** What has come while the reader was elsewhere. */
  unseen = 0;
  /** Of those that the person had not seen when the group was opened, and of unseen ones since. */
  newIds: readonly string[] = [];
  isLoading = false;
  /** Up to there nothing is missing. What came over the live line after a failed load may have a gap before it. */
  completeUntil = 0;
  private isComplete = false;
  /** How often the newest ones were asked for, and which of these questions was answered last. */
  private asked = 0;
  private answered = 0;
  /** After which question the reader has looked away. */
  private leftAfter = 0;
  /** By message: after which question it was changed here. */
  private readonly changedAfter = new Map<string, number>();

  constructor(private readonly source: MessageSource) {
    return shallowReactive(this) as this;
  }

  /** Begins with the newest messages, as far as they are known. */
  restore(
    known: readonly ChatMessage[],
    hasOlder: boolean,
    completeUntil = known.at(-1)?.creationDate ?? 0,
  ): void {
    this.show(known.slice(-PAGE));
    this.hasOlder = hasOlder || known.length > PAGE;
    this.hasNewer = false;
    this.isFollowing = true;
    this.unseen = 0;
    this.completeUntil = completeUntil;
  }

  get shown(): ChatMessage[] {
    return this.messages.filter(isShown);
  }

  /** Where the reader goes on. A message with a file is known by that file, too. */
  get firstNewId(): string | undefined {
    if (this.newIds.length === 0) return undefined;
    const isNew = ({ id, content }: Message) =>
      this.newIds.includes(id) || this.newIds.includes(content);
    return this.messages.find((message) => isNew(message) && isShown(message))?.id;
  }

  /** Those that the back end has. */
  get saved(): ChatMessage[] {
    return this.messages.filter((message) => !isUnsaved(message));
  }

  /**
   * Learns what the group's newest messages are now: new ones, changed ones, and whether some are missing.
   * Before they show, `onMissed` hears of those that came unnoticed.
   */
  async refresh(onMissed?: (missed: readonly Message[]) => void): Promise<void> {
    const asked = ++this.asked;
    this.status = this.messages.length > 0 ? "messages_refreshing" : "messages_loading";
    this.isComplete = false;
    try {
      const page = await this.source.newest(PAGE);
      // A later question may have its answer already.
      if (asked < this.answered) return;
      if (!this.hasNewer) this.takeNewest(page, asked, onMissed);
      this.status = "messages_loaded";
      await this.refreshOlder(page, asked);
      // What was asked before the reader left says nothing of the time since.
      if (asked > this.leftAfter) this.isAway = document.hidden;
    } catch (error) {
      if (asked === this.asked) this.status = "messages_loading_error";
      throw error;
    }
  }

  /** Some of what is shown above the newest page may be gone or changed, too. */
  private async refreshOlder(newest: readonly Message[], asked: number): Promise<void> {
    let [next] = newest;
    while (next && !this.hasNewer) {
      const { id, creationDate: end } = next;
      const isAbove = (message: Message) => message.creationDate < end;
      if (!this.saved.some(isAbove)) return;
      const page = await this.source.before(id, PAGE);
      // The reader may look at another stretch by now.
      if (asked !== this.asked || this.hasNewer) return;
      const start = page.length === PAGE ? page[0]!.creationDate : 0;
      const top = this.saved[0]?.creationDate ?? end;
      const ids = new Set(page.map((message) => message.id));
      const kept = this.saved.filter(
        (message) => !ids.has(message.id) && !(isAbove(message) && message.creationDate > start),
      );
      const present = page.filter(({ creationDate }) => creationDate >= top);
      this.show(inOrder([...present.map((message) => this.latestOf(message, asked)), ...kept]));
      next = page.length === PAGE ? page[0] : undefined;
    }
  }

  /** Whoever was at the newest message has read all, and goes on from there when they come back. */
  lookAway(): void {
    if (this.isFollowing) this.newIds = [];
    this.isAway = true;
    this.leftAfter = this.asked;
  }

  async showNewest(): Promise<void> {
    const asked = ++this.asked;
    const page = await this.source.newest(PAGE);
    // What is shown is no part of it.
    this.completeUntil = 0;
    this.hasNewer = false;
    this.isFollowing = true;
    this.takeNewest(page, asked);
  }

  /** Answers whether there is such a message. */
  async showAround(id: string): Promise<boolean> {
    const page = await this.source.around(id, PAGE);
    if (!page.some((message) => message.id === id)) return false;
    this.show(page);
    this.hasOlder = true;
    this.hasNewer = true;
    return true;
  }

  /** `prepare` ends when the page may be put in. */
  async loadOlder(prepare?: (page: readonly ChatMessage[]) => Promise<void>): Promise<void> {
    const [first] = this.saved;
    if (!first || !this.hasOlder) return;
    await this.load(async () => {
      const page = await this.source.before(first.id, PAGE);
      // To read the answer is work enough for one frame.
      await untilDrawn();
      if (this.saved[0]?.id !== first.id) return;
      const room = MOST - page.length;
      if (this.saved.length > room) {
        this.hasNewer = true;
        this.show(this.saved.slice(0, room));
      }
      await prepare?.(page);
      if (this.saved[0]?.id !== first.id) return;
      this.hasOlder = page.length === PAGE;
      this.show([...page, ...this.saved]);
    });
  }

  async loadNewer(): Promise<void> {
    const last = this.saved.at(-1);
    if (!last || !this.hasNewer) return;
    await this.load(async () => {
      const page = await this.source.after(last.id, PAGE);
      if (this.saved.at(-1)?.id !== last.id) return;
      this.hasNewer = page.length === PAGE;
      this.completeUntil = (page.at(-1) ?? last).creationDate;
      this.append(page);
    });
    // What has come meanwhile is not in there.
    if (!this.hasNewer) await this.refresh();
  }

  /** Takes a message that has come just now, or that the person has written here or elsewhere. */
  receive(message: ChatMessage, isOwn = isUnsaved(message)): void {
    if (isUnsaved(message)) {
      this.messages = [...this.messages, message];
      return;
    }
    const isUnseen = !this.isFollowing || this.isAway;
    if (isUnseen && !isOwn && !this.firstNewId) this.newIds = [message.id];
    if (!this.isFollowing) {
      this.unseen++;
      // No room without dropping what the reader looks at: it is asked for again on the way down.
      this.hasNewer ||= this.messages.length >= MOST;
    }
    this.noteArrival(message);
    if (!this.hasNewer) this.append([message]);
  }

  /** Takes what was to be sent before this window was opened, or in another one. */
  addUnsaved(unsaved: readonly ChatMessage[]): void {
    const missing = unsaved.filter(({ cmId }) => !this.findSent(cmId));
    if (missing.length > 0) this.messages = [...this.messages, ...missing];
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
    this.update(
      (message) => message.id === id,
      () => changes,
    );
  }

  /** What is known of a message, also where others quote it. */
  changeQuotes(id: string, changes: Partial<MessageQuote>): void {
    this.update(
      ({ quote }) => quote?.id === id,
      ({ quote }) => ({ quote: { ...quote!, ...changes } }),
    );
  }

  /** The back end has a message that was on its way. It takes the place that its time gives it. */
  save(cmId: string, saved: Message): void {
    const sent = this.findSent(cmId);
    if (!sent) return;
    const others = this.saved.filter((other) => other !== sent && other.id !== saved.id);
    // Others are missing before it: it stays below until they are there.
    if (this.hasNewer && saved.creationDate > (others.at(-1)?.creationDate ?? 0)) {
      return this.change(sent.id, { state: "sent" });
    }
    this.show(inOrder([...others, { ...sent, ...saved, state: "sent", ...WITHOUT_FILE }]));
    setTimeout(() => {
      // Meanwhile it may be on its way out.
      if (this.find(saved.id)?.state === "sent") this.change(saved.id, { state: undefined });
    }, SENT_SHOWN);
  }

  remove(id: string): void {
    this.messages = this.messages.filter((message) => message.id !== id);
  }

  /** The live line leaves nothing out that was written before. */
  noteArrival({ creationDate }: Message): void {
    if (this.isComplete) this.completeUntil = Math.max(this.completeUntil, creationDate);
  }

  private takeNewest(
    answer: Message[],
    asked: number,
    onMissed?: (missed: readonly Message[]) => void,
  ): void {
    const page = answer.map((message) => this.latestOf(message, asked));
    this.answered = asked;
    const [first, last] = [page[0], page.at(-1)];
    const isGap = page.length === PAGE && this.completeUntil < first!.creationDate;
    if (isGap && !this.isFollowing) {
      // The reader stays where he is, and finds what was missed on the way down.
      this.hasNewer = true;
      this.show(this.saved.filter(({ creationDate }) => creationDate <= this.completeUntil));
      return;
    }
    const isMissed = ({ id, creationDate }: Message) =>
      creationDate > this.completeUntil && !this.find(id);
    onMissed?.(page.filter(isMissed));
    const { saved } = this;
    const ids = new Set(page.map(({ id }) => id));
    // What is older than the answer or has come after it was made stays. What it should hold is gone.
    const kept = saved.filter(({ id, creationDate }) => {
      if (ids.has(id)) return false;
      if (!last || creationDate >= last.creationDate) return true;
      return !isGap && creationDate <= first!.creationDate;
    });
    if (isGap || saved.length === 0) this.hasOlder = page.length === PAGE;
    const all = inOrder([...kept, ...page]);
    this.show(all);
    this.isComplete = true;
    this.completeUntil = all.at(-1)?.creationDate ?? 0;
  }

  /** The same object where nothing is new: its row is not drawn again. */
  private latestOf(message: Message, asked: number): ChatMessage {
    const known = this.find(message.id);
    if (!known) return message;
    const isChangedSince = (this.changedAfter.get(message.id) ?? 0) >= asked;
    return isChangedSince || isEqual({ ...message, state: known.state }, known) ? known : message;
  }

  private update(
    isMeant: (message: ChatMessage) => boolean,
    changesOf: (message: ChatMessage) => Partial<ChatMessage>,
  ): void {
    this.messages = this.messages.map((message) => {
      if (!isMeant(message)) return message;
      this.changedAfter.set(message.id, this.asked);
      return { ...message, ...changesOf(message) };
    });
  }

  private append(page: readonly ChatMessage[]): void {
    const all = inOrder([...this.saved, ...page]);
    const isFull = all.length > MOST;
    this.hasOlder ||= isFull;
    // A whole page goes at once: dropping a row for each that comes would lay out everything each time.
    this.show(isFull ? all.slice(PAGE - MOST) : all);
  }

  /** Another stretch. Nothing that is still to be sent goes with the one before. */
  private show(stretch: readonly ChatMessage[]): void {
    const signs = new Set(stretch.map(({ cmId }) => cmId));
    const unsaved = this.messages.filter(
      (message) => isUnsaved(message) && !signs.has(message.cmId),
    );
    this.messages = [...stretch, ...unsaved];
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

/** Messages may overtake each other on the way to this device. */
const inOrder = (messages: ChatMessage[]): ChatMessage[] =>
  messages.sort((one, other) => one.creationDate - other.creationDate);
