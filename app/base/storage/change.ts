import { emptyMap, isRecord, type PlainRecord } from "./noted";

/** What this window has changed in a stored value: all of it, or some of its items, or fields in them. */
export class Change {
  isWhole = false;
  readonly parts = new Map<string, Change>();

  add([key, ...rest]: readonly string[]): void {
    if (key === undefined) this.isWhole = true;
    else this.partAt(key).add(rest);
  }

  addAll({ isWhole, parts }: Change): void {
    this.isWhole ||= isWhole;
    for (const [key, part] of parts) this.partAt(key).addAll(part);
  }

  /** What is stored, with what has changed here as it is here. */
  merge(stored: unknown, present: unknown): unknown {
    if (!this.isWhole && this.parts.size === 0) return stored;
    if (this.isWhole || !isRecord(stored) || !isRecord(present)) return present;
    return this.mergeItems(stored, present);
  }

  /** The same for a map of which only some items are stored there. Where all has changed, it was emptied. */
  mergeItems(stored: unknown, present: unknown): PlainRecord {
    const merged = Object.assign(emptyMap(), this.isWhole ? undefined : stored);
    for (const [key, part] of this.parts) {
      // A changed field brings nothing back that another window has removed.
      if (!part.isWhole && !(key in merged)) continue;
      const value = part.merge(merged[key], (present as PlainRecord | undefined)?.[key]);
      if (value === undefined) delete merged[key];
      else merged[key] = value;
    }
    return merged;
  }

  private partAt(key: string): Change {
    const part = this.parts.get(key) ?? new Change();
    this.parts.set(key, part);
    return part;
  }
}
