import { vlRemoteLogger } from "@/base/log/remote-logger";
import { isEqual } from "@/base/utils/is-equal";
import { inSignIn, keysUnder } from "./sign-in-entries";
import { liveData, plain } from "./stored-entry";
import { type OpenDatabase, openVlDatabase } from "./vl-database";
import { vlStorage } from "./vl-storage";

/**
 * Small items that belong to the device, such as its settings, and large entries that are read on
 * demand. Nothing here ever fails its caller.
 */
export class VlNonvolatileStorage {
  private readonly pendingWrites = new Map<string, Promise<void>>();

  setItem(key: string, value: unknown): void {
    if (value === undefined) delete liveData[key];
    else if (!isEqual(plain(liveData[key]), value)) liveData[key] = value;
  }

  /** The stored value, or the default where it is missing, false, 0 or empty. */
  getItem<T>(key: string, otherwise?: T): T | undefined {
    return (liveData[key] as T) || otherwise;
  }

  /** The stored value, also a false one. */
  getStored<T>(key: string): T | undefined {
    return liveData[key] as T | undefined;
  }

  /** Resolves when the item is gone for good, also if the app is closed at once. */
  async removeItem(key: string): Promise<void> {
    delete liveData[key];
    await vlStorage.flush();
  }

  setBigEntryInCache(key: string, entry: unknown): void {
    const write = this.inCache(`setting value with key ${key}`, async (cache) => {
      await cache.put("cache", { key: placeOf(key), value: JSON.stringify(entry) });
    });
    const pending = write.then(() => {
      if (this.pendingWrites.get(key) === pending) this.pendingWrites.delete(key);
    });
    this.pendingWrites.set(key, pending);
  }

  async getBigEntryInCache<T>(key: string): Promise<T | undefined> {
    let entry: T | undefined;
    do {
      await this.pendingWrites.get(key);
      entry = await this.inCache(`getting value with key ${key}`, async (cache) => {
        const text = (await cache.get("cache", placeOf(key)))?.value;
        return text === undefined ? undefined : JSON.parse(String(text));
      });
    } while (this.pendingWrites.has(key));
    return entry;
  }

  async removeBigEntryInCache(key: string): Promise<void> {
    await this.inCache(`removing value with key ${key}`, (cache) =>
      cache.delete("cache", placeOf(key)),
    );
  }

  async clearBigEntriesInCache(): Promise<void> {
    await this.inCache("clearing store", (cache) => cache.delete("cache", keysUnder(placeOf(""))));
  }

  private async inCache<T>(
    what: string,
    work: (database: OpenDatabase) => Promise<T>,
  ): Promise<T | undefined> {
    const database = await openVlDatabase().catch(() => undefined);
    if (!database) return undefined;
    try {
      return await work(database);
    } catch (error) {
      vlRemoteLogger.error(`VlNonvolatileStorage: IndexedDB: Error ${what}`, error);
      return undefined;
    }
  }
}

/** Large entries of visitors stand by themselves. */
function placeOf(key: string): string {
  return inSignIn(`big/${key}`) ?? `big/${key}`;
}
