import { reactive } from "vue";
import { vlRemoteLogger } from "@/common/log/remote-logger";
import { noted } from "./noted";
import { openVlDatabase } from "./vl-database";

/**
 * The entries of the storage. Who owns an entry declares it, beside its own code:
 *
 *     declare module "@/common/storage/vl-storage" {
 *       interface StoredEntries { navigationHistory: NavigationHistoryEntry[] }
 *     }
 */
export interface StoredEntries {
  auth_token: string;
}

/** What belongs to the device. All else belongs to one sign-in and goes with it. */
const DEVICE_ENTRIES = new Set([
  "currentCacheVersion",
  "currentBrowserCacheVersion",
  "currentDeviceTokenVersion",
  "biometricActivatedCache",
  "activeDirectoryData",
  "appReviewTenantProperties",
  "leftSideMenuLockEnabled",
  "leftSidemenuShowModules",
  "taskView",
  "favoritesListViewActive",
]);

/** Small items also stand in the local storage, which is written at once and outlives a lost database. */
const LOCAL_PREFIX = "vl-";

/** Stands between the name of a map and the key of an item, in the database's keys. */
const ITEM_MARK = "/";

const WRITE_DELAY = 100;
/** How long one turn may write, so that the screen stays quick meanwhile. */
const WRITE_SLICE = 6;

type Data = Record<string, unknown>;
interface ItemStore {
  put(record: { key: string; value: unknown }): Promise<unknown>;
  delete(key: string): Promise<unknown>;
}

const data: Data = {};
const mapNames = new Set<string>();
const changed = new Set<string>();
let writeTimer: ReturnType<typeof setTimeout> | undefined;
let writing: Promise<void> = Promise.resolve();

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
    entries[name] ??= {};
    return entries[name] as Record<string, T>;
  },

  /** Reads everything that was stored. Start-up waits for it before it makes the first service. */
  async load(): Promise<void> {
    try {
      const database = await openVlDatabase();
      for (const { key, value } of await database.getAll("items")) put(key, value);
    } catch (error) {
      vlRemoteLogger.error("vlStorage: Error reading the database", error);
    }
    Object.assign(data, localItems());
    if (!p.auth_token) this.forgetSignIn();
  },

  /** Keeps a small item in the local storage too. */
  keepLocally(key: string, value: unknown): void {
    if (value === undefined) localStorage.removeItem(LOCAL_PREFIX + key);
    else localStorage.setItem(LOCAL_PREFIX + key, JSON.stringify(value));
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

addEventListener("pagehide", () => void vlStorage.flush());
document.addEventListener("visibilitychange", () => {
  if (document.visibilityState === "hidden") void vlStorage.flush();
});

function noteChange([name, item]: readonly string[]): void {
  if (name === undefined) return;
  if (!mapNames.has(name)) changed.add(name);
  else if (item !== undefined) changed.add(name + ITEM_MARK + item);
  else for (const key of Object.keys(data[name] ?? {})) changed.add(name + ITEM_MARK + key);
  writeTimer ??= setTimeout(() => {
    writeTimer = undefined;
    writing = writing.then(() => write(WRITE_SLICE));
  }, WRITE_DELAY);
}

async function write(slice: number): Promise<void> {
  try {
    const database = await openVlDatabase();
    while (changed.size > 0) {
      const { store, done } = database.transaction("items", "readwrite");
      const end = performance.now() + slice;
      for (const key of changed) {
        changed.delete(key);
        void writeItem(store, key, valueAt(key));
        if (performance.now() > end) break;
      }
      await done;
    }
  } catch (error) {
    vlRemoteLogger.error("vlStorage: Error writing to the database", error);
  }
}

function valueAt(key: string): unknown {
  const [name, item] = split(key);
  return item === undefined ? data[name] : (data[name] as Data | undefined)?.[item];
}

function put(key: string, value: unknown): void {
  const [name, item] = split(key);
  if (item === undefined) {
    data[name] = value;
  } else {
    mapNames.add(name);
    ((data[name] ??= {}) as Data)[item] = value;
  }
}

function split(key: string): [name: string, item?: string] {
  const mark = key.indexOf(ITEM_MARK);
  return mark < 0 ? [key] : [key.slice(0, mark), key.slice(mark + 1)];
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
  for (const key of Object.keys(localStorage)) {
    if (!key.startsWith(LOCAL_PREFIX)) continue;
    try {
      items[key.slice(LOCAL_PREFIX.length)] = JSON.parse(localStorage.getItem(key) ?? "null");
    } catch {
      localStorage.removeItem(key);
    }
  }
  return items;
}
