import { reportOnce } from "./report-once";
import { LOCAL_PREFIX } from "./stored-names";

const TIME_PREFIX = "vlTime-";
/** For what has no time that can be read. */
const EARLY = 1;

/**
 * Since when each item of the device is as it is, also one that was removed. It stands in the local
 * storage and in the database, either of which can be full or emptied: the newer one counts.
 */
export const timesOfItems = new Map<string, number>();

/** The items of the local storage. One that can't be read counts as missing. */
export function readLocalItems(): Map<string, unknown> {
  const items = new Map<string, unknown>();
  for (const key of localKeys()) {
    const text = localStorage.getItem(key) ?? "";
    if (key.startsWith(TIME_PREFIX)) {
      timesOfItems.set(key.slice(TIME_PREFIX.length), Number(text) || EARLY);
    }
    if (!key.startsWith(LOCAL_PREFIX)) continue;
    const name = key.slice(LOCAL_PREFIX.length);
    try {
      items.set(name, JSON.parse(text));
    } catch (error) {
      reportOnce(`reading ${key} in the local storage`, error);
      localStorage.removeItem(key);
      localStorage.removeItem(TIME_PREFIX + name);
    }
  }
  // Early versions have written no times. Whatever has one is newer.
  for (const name of items.keys()) if (!timesOfItems.has(name)) timesOfItems.set(name, EARLY);
  return items;
}

export function writeLocalItem(name: string, value: unknown, time = nextTime(name)): void {
  timesOfItems.set(name, time);
  try {
    if (value === undefined) localStorage.removeItem(LOCAL_PREFIX + name);
    else localStorage.setItem(LOCAL_PREFIX + name, JSON.stringify(value));
    // Only now: an older value that stays because there is no room stays an older one.
    localStorage.setItem(TIME_PREFIX + name, String(time));
  } catch (error) {
    reportOnce("writing to the local storage", error);
  }
}

/** Whether another window has changed an item since this one has read or written it. */
export function isLocalItemOutdated(name: string): boolean {
  try {
    return Number(localStorage.getItem(TIME_PREFIX + name)) > (timesOfItems.get(name) ?? 0);
  } catch {
    return false;
  }
}

/** Later than before, also when the clock was set back: otherwise an old token would count again. */
function nextTime(name: string): number {
  return Math.max(Date.now(), (timesOfItems.get(name) ?? 0) + 1);
}

export function localKeys(): string[] {
  try {
    return Object.keys(localStorage);
  } catch {
    // Whoever forbids cookies forbids this too.
    return [];
  }
}
