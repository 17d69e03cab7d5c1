import { BASE_CONFIG } from "@/config";
import { isLocalItemOutdated } from "./local-items";
import { isRecord, type PlainRecord } from "./noted";
import { isSignInOver } from "./sign-in-entries";
import { learnKind, liveData, plain, storedEntry } from "./stored-entry";
import { readLocalItem } from "./stored-names";
import { kept } from "./writing";

/**
 * What nobody can load again, each a record by keys. Named here: the code of their owners may not be there
 * when a sign-in ends.
 */
const WRITTEN = [
  "newMessage",
  "newVoiceMessage",
  "leavingMessages",
  "unsavedMessages",
  "unansweredCreations",
  "keptChanges",
];

/** By the names of their entries. Nothing is left of what the person has dropped. */
type Written = Record<string, PlainRecord> | null;

/** What people had written when their sign-ins ended. It waits here until each of them is back. */
const leftBehind = storedEntry<Record<string, Written>>("leftBehind", { outlivesSignOut: true });

/** As the last window has left it: this one hears late of others. */
function newest(): Record<string, Written> | undefined {
  const known = plain(leftBehind.value);
  const isKnown = !isLocalItemOutdated(leftBehind.name);
  return isKnown ? known : withFiles(readLocalItem(leftBehind.name) ?? {}, known);
}

/** The local storage holds no files. Whatever this window knows to be the same has them. */
function withFiles<T>(read: T, known: unknown): T {
  if (JSON.stringify(read) === JSON.stringify(known)) return known as T;
  if (!isRecord(read) || !isRecord(known)) return read;
  const items = Object.entries(read).map(([key, value]) => [key, withFiles(value, known[key])]);
  return Object.fromEntries(items) as T;
}

/** Nobody knows whether two companies give the same ids. */
export const personNamed = (userId = "") => `${BASE_CONFIG.settings.serverTenantKey}/${userId}`;

export function leaveBehind(userId: string): void {
  leave(userId, (name) => plain(liveData[name]));
}

/** Another window has left all that it knew, or dropped it. This one adds what was typed here last. */
export function addToLeftBehind(userId: string): void {
  const theirs = newest()?.[personNamed(userId)];
  if (theirs === null) return;
  leave(userId, (name) => {
    const own = plain(liveData[name]);
    return kept.unreadElsewhere(name).merge(withFiles(theirs?.[name], own), own);
  });
}

/** For what was not ready yet when the sign-in ended. Whoever dropped all in another window did not know of it. */
export function addLate(userId: string, name: string, items: PlainRecord): void {
  const written = newest()?.[personNamed(userId)];
  if (written === null && !isSignInOver()) return;
  put(userId, { ...written, [name]: { ...written?.[name], ...items } });
}

/** For who does not want it any more: neither does any other window keep it. */
export function dropWritten(userId: string): void {
  put(userId, null);
}

/** Gives a person back what is his own. */
export function takeBack(userId = ""): void {
  nameFormer();
  const person = personNamed(userId);
  const { [person]: written, ...others } = newest() ?? {};
  if (written === undefined) return;
  leftBehind.value = others;
  for (const [name, items] of Object.entries(written ?? {})) {
    learnKind(name, "sign-in");
    liveData[name] = { ...items, ...(plain(liveData[name]) as PlainRecord | undefined) };
  }
}

/** The version before kept it for one person only, and told nobody's company. */
function nameFormer(): void {
  const former = plain(leftBehind.value) as { userId?: string; entries?: Written } | undefined;
  if (!former?.userId) return;
  leftBehind.value = { [personNamed(former.userId)]: former.entries ?? null };
}

function leave(userId: string, read: (name: string) => unknown): void {
  const written = WRITTEN.map((name) => [name, read(name)]).filter(([, items]) => items);
  if (written.length > 0) put(userId, Object.fromEntries(written));
}

/** As a whole: the database takes none that is older than what another window has added meanwhile. */
function put(userId: string, written: Written): void {
  leftBehind.value = { ...newest(), [personNamed(userId)]: written };
}
