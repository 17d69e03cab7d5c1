import { Change } from "./change";
import { reportOnce } from "./report-once";
import { closeVlDatabase, openVlDatabase, type StoredRecord, type StoreName } from "./vl-database";

export type Changes = ReadonlyMap<string, Change>;

interface Contents {
  /** Where a record stands in the database; nothing when its sign-in has ended. */
  keyOf(place: string): string | undefined;
  /** The record as it is to be, made from the stored one; nothing when there is to be none. */
  compose(
    place: string,
    change: Change,
    stored?: StoredRecord,
  ): Omit<StoredRecord, "key"> | undefined;
}

interface Store {
  get(key: string): Promise<StoredRecord | undefined>;
  put(record: StoredRecord): Promise<unknown>;
  delete(key: string): Promise<void>;
}

const DELAY = 100;
/** Also where a window in the background has to read them on a busy machine. */
const LATELY = 10_000;
/** Between two transactions, others have their turn. */
const MOST_AT_ONCE = 16;

/**
 * Brings changed records into one store of the database, soon after the change. Each is read, changed
 * and written in one transaction, so that what two windows change stands side by side.
 */
export class StoreWriter {
  private waiting = new Map<string, Change>();
  private underway = new Map<string, Change>();
  private written: { at: number; changes: Map<string, Change> }[] = [];
  private timer?: ReturnType<typeof setTimeout>;
  private work = Promise.resolve();
  private isStarted = false;
  /** Counts what was written. What somebody has read meanwhile may be older. */
  writes = 0;
  whenWritten?: (changes: Changes) => void;

  constructor(
    private readonly store: StoreName,
    private readonly contents: Contents,
  ) {}

  keyOf(place: string): string | undefined {
    return this.contents.keyOf(place);
  }

  /** Until then, changes wait. */
  start(): void {
    this.isStarted = true;
    if (this.waiting.size > 0) this.writeSoon();
  }

  /** The path leads to what has changed in the record. Without one, all of it has. */
  note(place: string, ...path: string[]): void {
    changeAt(this.waiting, place).add(path);
    if (this.isStarted) this.writeSoon();
  }

  /** Writes what is waiting, at once. */
  async flush(): Promise<void> {
    if (!this.isStarted) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.work = this.work.then(() => this.writeAll());
    await this.work;
  }

  /** When this window has heard that what it is writing is there. */
  settled(): Promise<void> {
    return this.work;
  }

  /** What this window has changed in a record, and the database has not got yet. */
  unwritten(place: string): Change {
    return joined(place, [this.underway, this.waiting]);
  }

  /** With what the database has got just now: other windows may not have read it yet. */
  unreadElsewhere(place: string): Change {
    const written = this.writtenLately.map(({ changes }) => changes);
    return joined(place, [...written, this.underway, this.waiting]);
  }

  /** Who has written there since, in another window, has read it and may have gone on with it. */
  forgetWritten(place: string): void {
    for (const { changes } of this.written) changes.delete(place);
  }

  private get writtenLately() {
    return this.written.filter(({ at }) => Date.now() - at < LATELY);
  }

  get unwrittenPlaces(): string[] {
    return [...new Set([...this.underway.keys(), ...this.waiting.keys()])];
  }

  private writeSoon(): void {
    this.timer ??= setTimeout(() => void this.flush(), DELAY);
  }

  private async writeAll(isSecondTry = false): Promise<void> {
    try {
      while (this.waiting.size > 0) await this.writeSome();
    } catch (error) {
      // Phones take the connection away from an app that sleeps.
      await closeVlDatabase();
      if (!isSecondTry) return this.writeAll(true);
      // It is all written with the next change.
      reportOnce("writing to the database", error);
    }
  }

  private async writeSome(): Promise<void> {
    const database = await openVlDatabase();
    const changes = [...this.waiting].slice(0, MOST_AT_ONCE);
    this.underway = new Map(changes);
    for (const [place] of changes) this.waiting.delete(place);
    try {
      const { store, done } = database.transaction(this.store, "readwrite");
      const works = changes.map(async ([place, change]) => {
        const key = this.keyOf(place);
        const stored = key && (await store.get(key));
        await put(store, key, this.contents.compose(place, change, stored || undefined));
      });
      await Promise.all([done, ...works]);
      this.writes++;
      this.written = [...this.writtenLately, { at: Date.now(), changes: new Map(changes) }];
      this.whenWritten?.(this.underway);
    } catch (error) {
      for (const [place, change] of changes) changeAt(this.waiting, place).addAll(change);
      throw error;
    } finally {
      this.underway.clear();
    }
  }
}

function joined(place: string, all: Changes[]): Change {
  const change = new Change();
  for (const changes of all) {
    const some = changes.get(place);
    if (some) change.addAll(some);
  }
  return change;
}

function changeAt(changes: Map<string, Change>, place: string): Change {
  const change = changes.get(place) ?? new Change();
  changes.set(place, change);
  return change;
}

async function put(
  store: Store,
  key: string | undefined,
  record: Omit<StoredRecord, "key"> | undefined,
): Promise<void> {
  if (!key) return;
  if (!record) return store.delete(key);
  try {
    await store.put({ key, ...record });
  } catch (error) {
    if ((error as Error).name !== "DataCloneError") throw error;
    // The database takes plain data only: where somebody put a live object into it, a copy goes.
    await store.put(JSON.parse(JSON.stringify({ key, ...record })));
  }
}
