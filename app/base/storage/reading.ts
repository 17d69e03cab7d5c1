import { inTime } from "@/base/utils/in-time";
import { isEqual } from "@/base/utils/is-equal";
import type { FirstRecords } from "./first-records";
import { readLocalItems, timesOfItems, writeLocalItem } from "./local-items";
import { reportOnce } from "./report-once";
import { inSignIn, isOfSignIn, keysUnder } from "./sign-in-entries";
import {
  type EntryKind,
  entryKinds,
  learnKind,
  liveData,
  replaceInPlace,
  storedData,
  withoutNoting,
} from "./stored-entry";
import { fromText, isComplete, joinParts } from "./stored-texts";
import {
  awaitVlDatabase,
  LONGEST_WAIT,
  type OpenDatabase,
  openVlDatabase,
  type StoredRecord,
} from "./vl-database";
import { inCache, kept } from "./writing";

/** Of what is cached. Large companies have thousands of people, and many messages. */
const SHARES = 8;

/** The local storage answers at once. */
export function readLocalStorage(): void {
  for (const [name, value] of readLocalItems()) storedData[name] = value;
}

export async function readDatabase(early?: FirstRecords["reading"]): Promise<void> {
  // Also for what is written soon.
  openVlDatabase().catch(() => undefined);
  // A reader that never answers says nothing of the database.
  const first = early && (await inTime(LONGEST_WAIT, early).catch(() => undefined));
  // Nearly always the local storage knows the right sign-in, and both can be read at once.
  const likelyCache = inCache("");
  const likelyRecords = likelyCache ? recordsUnder(likelyCache, first?.cache) : undefined;
  likelyRecords?.catch(() => undefined);
  const records = first?.items ?? (await readItems());
  takeNewest(itemsOfDevice(records));

  const own = inSignIn("");
  if (!own) return;
  for (const { key, value } of records) {
    if (key.startsWith(own)) add(key.slice(own.length), "sign-in", () => value);
  }
  const cache = inCache("")!;
  const isLikely = cache === likelyCache && likelyRecords;
  await readCache(cache, isLikely || recordsUnder(cache, first?.cache));
}

/**
 * For who has begun without the database, as the computer was busy or slept: what the person has typed or
 * chosen before comes in, under what has changed here since.
 */
export async function readLate(): Promise<void> {
  const database = await awaitVlDatabase();
  const own = inSignIn("");
  const records = own ? await database.getAll("items", keysUnder(own)) : [];
  if (own !== inSignIn("")) return;
  withoutNoting(() => {
    for (const { key, value } of records) {
      const name = key.slice(own!.length);
      learnKind(name, "sign-in");
      replaceInPlace(liveData, name, kept.unwritten(name).merge(value, storedData[name]));
    }
  });
}

async function recordsUnder(cache: string, all?: StoredRecord[]): Promise<StoredRecord[]> {
  const own = all?.filter(({ key }) => key.startsWith(cache));
  return own ?? inTime(LONGEST_WAIT, readInShares(cache));
}

/** The browser reads the next share while the page takes this one over. */
async function readInShares(cache: string): Promise<StoredRecord[]> {
  const { store } = (await openVlDatabase()).transaction("cache");
  const keys = await store.getAllKeys(keysUnder(cache));
  const size = Math.ceil(keys.length / SHARES);
  const reads: Promise<StoredRecord[]>[] = [];
  for (let first = 0; first < keys.length; first += size) {
    const last = Math.min(first + size, keys.length) - 1;
    reads.push(store.getAll(IDBKeyRange.bound(keys[first], keys[last])));
  }
  return (await Promise.all(reads)).flat();
}

/**
 * Earlier versions have written no times, and the one before kept what belongs to a person side by side
 * with what belongs to the device. That must not outlive its sign-in, and goes.
 */
function itemsOfDevice(records: StoredRecord[]): StoredRecord[] {
  const ofDevice = records.filter(({ key }) => !isOfSignIn(key));
  if (ofDevice.every(({ time }) => time !== undefined)) return ofDevice;

  const names = ofDevice.find(({ key }) => key === "namesOfLocalItems")?.value;
  const isOutdated = ({ key, time }: StoredRecord) =>
    time === undefined &&
    Array.isArray(names) &&
    !names.includes(key) &&
    entryKinds.get(key) !== "device";
  void removeOutdated(ofDevice.filter(isOutdated));
  return ofDevice.filter((record) => !isOutdated(record));
}

async function removeOutdated(records: StoredRecord[]): Promise<void> {
  try {
    const database = await openVlDatabase();
    const deletions = records.map(({ key }) => database.delete("items", key));
    await Promise.all([database.clear("cache"), ...deletions]);
  } catch (error) {
    reportOnce("removing what an earlier version has left", error);
  }
}

async function readItems(): Promise<StoredRecord[]> {
  const database = await openVlDatabase();
  return inTime(LONGEST_WAIT, readAllItems(database));
}

async function readAllItems(database: OpenDatabase): Promise<StoredRecord[]> {
  try {
    return await database.getAll("items");
  } catch (error) {
    reportOnce("reading all items", error);
    // One that can't be read fails them all.
    const keys = await database.getAllKeys("items");
    const reads = await Promise.allSettled(keys.map((key) => database.get("items", key)));
    return reads.flatMap((read) => (read.status === "fulfilled" && read.value) || []);
  }
}

/** What belongs to the device stands in the local storage too, and one of the two may be behind. */
function takeNewest(records: StoredRecord[]): void {
  const stored = new Map(records.map((record) => [record.key, record]));
  for (const name of new Set([...timesOfItems.keys(), ...stored.keys()])) {
    const { value, time } = stored.get(name) ?? {};
    const localTime = timesOfItems.get(name) ?? 0;
    // Of one time, the database has what two windows have changed together.
    const isKnown = localTime === time && isEqual(storedData[name], value);
    if (localTime <= (time ?? 0) && !isKnown) {
      if (value === undefined) delete storedData[name];
      else storedData[name] = value;
      writeLocalItem(name, value, time);
    }
    if (timesOfItems.get(name) !== time) kept.note(name);
  }
}

/** Who finds only a part of what was there would not know what to load again: then nothing counts. */
async function readCache(cache: string, reading: Promise<StoredRecord[]>): Promise<void> {
  const entries = new Map<string, StoredRecord[]>();
  try {
    for (const record of await reading) {
      if (!isComplete(record)) throw new Error(`${record.key} is cut off`);
      const [name = ""] = record.key.slice(cache.length).split("/");
      entries.set(name, [...(entries.get(name) ?? []), record]);
    }
  } catch (error) {
    reportOnce("reading the cache", error);
    void openVlDatabase().then((database) => database.delete("cache", keysUnder(cache)));
    return;
  }
  for (const [name, records] of entries) {
    const isMap = records[0]!.key.slice(cache.length).includes("/");
    if (isMap) add(name, "cached map", () => joinParts(records));
    else add(name, "cached", () => fromText(records[0]));
  }
}

/** Adds an entry that is read when somebody first asks for it. */
function add(name: string, kind: EntryKind, read: () => unknown): void {
  learnKind(name, kind);
  const define = (value: unknown) =>
    Object.defineProperty(storedData, name, {
      value,
      writable: true,
      enumerable: true,
      configurable: true,
    });
  Object.defineProperty(storedData, name, {
    get: () => define(read())[name],
    set: define,
    enumerable: true,
    configurable: true,
  });
}
