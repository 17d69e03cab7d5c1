import type { SortableEvent } from "sortablejs";
import { HeldOver } from "./held-over";

/** A list whose entries people put into another order. */
export interface SortableList<T = unknown> {
  entries: T[];
  /** Whether an entry may come to stand below another one. Without it, none may. */
  mayStandBelow?(entry: T): boolean;
  /** An entry was dropped here, and has its new place. */
  dropped(): void;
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
  let formerPlace: Node | null = null;
  let heldOver: HeldOver | undefined;

  /** The page is drawn from the list: its elements go back, and follow when the entry has moved. */
  function drop({ item, oldIndex, newIndex }: SortableEvent): void {
    element.insertBefore(item, formerPlace);
    const above = heldOver?.entry && [...element.children].indexOf(heldOver.entry);
    heldOver?.end();
    heldOver = undefined;
    if (above !== undefined) {
      return list.droppedOnto(list.entries[above]!, list.entries[oldIndex!]!);
    }
    if (oldIndex === newIndex) return;
    list.entries = moveEntry(list.entries, oldIndex!, newIndex!);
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
    onStart({ item, oldIndex }) {
      formerPlace = item.nextSibling;
      if (list.mayStandBelow?.(list.entries[oldIndex!]!)) heldOver = new HeldOver(element, item);
    },
    onMove: ({ related, willInsertAfter = false }, pointer) =>
      heldOver?.hasPassed(related, willInsertAfter, pointer as unknown as MouseEvent) ?? true,
    onEnd: drop,
  });
  return () => sortable.destroy();
}

export function moveEntry<T>(entries: readonly T[], from: number, to: number): T[] {
  return entries.toSpliced(from, 1).toSpliced(to, 0, entries[from]!);
}
