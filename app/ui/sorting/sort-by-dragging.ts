import type { SortableEvent } from "sortablejs";

/** A list whose entries people put into another order. */
export interface SortableList<T = unknown> {
  entries: T[];
  /** Whether an entry of another list may come into this one. Without it, none may. */
  mayTake?(entry: T): boolean;
  /** An entry was dropped here, and has its new place. */
  dropped(): void;
}

/** Where typing and marking text must not move the entry. */
const FIELDS = "input, textarea, select, [contenteditable=true]";

const lists = new WeakMap<Element, SortableList>();

let dragged: unknown;
let formerPlace: Node | null = null;

/** Makes the children of an element, which show the entries of a list, draggable until the answered function is called. */
export async function sortByDragging<T>(
  element: HTMLElement,
  list: SortableList<T>,
): Promise<() => void> {
  const { default: Sortable } = await import("sortablejs");
  lists.set(element, list as SortableList);
  const sortable = Sortable.create(element, {
    animation: 150,
    delay: 300,
    delayOnTouchOnly: true,
    // Some browsers drag nothing by a button of their own accord.
    forceFallback: true,
    fallbackTolerance: 5,
    filter: FIELDS,
    preventOnFilter: false,
    // Between lists that lie in one another, an entry changes places only where it clearly should.
    ...(list.mayTake && { invertSwap: true, swapThreshold: 0.9 }),
    group: { name: "sortable", put: () => list.mayTake?.(dragged as T) ?? false },
    ghostClass: "is-dragged",
    onStart: ({ item, oldIndex }) => {
      dragged = list.entries[oldIndex!];
      formerPlace = item.nextSibling;
    },
    onEnd: drop,
  });
  return () => sortable.destroy();
}

/** The page is drawn from the lists: its elements go back, and follow when the entry has moved. */
function drop({ item, from, to, oldIndex, newIndex }: SortableEvent): void {
  from.insertBefore(item, formerPlace);
  const [source, target] = [lists.get(from), lists.get(to)];
  if (!source || !target || (source === target && oldIndex === newIndex)) return;
  moveEntry(source, oldIndex!, target, newIndex!);
  target.dropped();
}

export function moveEntry<T>(
  source: Pick<SortableList<T>, "entries">,
  from: number,
  target: Pick<SortableList<T>, "entries">,
  to: number,
): void {
  const entry = source.entries[from]!;
  const remaining = source.entries.toSpliced(from, 1);
  if (source !== target) source.entries = remaining;
  const others = source === target ? remaining : target.entries;
  target.entries = others.toSpliced(to, 0, entry);
}
