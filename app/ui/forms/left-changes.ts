import { appEvents } from "@/base/events/app-events";
import { type ChangedText, changedTexts } from "@/base/records/texts-of";
import { nameOfWindow, otherOpenWindows, untilGone } from "@/base/storage/open-windows";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";

/**
 * What stands changed in editors, by the window in which it is being written and the name of its record. What
 * a window leaves behind waits for whoever opens the record again.
 */
const entry = storedEntry<Record<string, Record<string, unknown>>>("keptChanges");
/** In the place of a window: what none holds any more. */
const NOBODY = "nobody";

/** The editors of this window. */
export const openEditors = new Set<{ readonly name: string; store(): void }>();

/** A window that wakes up after a night has nothing new to say. */
export function storeChanges(name: string, changes: unknown): void {
  entry.value ??= {};
  entry.value[nameOfWindow()] ??= {};
  const ofWindow = entry.value[nameOfWindow()]!;
  if (!isEqual(plain(ofWindow)[name], changes)) ofWindow[name] = changes;
}

export function forgetChanges(name: string): void {
  delete entry.value?.[nameOfWindow()]?.[name];
}

/** In any window of the person, or in none any more. */
export const areChangesStored = () =>
  Object.values(plain(entry.value) ?? {}).some((changes) => Object.keys(changes).length > 0);

/** What waits for who opens its record. */
export const namesOfLeftChanges = () => Object.keys(entry.value?.[NOBODY] ?? {});

/** What was written there: some of these records can't be opened any more. */
export async function wordsOfLeftChanges(): Promise<string> {
  await inheriting;
  const left = Object.values(plain(entry.value)?.[NOBODY] ?? {}) as unknown[][];
  return wordsIn(...left.flat());
}

/** As somebody would copy them. */
export function wordsIn(...changes: unknown[]): string {
  const texts = changes.flatMap((each) => [...textsIn(each).values()]);
  return texts
    .map(({ is }) => getTextWithoutHtmlTags(is).trim())
    .filter(Boolean)
    .join("\n\n");
}

/**
 * Hands over what was left of a record, by each window in which it stood open. Whoever asks answers for it
 * from now on.
 */
export function takeLeftChanges(name: string): unknown[] {
  const left = entry.value?.[NOBODY] as Record<string, unknown[]> | undefined;
  const changes = plain(left)?.[name];
  if (changes) delete left![name];
  return (changes ?? []).map(asKeptNow);
}

interface OlderState {
  looks?: object;
}

/** Older versions have kept profiles without what was there before, and groups one level deeper. */
function asKeptNow(changes: unknown): unknown {
  const { texts, before, after, ...more } = { ...(changes as Record<string, OlderState>) };
  if (texts) return { ...more, before: texts, after: texts };
  return after?.looks ? { before: flat(before), after: flat(after) } : changes;
}

const flat = ({ looks, ...others }: OlderState = {}) => ({ ...looks, ...others });

/** They wait for whoever opens this record. */
export function leaveChanges(name: string, changes: unknown): void {
  entry.value ??= {};
  entry.value[NOBODY] ??= {};
  const left = entry.value[NOBODY] as Record<string, unknown[]>;
  const others = plain(left)[name] ?? [];
  if (!others.some((other) => isEqual(other, changes))) left[name] = [...others, changes];
}

/** Most say what the record was like before, too. */
export function textsIn(changes: unknown): Map<string, ChangedText> {
  const { before, after } = { before: undefined, after: changes, ...(changes as object) };
  return changedTexts(before, after);
}

/** What pages that are gone have left, and what this one had open in the sign-in before, waits for who opens it. */
export function inheritChanges(): Promise<void> {
  inheriting = inherit();
  return inheriting;
}

async function inherit(): Promise<void> {
  const here = new Set([...openEditors].map(({ name }) => name));
  leave(nameOfWindow(), (name) => !here.has(name));
  const open = await otherOpenWindows();
  for (const window of Object.keys(plain(entry.value) ?? {})) {
    if ([NOBODY, nameOfWindow()].includes(window)) continue;
    if (open.has(window)) void inheritWhenGone(window);
    else {
      leave(window);
      delete entry.value![window];
    }
  }
}

async function inheritWhenGone(window: string): Promise<void> {
  if (awaited.has(window)) return;
  awaited.add(window);
  await untilGone(window);
  void inheritChanges();
}

function leave(window: string, isLeft = (_name: string) => true): void {
  const changes = entry.value?.[window];
  if (!changes) return;
  for (const name of Object.keys(changes).filter(isLeft)) {
    leaveChanges(name, plain(changes)[name]);
    delete changes[name];
  }
}

const awaited = new Set<string>();
let inheriting = inherit();
addEventListener("focus", inheritChanges);
appEvents.on("storage:opened", inheritChanges);
appEvents.on("user:signin", inheritChanges);
