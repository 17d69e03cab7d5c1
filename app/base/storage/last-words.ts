import { generateUuid } from "@/base/utils/generate-uuid";
import { localKeys } from "./local-items";
import { isRecord } from "./noted";
import { reportOnce } from "./report-once";
import { signInId } from "./sign-in-entries";
import {
  entriesOfWindow,
  isOfDevice,
  liveData,
  mapNamed,
  replaceInPlace,
  storedData,
} from "./stored-entry";
import { kept } from "./writing";

/**
 * What a person has changed last, and the database has not got yet: a page that goes has no time left for
 * that, but the local storage takes it at once. Another window takes it over from there, or the next start.
 */
interface LastWords {
  signIn: string;
  /** Of an entry or, where only an item in it has changed, of the item. Without a value it was removed. */
  changes: { name: string; item?: string; value?: unknown }[];
}

const PREFIX = "vlLastWords-";

export function leaveLastWords(): void {
  const changes = [...kept.unwritten()].flatMap(([name, { isWhole, items }]) => {
    const value = storedData[name];
    if (isOfDevice(name)) return [];
    if (isWhole || !isRecord(value)) return { name, value };
    return [...items].map((item) => ({ name, item, value: value[item] }));
  });
  if (!signInId.value || changes.length === 0) return;
  try {
    const words: LastWords = { signIn: signInId.value, changes };
    localStorage.setItem(`${PREFIX}${Date.now()}-${generateUuid()}`, JSON.stringify(words));
  } catch (error) {
    reportOnce("leaving last words", error);
  }
}

export function takeLastWords(): void {
  for (const key of localKeys().toSorted()) {
    take(key);
    // What is left belongs to a sign-in that is over.
    if (key.startsWith(PREFIX)) localStorage.removeItem(key);
  }
  addEventListener("storage", ({ key, newValue }) => {
    if (key && newValue) take(key, entriesOfWindow);
  });
}

function take(key: string, exceptions = new Set<string>()): void {
  if (!key.startsWith(PREFIX)) return;
  try {
    const words: LastWords = JSON.parse(localStorage.getItem(key) ?? "{}");
    if (words.signIn !== signInId.value) return;
    for (const { name, item, value } of words.changes) {
      if (exceptions.has(name)) continue;
      if (item === undefined) replaceInPlace(liveData, name, value);
      else replaceInPlace(mapNamed(name), item, value);
      // Also where this window has it so already: the database may be behind.
      kept.note(name, item);
    }
    // At once: a window in the background would write it over what is typed by then.
    const written = kept.flush();
    // Until then, the page that begins in the place of the one that went must find them, too.
    void written.then(() => localStorage.removeItem(key));
  } catch (error) {
    reportOnce("reading last words", error);
  }
}
