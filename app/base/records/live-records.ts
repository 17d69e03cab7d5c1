import { cachedMap, plain, type StoredMap } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";

/**
 * The stored records of a cache, one live object an id: answers of the back end change it in place, and
 * whoever shows it follows. Where the app adds to a record, the object is a wrapper around it:
 *
 *     new LiveRecords<Tag>("taskTags")
 *     new LiveRecords<User, UserWrapper>("userWrapperMap", "user", (wrapper) => derive(wrapper))
 *
 * Answers overtake each other, and the person goes on working meanwhile. So each question has its
 * moment, and an answer changes nothing that is known since a later one.
 */
export class LiveRecords<R extends { id: string }, T extends object = R> {
  private moment = 0;
  /** Since when the app knows what it knows of an id, also that there is no such record any more. */
  private readonly knownSince = new Map<string, number>();
  private allKnownSince = 0;
  private changedAt = 0;
  private readonly stored: StoredMap<T>;

  constructor(
    private readonly storageName: string,
    /** Where a wrapper holds its record. */
    private readonly field?: keyof T,
    /** Is called with every object whose record is new or has changed. */
    private readonly onChange?: (item: T) => void,
  ) {
    this.stored = cachedMap(storageName, (item, id) => {
      const record = (field ? item?.[field] : item) as R | undefined;
      return record?.id === id;
    });
  }

  get all(): Record<string, T> {
    return this.stored.items;
  }

  /** Answers the moment of a question, which `merge` wants to know. */
  ask(): number {
    return ++this.moment;
  }

  /**
   * Takes over an answer. What it was to hold and does not is removed, and answered. Without `about`
   * that is every record; an answer that holds only changes names there what is gone.
   */
  merge(records: readonly R[], asked: number, about?: readonly string[]): T[] {
    // Some networks answer with success, and with nothing.
    if (!Array.isArray(records) || !records.every((record) => record?.id)) {
      throw new Error(`The answer holds no ${this.storageName}`);
    }
    // To look the map up takes longer than to compare a record.
    const { all } = this;
    const missing = new Set(about ?? Object.keys(all));
    for (const record of records) {
      missing.delete(record.id);
      if (this.learns(record.id, asked)) this.write(record, all);
    }
    const removed = [...missing].flatMap((id) => (this.learns(id, asked) ? this.delete(id) : []));
    if (!about) this.allKnownSince = Math.max(asked, this.allKnownSince);
    return removed;
  }

  /** Takes over what the person has just created or changed. */
  take(record: R): T {
    this.changedAt = this.ask();
    this.merge([record], this.changedAt, []);
    return this.all[record.id]!;
  }

  /** For what the person has just deleted. */
  remove(id: string): void {
    this.changedAt = this.ask();
    this.merge([], this.changedAt, [id]);
  }

  /** Whether the answer to a question of that moment may lack something: then it is to be asked again. */
  hasChangedSince(asked: number): boolean {
    return this.changedAt > asked;
  }

  clear(): void {
    this.stored.clear();
  }

  /** Notes since when an id is known, and answers no where that is known from later. */
  private learns(id: string, asked: number): boolean {
    if (asked < Math.max(this.allKnownSince, this.knownSince.get(id) ?? 0)) return false;
    this.knownSince.set(id, asked);
    return true;
  }

  private write(record: R, all: Record<string, T>): void {
    const { field } = this;
    const known = plain(all)[record.id];
    // Plain data tells much faster than live objects that nothing has changed.
    if (known && isEqual(field ? known[field] : known, record)) return;
    const item = all[record.id];
    if (!item) all[record.id] = (field ? { [field]: record } : record) as T;
    else if (field) item[field] = record as never;
    else replaceFields(item, record);
    this.onChange?.(all[record.id]!);
  }

  private delete(id: string): T[] {
    const item = this.all[id];
    delete this.all[id];
    return item ? [item] : [];
  }
}

/** A field without value arrives as a missing one. */
function replaceFields(item: object, record: object): void {
  for (const key of Object.keys(item)) if (!(key in record)) delete item[key as never];
  Object.assign(item, record);
}
