import {
  getCurrentInstance,
  inject as injectFromParent,
  type InjectionKey,
  onScopeDispose,
  provide as provideToChildren,
  watch,
} from "vue";
import { appEvents } from "@/base/events/app-events";
import { type ChangedText, changedTexts } from "@/base/records/texts-of";
import { UserService } from "@/base/session/user.service";
import { nameOfWindow, otherOpenWindows, untilGone } from "@/base/storage/open-windows";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import { Live } from "@/live";
import { inject } from "@/registry";
import { findDialog } from "@/ui/modal/dialog";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Changes are about to be stored: whoever tells late what is being written tells it now. */
    "changes:wanted": void;
  }
}

/** What somebody edits, as `EditedRecord` does. */
export interface Keepable {
  readonly hasChanges: boolean;
  /** What stands changed, as plain data: no files, no passwords, no keys. */
  takeChanges(): unknown;
  /** Lays it over the record as it is by now. */
  giveBack(changes: unknown): void;
  reset(): void;
}

/** By the window in which it is being written, and the name of its record. */
const entry = storedEntry<Record<string, Record<string, unknown>>>("keptChanges");
/** In the place of a window: what none holds any more. */
const NOBODY = "nobody";
/** Whoever writes nothing for so long notices no work. */
const PAUSE = 2000;
/** Not everybody pauses. */
const LONGEST_WAIT = 5000;
/** Records that the back end doesn't have yet all have this name. */
const NEW = /(^|\/)new\b/;

const openHere = new Set<KeptChanges>();
const key: InjectionKey<KeptChanges> = Symbol("kept changes");

/**
 * Keeps what stands changed in an editor when nobody has decided what becomes of it: the sign-in ends, the
 * phone ends the app, a link closes all dialogs. Who opens the record again finds it there.
 *
 *     readonly edited = new EditedRecord(this.parameters.location);
 *     readonly kept = keepChanges(`location/${this.parameters.location.id}`, this.edited);
 */
export const keepChanges = (name: string, edited: Keepable) => new KeptChanges(name, edited);

/** Those of the screen around. */
export const useKeptChanges = () => injectFromParent(key, undefined);

/** What waits for who opens its record. */
export const namesOfLeftChanges = () => Object.keys(entry.value?.[NOBODY] ?? {});

/** Whether anything stands changed, in any window of the person. */
export function hasKeptChanges(): boolean {
  storeAll();
  return Object.values(plain(entry.value) ?? {}).some((changes) => Object.keys(changes).length > 0);
}

/** What was written there: some of these records can't be opened any more. */
export async function wordsOfLeftChanges(): Promise<string> {
  await inheriting;
  const left = Object.values(plain(entry.value)?.[NOBODY] ?? {}) as unknown[][];
  const texts = left.flat().flatMap((changes) => [...textsIn(changes).values()]);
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
  return changes ?? [];
}

/** They wait for whoever opens this record. */
export function leaveChanges(name: string, changes: unknown): void {
  entry.value ??= {};
  entry.value[NOBODY] ??= {};
  const left = entry.value[NOBODY] as Record<string, unknown[]>;
  const others = plain(left)[name] ?? [];
  if (!others.some((other) => isEqual(other, changes))) left[name] = [...others, changes];
}

export class KeptChanges extends Live {
  private readonly user = inject(UserService);
  private readonly signInNumber = this.user.signInNumber;
  private readonly dialog = getCurrentInstance() ? findDialog() : undefined;
  private stopWatching?: () => void;
  /** The person finds what he had written before. */
  areBack = false;

  constructor(
    public name: string,
    private readonly edited: Keepable,
  ) {
    super();
    openHere.add(this);
    this.findAgain();
    // The page before may have been on its way out when this one began.
    inheriting = inherit();
    void inheriting.then(() => this.findAgain());
    if (getCurrentInstance()) provideToChildren(key, this);
    onScopeDispose(() => this.end(), true);
  }

  /** The person does not want them any more. */
  drop(): void {
    this.edited.reset();
    this.forget();
  }

