import type { SortableEvent } from "sortablejs";
import { HeldOver } from "./held-over";

/**
 * A list whose entries people put into another order. It may be loaded anew while one of them is in the air:
 * each element says by `data-key` whose it is.
 */
export interface SortableList<T = unknown> {
  entries: T[];
  keyOf(entry: T): string | number;
  /** Whether an entry may come to stand below another one. Without it, none may. */
  mayStandBelow?(entry: T): boolean;
  /** An entry was dropped here, and has its new place. */
  dropped(): void;
  /** An entry was dropped where it was. */
  putBack(): void;
  /** An entry was dropped onto another one. */
  droppedOnto(above: T, entry: T): void;
}

/** Where typing and marking text must not move the entry. */
const FIELDS = "input, textarea, select, [contenteditable=true]";

const MANY = 100;

/** Makes the children of an element, which show the entries of a list, draggable until the answered function is called. */
export async function sortByDragging<T>(
  element: HTMLElement,
  list: SortableList<T>,
): Promise<() => void> {
  const { default: Sortable } = await import("sortablejs");
  let heldOver: HeldOver | undefined;

  const entryOf = (child?: Element | null) =>
    list.entries.find((entry) => String(list.keyOf(entry)) === (child as HTMLElement)?.dataset.key);
  const elementOf = (entry?: T) =>
    entry && [...element.children].find((child) => entryOf(child) === entry);

  /** The page is drawn from the list: its elements go back, and follow when the entry has moved. */
  function drop({ item }: SortableEvent): void {
    const above = entryOf(heldOver?.entry);
    heldOver?.end();
    heldOver = undefined;
    const entry = entryOf(item);
    // Somebody else has deleted it meanwhile.
    if (!entry) return;
    const next = entryOf(item.nextElementSibling);
    const from = list.entries.indexOf(entry);
    const follower = list.entries[from + 1];
    // Not to the very end: the page keeps a mark of its own there, before which it puts what is new.
    const before = elementOf(list.entries[from - 1]);
    if (before) before.after(item);
    else elementOf(follower)?.before(item);
    if (above) return list.droppedOnto(above, entry);
    if (next === follower) return list.putBack();
    const others = list.entries.toSpliced(from, 1);
    list.entries = others.toSpliced(next ? others.indexOf(next) : others.length, 0, entry);
    list.dropped();
  }

  const sortable = Sortable.create(element, {
    // To move the others gently, it measures all of them each time.
    animation: element.children.length > MANY ? 0 : 150,
    delay: 300,
    delayOnTouchOnly: true,
    // Some browsers drag nothing by a button of their own accord.
    forceFallback: true,
    fallbackTolerance: 5,
    filter: FIELDS,
    preventOnFilter: false,
    ghostClass: "is-dragged",
    onStart({ item }) {
      const entry = entryOf(item);
      if (entry && list.mayStandBelow?.(entry)) heldOver = new HeldOver(element, item);
    },
    onMove: ({ related, willInsertAfter = false }, pointer) =>
      heldOver?.hasPassed(related, willInsertAfter, pointer as unknown as MouseEvent) ?? true,
    onEnd(event) {
      drop(event);
      // It waits for the click that ends a drag, and stops it. No such click comes from an element that was moved.
      setTimeout(() => element.dispatchEvent(new MouseEvent("click")));
    },
  });
  return () => sortable.destroy();
}

export function moveEntry<T>(entries: readonly T[], from: number, to: number): T[] {
  return entries.toSpliced(from, 1).toSpliced(to, 0, entries[from]!);
}
