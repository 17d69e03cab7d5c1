import { generateUuid } from "@/base/utils/generate-uuid";
import { wait } from "@/base/utils/wait";
import { localKeys } from "./local-items";
import { isRecord } from "./noted";
import { reportOnce } from "./report-once";
import { signInId } from "./sign-in-entries";
import {
  entriesOfWindow,
  isOfDevice,
  learnKind,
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
  const changes = kept.unwrittenPlaces.flatMap((name) => {
    const { isWhole, parts } = kept.unwritten(name);
    const value = storedData[name];
    if (isOfDevice(name)) return [];
    if (isWhole || !isRecord(value)) return { name, value };
    return [...parts.keys()].map((item) => ({ name, item, value: value[item] }));
  });
  if (!signInId.value || changes.length === 0) return;
  try {
    const words: LastWords = { signIn: signInId.value, changes };
    localStorage.setItem(`${PREFIX}${Date.now()}-${generateUuid()}`, JSON.stringify(words));
  } catch (error) {
    reportOnce("leaving last words", error);
  }
}

/** By their keys, of which the latest is the last. */
export function readLastWords(): Map<string, string> {
  const keys = localKeys().filter((key) => key.startsWith(PREFIX));
  return new Map(keys.toSorted().map((key) => [key, localStorage.getItem(key) ?? "{}"]));
}

/** Another window may have taken over those of the start while this one read what was there before. */
export function takeLastWords(ofStart: Map<string, string>): void {
  for (const [key, text] of new Map([...ofStart, ...readLastWords()])) {
    take(key, text);
    // At once: a window that took them over now would write them over what is typed here.
    localStorage.removeItem(key);
  }
  addEventListener("storage", ({ key }) => {
    if (key?.startsWith(PREFIX)) void takeOver(key);
  });
}

/**
 * A window that stood still hears late of them, and right after that, that another one has them. By then,
 * the person may have written something newer there.
 */
async function takeOver(key: string): Promise<void> {
  await wait(0);
  const text = localStorage.getItem(key);
  if (text !== null) take(key, text, entriesOfWindow);
}

function take(key: string, text: string, exceptions = new Set<string>()): void {
  try {
    const words: LastWords = JSON.parse(text);
    if (words.signIn !== signInId.value) return;
    for (const { name, item, value } of words.changes) {
      if (exceptions.has(name)) continue;
      learnKind(name, "sign-in");
      if (item === undefined) replaceInPlace(liveData, name, value);
      else replaceInPlace(mapNamed(name), item, value);
      // Also where this window has it so already: the database may be behind.
      kept.note(name, ...(item === undefined ? [] : [item]));
    }
    // At once: a window in the background would write it over what is typed by then.
    const written = kept.flush();
    // Until then, the page that begins in the place of the one that went must find them, too.
    void written.then(() => localStorage.removeItem(key));
  } catch (error) {
    reportOnce("reading last words", error);
  }
}
