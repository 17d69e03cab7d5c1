import { reactive, toRaw } from "vue";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { noted, toPlain } from "./noted";
import { closeVlDatabase, openVlDatabase } from "./vl-database";

/**
 * The entries of the storage. Who owns an entry declares it, beside its own code:
 *
 *     declare module "./vl-storage" {
 *       interface StoredEntries { navigationHistory: NavigationHistoryEntry[] }
 *     }
 */
export interface StoredEntries {
  auth_token: string;
  /** The names of the items that stand in the local storage too. */
  namesOfLocalItems: string[];
}

/** What belongs to the device. All else belongs to one sign-in and goes with it. */
const DEVICE_ENTRIES = new Set([
  "namesOfLocalItems",
  "currentCacheVersion",
  "currentBrowserCacheVersion",
  "currentDeviceTokenVersion",
  "missedClearings",
  "activeDirectoryData",
  "appReviewTenantProperties",
  "leftSideMenuLockEnabled",
  "taskView",
  "favoritesListViewActive",
]);

/** Small items also stand in the local storage, which is written at once and outlives a lost database. */
export const LOCAL_PREFIX = "vl-";

/**
 * A map is stored in so many parts, each a record of the database: few enough to be read quickly at
 * the start, and small enough that a changed item costs nothing to write.
 */
const PARTS = 64;

const WRITE_DELAY = 100;
/** How long one turn may write, so that the screen stays quick meanwhile. */
const WRITE_SLICE = 6;

type Data = Record<string, unknown>;
interface ItemStore {
  put(record: { key: string; value: unknown }): Promise<unknown>;
  delete(key: string): Promise<unknown>;
}

const data: Data = {};
/** The items in each part of each map, by the part's key in the database: "users/17". */
const itemsOfPart = new Map<string, Set<string>>();
const mapNames = new Set<string>();
/** Keys in the database whose records are to be written. */
const changed = new Set<string>();
let writeTimer: ReturnType<typeof setTimeout> | undefined;
let writing: Promise<void> = Promise.resolve();
const reported = new Set<string>();

const p = reactive(noted(data, noteChange)) as Partial<StoredEntries>;

/**
 * What the app remembers: plain entries that are read synchronously, changed in place, redraw what
 * shows them and are there again after a restart.
 */
export const vlStorage = {
  p,

  /** A large map with an entry an item, of which only the changed ones are written. */
  map<T>(name: string): Record<string, T> {
    mapNames.add(name);
    const entries = p as Data;
    entries[name] ??= emptyMap();
    return entries[name] as Record<string, T>;
  },

  clearMap(name: string): void {
    delete (p as Data)[name];
  },

  /** Reads everything that was stored. Start-up waits for it before it makes the first service. */
  async load(): Promise<void> {
    try {
      const database = await openVlDatabase();
      takeStored(await database.getAll("items"));
    } catch (error) {
      report("reading the database", error);
    }
    const local = localItems();
    Object.assign(data, local);
    // Phones empty the local storage when they need room, and leave the database alone.
    for (const name of p.namesOfLocalItems ?? []) {
      if (!(name in local)) this.keepLocally(name, data[name]);
    }
    if (!p.auth_token) this.forgetSignIn();
  },

  /** Keeps a small item in the local storage too, where the browser has one for the app. */
  keepLocally(key: string, value: unknown): void {
    const others = (p.namesOfLocalItems ?? []).filter((name) => name !== key);
    p.namesOfLocalItems = value === undefined ? others : [...others, key];
    try {
      if (value === undefined) localStorage.removeItem(LOCAL_PREFIX + key);
      else localStorage.setItem(LOCAL_PREFIX + key, JSON.stringify(value));
    } catch (error) {
      report("writing to the local storage", error);
    }
  },

  /** Removes all that belongs to the sign-in that has ended. */
  forgetSignIn(): void {
    const ofDevice = localItems();
    for (const name of Object.keys(data)) {
      if (!DEVICE_ENTRIES.has(name) && !(name in ofDevice)) delete (p as Data)[name];
    }
  },

  /** Writes what is still waiting, at once. */
  async flush(): Promise<void> {
    clearTimeout(writeTimer);
    writeTimer = undefined;
    writing = writing.then(() => write(Infinity));
    await writing;
  },
};

/** The plain data behind a live record, for work that reads thousands of them. */
export function plain<T>(live: T): T {
  return toPlain(toRaw(live));
}

addEventListener("pagehide", () => void vlStorage.flush());
document.addEventListener("visibilitychange", () => {
  if (document.visibilityState === "hidden") void vlStorage.flush();
});

