import { type DBSchema, type IDBPDatabase, openDB } from "idb";

interface VlDatabase extends DBSchema {
  /** What the app keeps of its own state, one record an entry. */
  items: { key: string; value: { key: string; value: unknown } };
  /** Large lists that are read on demand, as JSON text. */
  cache: { key: string; value: { key: string; value?: string } };
}

let database: Promise<IDBPDatabase<VlDatabase>> | undefined;

/** The browser database of the app. Rejects where the browser offers none. */
export function openVlDatabase(): Promise<IDBPDatabase<VlDatabase>> {
  database ??= open();
  return database;
}

/** Opens the database anew at the next use. */
export async function closeVlDatabase(): Promise<void> {
  (await database?.catch(() => undefined))?.close();
  database = undefined;
}

async function open(): Promise<IDBPDatabase<VlDatabase>> {
  if (!globalThis.indexedDB) throw new Error("No IndexedDB available");
  return openDB<VlDatabase>("vl-db", 2, {
    upgrade(db, oldVersion) {
      if (oldVersion < 1) db.createObjectStore("items", { keyPath: "key" });
      if (oldVersion < 2) db.createObjectStore("cache", { keyPath: "key" });
    },
    // Another tab with a newer app needs the database; this one opens it again when it must.
    blocking: () => void closeVlDatabase(),
  });
}
