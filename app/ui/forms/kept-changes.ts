import {
  getCurrentInstance,
  inject as injectFromParent,
  type InjectionKey,
  onScopeDispose,
  provide as provideToChildren,
  watch,
} from "vue";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { Live } from "@/live";
import { inject } from "@/registry";
import { findDialog } from "@/ui/modal/dialog";
import {
  areChangesStored,
  forgetChanges,
  inheritChanges,
  leaveChanges,
  openEditors,
  storeChanges,
  takeLeftChanges,
  textsIn,
} from "./left-changes";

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

/** Whoever writes nothing for so long notices no work. */
const PAUSE = 2000;
/** Not everybody pauses. */
const LONGEST_WAIT = 5000;
/** Records that the back end doesn't have yet all have this name. */
const NEW = /(^|\/)new\b/;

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

/** Whether anything stands changed, in any window of the person. */
export function hasKeptChanges(): boolean {
  storeAll();
  return areChangesStored();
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
    openEditors.add(this);
    this.findAgain();
    // The page before may have been on its way out when this one began.
    void inheritChanges().then(() => this.findAgain());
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
    if (!this.isOver) storeChanges(this.name, this.edited.takeChanges());
    this.stopWatching ??= watch(
      () => this.edited.hasChanges,
      (hasChanges) => hasChanges || this.forget(),
    );
  }

  /** What doesn't go together waits until this is saved or dropped, and the record is opened once more. */
  private findAgain(): void {
    const left = openEditors.has(this) ? takeLeftChanges(this.name) : [];
    if (left.length === 0) return;
    const present = this.edited.hasChanges ? [this.edited.takeChanges()] : [];
    const taken = [...present];
    for (const changes of left) {
      const isOther = NEW.test(this.name) ? taken.length > 0 : taken.some(sayOtherwise(changes));
      if (!isOther && this.giveBack(changes)) taken.push(changes);
      else leaveChanges(this.name, changes);
    }
    if (taken.length === present.length) return;
    this.store();
    // Somebody may have saved the same meanwhile.
    this.areBack = this.edited.hasChanges;
  }

  /** Another version of the app may have kept them in a way that this one can't read. */
  private giveBack(changes: unknown): boolean {
    try {
      this.edited.giveBack(changes);
      return true;
    } catch (error) {
      vlRemoteLogger.error("KeptChanges: Error giving back changes", error);
      return false;
    }
  }

  private forget(): void {
    this.areBack = false;
    // The same record may stand open twice.
    if (!this.stopWatching) return;
    this.stopWatching();
    this.stopWatching = undefined;
    if (!this.isOver) forgetChanges(this.name);
  }

  private end(): void {
    appEvents.emit("changes:wanted");
    openEditors.delete(this);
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

/** Whether both have rewritten the same text, each in another way. */
function sayOtherwise(changes: unknown): (others: unknown) => boolean {
  const texts = textsIn(changes);
  return (others) =>
    [...textsIn(others)].some(([place, { is }]) => (texts.get(place)?.is ?? is) !== is);
}

function storeAll(): void {
  appEvents.emit("changes:wanted");
  openEditors.forEach((changes) => changes.store());
}
// Who writes in one window is in no other: there, all is stored already.
addEventListener("blur", storeAll);
// A computer can fail while somebody writes.
let pause: ReturnType<typeof setTimeout> | undefined;
let writingSince = 0;
addEventListener("input", () => {
  if (!pause) writingSince = Date.now();
  clearTimeout(pause);
  if (openEditors.size === 0) return;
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