  /** The back end has given the record its id, or the editor goes on with another one. */
  rename(name: string): void {
    this.forget();
    this.name = name;
  }

  store(): void {
    if (!this.edited.hasChanges) return this.forget();
    this.put();
    this.stopWatching ??= watch(
      () => this.edited.hasChanges,
      (hasChanges) => hasChanges || this.forget(),
    );
  }

  /** What doesn't go together waits until this is saved or dropped, and the record is opened once more. */
  private findAgain(): void {
    const left = openHere.has(this) ? takeLeftChanges(this.name) : [];
    if (left.length === 0) return;
    const present = this.edited.hasChanges ? [this.edited.takeChanges()] : [];
    const taken = [...present];
    for (const changes of left) {
      const isOther = NEW.test(this.name) ? taken.length > 0 : taken.some(sayOtherwise(changes));
      if (isOther) leaveChanges(this.name, changes);
      else {
        this.edited.giveBack(changes);
        taken.push(changes);
      }
    }
    if (taken.length === present.length) return;
    this.store();
    // Somebody may have saved the same meanwhile.
    this.areBack = this.edited.hasChanges;
  }

  private put(): void {
    if (this.isOver) return;
    entry.value ??= {};
    entry.value[nameOfWindow()] ??= {};
    const ofWindow = entry.value[nameOfWindow()]!;
    const changes = this.edited.takeChanges();
    // A window that wakes up after a night has nothing new to say.
    if (!isEqual(plain(ofWindow)[this.name], changes)) ofWindow[this.name] = changes;
  }

  private forget(): void {
    this.areBack = false;
    // The same record may stand open twice.
    if (!this.stopWatching) return;
    this.stopWatching();
    this.stopWatching = undefined;
    if (!this.isOver) delete entry.value?.[nameOfWindow()]?.[this.name];
  }

  private end(): void {
    appEvents.emit("changes:wanted");
    openHere.delete(this);
    this.forget();
    const isDecided = this.dialog && !this.dialog.isCutShort;
    if (isDecided || this.isOver || !this.edited.hasChanges) return;
    leaveChanges(this.name, this.edited.takeChanges());
  }

  /** What is stored now belongs to the next sign-in. */
  private get isOver(): boolean {
    return this.signInNumber !== this.user.signInNumber;
  }
}

/** Most say what the record was like before, too. */
function textsIn(changes: unknown): Map<string, ChangedText> {
  const { before, after } = { before: undefined, after: changes, ...(changes as object) };
  return changedTexts(before, after);
}

/** Whether both have rewritten the same text, each in another way. */
function sayOtherwise(changes: unknown): (others: unknown) => boolean {
  const texts = textsIn(changes);
  return (others) =>
    [...textsIn(others)].some(([place, { is }]) => (texts.get(place)?.is ?? is) !== is);
}

/** What pages that are gone have left, and what this one had open in the sign-in before, waits for who opens it. */
async function inherit(): Promise<void> {
  const here = new Set([...openHere].map(({ name }) => name));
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
  inheriting = inherit();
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

function storeAll(): void {
  appEvents.emit("changes:wanted");
  openHere.forEach((changes) => changes.store());
}
// Who writes in one window is in no other: there, all is stored already.
addEventListener("blur", storeAll);
// A computer can fail while somebody writes.
let pause: ReturnType<typeof setTimeout> | undefined;
let writingSince = 0;
addEventListener("input", () => {
  if (!pause) writingSince = Date.now();
  clearTimeout(pause);
  if (openHere.size === 0) return;
  const rest = writingSince + LONGEST_WAIT - Date.now();
  pause = setTimeout(
    () => {
      pause = undefined;
      storeAll();
    },
    Math.min(PAUSE, rest),
  );
});
appEvents.on("storage:last-chance", storeAll);
addEventListener("focus", () => (inheriting = inherit()));
appEvents.on("storage:opened", () => (inheriting = inherit()));
appEvents.on("user:signin", () => (inheriting = inherit()));
