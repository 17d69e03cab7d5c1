import { emptyMap, isRecord, type PlainRecord } from "./noted";
import { reportOnce } from "./report-once";
import type { StoredRecord } from "./vl-database";

/**
 * A map is stored in so many parts, each a record of the database: few enough to be read quickly at
 * the start, and small enough that a changed item costs nothing to write.
 */
const PARTS = 64;

/** The places of all parts of a map: "users/0" to "users/63". */
export function partsOf(name: string): string[] {
  return Array.from({ length: PARTS }, (_, part) => `${name}/${part}`);
}

/** The place of the part to which an item belongs. */
export function partOf(name: string, item: string): string {
  let hash = 0;
  for (let index = 0; index < item.length; index++) hash = (hash * 31 + item.charCodeAt(index)) | 0;
  return `${name}/${Math.abs(hash) % PARTS}`;
}

export function asText(value: unknown): Omit<StoredRecord, "key"> {
  const text = JSON.stringify(value);
  return { value: text, length: text.length };
}

/** Whether the text is there to its end. */
export function isComplete({ value, length }: StoredRecord): boolean {
  return typeof value === "string" && value.length === length;
}

export function fromText(record: StoredRecord | undefined): unknown {
  try {
    return record && JSON.parse(String(record.value));
  } catch (error) {
    reportOnce("reading a stored text", error);
    return undefined;
  }
}

/** Puts the parts of a map together. */
export function joinParts(parts: StoredRecord[]): PlainRecord {
  const map = emptyMap();
  for (const part of parts) {
    const items = fromText(part);
    if (isRecord(items)) Object.assign(map, items);
  }
  return map;
}