function noteChange([name, item]: readonly string[]): void {
  if (name === undefined) return;
  if (!mapNames.has(name)) changed.add(name);
  else if (item !== undefined) changed.add(partOf(name, item));
  else for (const key of Object.keys(data[name] ?? {})) changed.add(partOf(name, key));
  writeTimer ??= setTimeout(() => {
    writeTimer = undefined;
    writing = writing.then(() => write(WRITE_SLICE));
  }, WRITE_DELAY);
}

/** The key of the part to which an item belongs. */
function partOf(name: string, item: string): string {
  let hash = 0;
  for (let index = 0; index < item.length; index++) hash = (hash * 31 + item.charCodeAt(index)) | 0;
  const key = `${name}/${Math.abs(hash) % PARTS}`;
  const items = itemsOfPart.get(key) ?? new Set();
  itemsOfPart.set(key, items.add(item));
  return key;
}

async function write(slice: number, isSecondTry = false): Promise<void> {
  const works = new Map<string, Promise<unknown>>();
  try {
    const database = await openVlDatabase();
    while (changed.size > 0) {
      const transaction = database.transaction("items", "readwrite");
      const end = performance.now() + slice;
      for (const key of changed) {
        changed.delete(key);
        works.set(key, writeItem(transaction.store, key, valueAt(key)));
        if (performance.now() > end) break;
      }
      // A page that is about to go hears of no success any more, and would lose what it wrote.
      transaction.commit();
      await Promise.all([...works.values(), transaction.done]);
      works.clear();
    }
  } catch (error) {
    for (const key of works.keys()) changed.add(key);
    // Phones take the connection away from an app that sleeps.
    await closeVlDatabase();
    if (!isSecondTry) return write(slice, true);
    // It is all written with the next change.
    report("writing to the database", error);
  }
}

/** Once: where the browser keeps nothing for the app, every change would fill the log. */
function report(what: string, error: unknown): void {
  if (reported.has(what)) return;
  reported.add(what);
  vlRemoteLogger.error(`vlStorage: Error ${what}`, error);
}

/** What the database is to hold under a key: a plain entry as it is, part of a map as text. */
function valueAt(key: string): unknown {
  const items = itemsOfPart.get(key);
  if (!items) return data[key];
  const map = (data[key.slice(0, key.indexOf("/"))] ?? {}) as Data;
  const present = [...items].filter((item) => map[item] !== undefined);
  if (present.length === 0) return undefined;
  return JSON.stringify(Object.fromEntries(present.map((item) => [item, map[item]])));
}

/** Takes what the database has. The parts of a map are read when somebody first asks for the map. */
function takeStored(records: { key: string; value: unknown }[]): void {
  const parts = new Map<string, { key: string; text: string }[]>();
  for (const { key, value } of records) {
    const slash = key.indexOf("/");
    const name = slash < 0 ? key : key.slice(0, slash);
    if (slash < 0) data[key] = value;
    else parts.set(name, [...(parts.get(name) ?? []), { key, text: String(value) }]);
  }
  for (const [name, partsOfMap] of parts) {
    mapNames.add(name);
    defineOnFirstUse(data, name, () => readParts(partsOfMap));
  }
}

function readParts(parts: { key: string; text: string }[]): Data {
  const map = emptyMap();
  for (const { key, text } of parts) {
    const items = JSON.parse(text) as Data;
    itemsOfPart.set(key, new Set(Object.keys(items)));
    Object.assign(map, items);
  }
  return map;
}

/** The ids of a map are not ours: without a prototype, "constructor" is one like others. */
function emptyMap(): Data {
  return Object.create(null) as Data;
}

function defineOnFirstUse(target: Data, name: string, make: () => unknown): void {
  const define = (value: unknown) =>
    Object.defineProperty(target, name, {
      value,
      writable: true,
      enumerable: true,
      configurable: true,
    });
  Object.defineProperty(target, name, {
    get: () => define(make())[name],
    set: define,
    enumerable: true,
    configurable: true,
  });
}

function writeItem(store: ItemStore, key: string, value: unknown): Promise<unknown> {
  if (value === undefined) return store.delete(key);
  try {
    return store.put({ key, value });
  } catch {
    // The database takes plain data only: where somebody put a live object into it, a copy goes.
    return store.put({ key, value: JSON.parse(JSON.stringify(value)) });
  }
}

function localItems(): Data {
  const items: Data = {};
  for (const key of localKeys()) {
    if (!key.startsWith(LOCAL_PREFIX)) continue;
    try {
      items[key.slice(LOCAL_PREFIX.length)] = JSON.parse(localStorage.getItem(key) ?? "null");
    } catch {
      localStorage.removeItem(key);
    }
  }
  return items;
}

function localKeys(): string[] {
  try {
    return Object.keys(localStorage);
  } catch {
    // Whoever forbids cookies forbids this too.
    return [];
  }
}
