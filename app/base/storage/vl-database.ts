import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { inTime } from "@/base/utils/in-time";
import { DATABASE } from "./stored-names";

export interface StoredRecord {
  key: string;
  value?: unknown;
  /** Of what stands in the local storage too: since when it is so. */
  time?: number;
  /** Of what is stored as text: a text that was cut off can't be read. */
  length?: number;
}

export type StoreName = "items" | "cache";

interface VlDatabase extends DBSchema {
  /** What a person has typed or chosen, and small things that the app must not forget. */
  items: { key: string; value: StoredRecord };
  /** What can be loaded again. */
  cache: { key: string; value: StoredRecord };
}

export type OpenDatabase = IDBPDatabase<VlDatabase>;

const VERSION = 2;

/** A database that has not answered by then is left alone, as in a private window. */
export const LONGEST_WAIT = 4000;

let opening: Promise<OpenDatabase> | undefined;
let answer: Promise<OpenDatabase>;

/** The browser database of the app. Rejects where the browser offers none. */
export function openVlDatabase(): Promise<OpenDatabase> {
  opening ??= inTime(LONGEST_WAIT, (answer = open()));
  return opening;
}

/** Waits for one that was left alone. Once it answers, everybody has it again. */
export function awaitVlDatabase(): Promise<OpenDatabase> {
  return answer.then(() => (opening = answer));
}

/** Opens the database anew at the next use. */
export async function closeVlDatabase(): Promise<void> {
  const former = opening;
  opening = undefined;
  (await former?.catch(() => undefined))?.close();
}

async function open(): Promise<OpenDatabase> {
  if (!globalThis.indexedDB) throw new Error("No IndexedDB available");
  // Another tab with a newer app needs the database; this one opens it again when it must.
  const blocking = () => void closeVlDatabase();
  try {
    return await openDB<VlDatabase>(DATABASE, VERSION, {
      upgrade(database, oldVersion) {
        if (oldVersion < 1) database.createObjectStore("items", { keyPath: "key" });
        if (oldVersion < 2) database.createObjectStore("cache", { keyPath: "key" });
      },
      blocking,
    });
  } catch (error) {
    if ((error as Error).name !== "VersionError") throw error;
    // A newer app has been here, and knows these two stores as well.
    return openDB<VlDatabase>(DATABASE, undefined, { blocking });
  }
}
