import { isOfSignIn } from "./sign-in-entries";
import type { Changes } from "./store-writer";
import {
  type EntryKind,
  entriesOfWindow,
  learnKind,
  liveData,
  mapNamed,
  plain,
  replaceInPlace,
  storedData,
  withoutNoting,
} from "./stored-entry";
import { WINDOWS_CHANNEL } from "./stored-names";
import { fromText } from "./stored-texts";
import { openVlDatabase, type StoreName } from "./vl-database";
import { cached, kept } from "./writing";

/**
 * Says where a window has written, and which items of a map. The others read there what it is: meanwhile
 * it may be newer.
 */
interface News {
  store: StoreName;
  records: { place: string; key: string; items?: string[] }[];
}

const writers = { items: kept, cache: cached };

/** What one window of a person has changed, the others show, as soon as they have read what was there before. */
export function followOtherWindows(
  whenRead: Promise<unknown>,
  channel = new BroadcastChannel(WINDOWS_CHANNEL),
): void {
  for (const store of ["items", "cache"] as const) {
    writers[store].whenWritten = (changes) => channel.postMessage(newsOf(store, changes));
  }
  // Without a database, there is nothing to follow.
  whenRead.catch(() => channel.close());
  channel.onmessage = ({ data }: MessageEvent<News>) => {
    void whenRead.then(() => follow(data)).catch(() => undefined);
  };
}

function newsOf(store: StoreName, changes: Changes): News {
  const records = [...changes].flatMap(([place, { parts }]) => {
    const key = writers[store].keyOf(place);
    // Who empties a map loads it again. Until then, others go on with what they have.
    return key ? { place, key, items: place.includes("/") ? [...parts.keys()] : undefined } : [];
  });
  return { store, records };
}

function kindOf(store: StoreName, key: string, items?: string[]): EntryKind {
  if (store === "cache") return items ? "cached map" : "cached";
  return isOfSignIn(key) ? "sign-in" : "device";
}

async function follow({ store, records }: News): Promise<void> {
  const writer = writers[store];
  const database = await openVlDatabase();
  for (const { place, key, items } of records) {
    const [name = ""] = place.split("/");
    if (entriesOfWindow.has(name)) continue;
    learnKind(name, kindOf(store, key, items));
    writer.forgetWritten(place);
    let record;
    let writes;
    do {
      // Until then, what has been written over already would still count as this window's own.
      await writer.settled();
      ({ writes } = writer);
      record = await database.get(store, key);
    } while (writes !== writer.writes);
    // Another person may have signed in, also meanwhile.
    if (writer.keyOf(place) !== key) continue;
    const value = store === "cache" ? fromText(record) : record?.value;
    // What this window has not written yet, it will lay over that in the same way.
    const own = writer.unwritten(place);
    withoutNoting(() => {
      if (!items) return replaceInPlace(liveData, name, own.merge(value, storedData[name]));
      const map = mapNamed(name);
      const merged = own.mergeItems(value, plain(map));
      for (const id of items) replaceInPlace(map, id, merged[id]);
    });
  }
}
