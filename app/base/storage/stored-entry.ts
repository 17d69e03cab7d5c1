import { reactive, toRaw } from "vue";
import { isEqual } from "@/base/utils/is-equal";
import { emptyMap, isRecord, noted, type Path, type PlainRecord, toPlain } from "./noted";

/**
 * What the app remembers: entries that are read synchronously, changed in place, redraw what shows them
 * and are there again after a restart. Who owns an entry declares it, beside its own code:
 *
 *     const isMenuLocked = storedEntry<boolean>("leftSideMenuLockEnabled", { outlivesSignOut: true });
 *     const userGroups = cachedEntry<UserGroup[]>("userGroups");
 *     const users = cachedMap<UserWrapper>("userWrapperMap");
 */
export interface StoredEntry<T> {
  readonly name: string;
  /** A live object, if it is one. Without a value, nothing is stored. */
  value: T | undefined;
}

export interface StoredMap<T> {
  readonly items: Record<string, T>;
  clear(): void;
}

/**
 * "device" and "sign-in" hold what a person has typed or chosen, and other things that must not be
 * lost. What is cached can be loaded again, and belongs to the sign-in too.
 */
export type EntryKind = "device" | "sign-in" | "cached" | "cached map";

/** Those that nobody has declared are settings, and belong to the device. */
export const entryKinds = new Map<string, EntryKind>();
export const isOfDevice = (name: string) => (entryKinds.get(name) ?? "device") === "device";

/** What is stored already says so itself: the code of its owner may not be here yet. */
export function learnKind(name: string, kind: EntryKind): void {
  if (!entryKinds.has(name)) entryKinds.set(name, kind);
}

/** Entries that this window has for itself while it is open. The next one begins with those of the last. */
export const entriesOfWindow = new Set<string>();

/** The plain data of all entries. Whoever changes it here does so unnoted. */
export const storedData = emptyMap();
let whenChanged: (path: Path) => void = () => {};
let isUnnoted = false;

/** The live record of all entries. */
export const liveData = reactive(
  noted(storedData, (path) => {
    if (!isUnnoted) whenChanged(path);
  }),
) as PlainRecord;

interface Options {
  /** Without it, an entry belongs to the person who is signed in, and goes at the sign-out. */
  outlivesSignOut?: boolean;
  /** Other windows of the same person have their own. */
  isOfWindow?: boolean;
}

/** For what a person has typed or chosen, and what the app must not forget. It is written first. */
export function storedEntry<T>(name: string, options: Options = {}): StoredEntry<T> {
  entryKinds.set(name, options.outlivesSignOut ? "device" : "sign-in");
  if (options.isOfWindow) entriesOfWindow.add(name);
  return new Entry(name);
}

/** For what can be loaded again. */
export function cachedEntry<T>(name: string): StoredEntry<T> {
  entryKinds.set(name, "cached");
  return new Entry(name);
}

/** A list of ids that can be loaded again. One that is spoilt counts as missing. */
export function cachedIds(name: string): StoredEntry<string[]> {
  const entry = cachedEntry<string[]>(name);
  return {
    name,
    get value() {
      const ids: unknown = entry.value;
      const isSound = Array.isArray(ids) && plain(ids).every((id) => typeof id === "string");
      return isSound ? (ids as string[]) : undefined;
    },
    set value(ids) {
      // Each load hands in the list, which has seldom changed: nothing is drawn anew for that.
      if (!isEqual(plain(entry.value), ids)) entry.value = ids;
    },
  };
}

/**
 * For what can be loaded again and has an id. Of thousands of items, only the changed ones are written.
 * One that is spoilt would stop what shows it, at every start: it goes, and is loaded again.
 */
export function cachedMap<T>(
  name: string,
  isSound: (item: T, id: string) => boolean = (item) => Boolean(item),
): StoredMap<T> {
  entryKinds.set(name, "cached map");
  let isChecked = false;
  return {
    get items() {
      const items = mapNamed(name) as Record<string, T>;
      if (!isChecked) {
        isChecked = true;
        const all = Object.entries(plain(items));
        for (const [id, item] of all) if (!isSound(item, id)) delete items[id];
      }
      return items;
    },
    clear: () => delete liveData[name],
  };
}

class Entry<T> implements StoredEntry<T> {
  constructor(readonly name: string) {}

  get value(): T | undefined {
    return liveData[this.name] as T | undefined;
  }

  set value(value: T | undefined) {
    if (value === undefined) delete liveData[this.name];
    else if (this.value === undefined && isEqual(value, {})) mapNamed(this.name, value);
    else liveData[this.name] = value;
  }
}

/** One that is not there yet begins empty. That is no change: meanwhile, another window may have filled it. */
export function mapNamed(name: string, empty: unknown = emptyMap()): PlainRecord {
  if (!isRecord(storedData[name])) withoutNoting(() => (liveData[name] = empty));
  return liveData[name] as PlainRecord;
}

/** The plain data behind a live record, for work that reads thousands of them. */
export function plain<T>(live: T): T {
  return toPlain(toRaw(live));
}

/** Calls with the path to every change: the name of the entry, and what it was in it. */
export function listenToEntries(listener: typeof whenChanged): void {
  whenChanged = listener;
}

/** Changes entries to what is stored already. */
export function withoutNoting(change: () => void): void {
  const wasUnnoted = isUnnoted;
  isUnnoted = true;
  try {
    change();
  } finally {
    isUnnoted = wasUnnoted;
  }
}

/** Makes a field hold a value, and lets the objects live on that others show. */
export function replaceInPlace(parent: PlainRecord, key: string, value: unknown): void {
  const present = parent[key];
  if (isEqual(plain(present), value)) return;
  if (value === undefined) delete parent[key];
  else if (isRecord(present) && isRecord(value)) {
    for (const field of new Set([...Object.keys(present), ...Object.keys(value)])) {
      replaceInPlace(present, field, value[field]);
    }
  } else parent[key] = value;
}
