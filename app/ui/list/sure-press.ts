import type { Directive } from "vue";

/** In milliseconds: whoever presses so soon after a change has not seen it. */
const UNSEEN = 500;

let isAwaited = false;

/** For who has just pressed something beside the rows, such as a filter, or opened a page: what that changes at once. */
export function awaitChanges(): void {
  isAwaited = true;
  setTimeout(() => (isAwaited = false));
}

// Second clicks, which mean nothing, go no further than to the document.
document.documentElement.addEventListener("click", awaitChanges, { capture: true });

/**
 * Where the entries of a list move by themselves, as one comes, goes or rises: one that has just taken the place of
 * another takes no press that was meant for that.
 */
export class SurePress {
  /** What has changed last, and what was there before. */
  private changes: { at: number; before: readonly unknown[] }[] = [];

  constructor(
    private entries: readonly unknown[],
    private isSame: (one: unknown, other: unknown) => boolean = Object.is,
  ) {}

  changed(entries: readonly unknown[]): void {
    const isAsBefore = (entry: unknown, index: number) => entry === this.entries[index];
    if (entries.length === this.entries.length && entries.every(isAsBefore)) return;
    const now = performance.now();
    // Whoever searches the list, too, waits for the change.
    const isExpected = isAwaited || document.activeElement?.matches("[type=search]");
    const unseen = this.changes.filter(({ at }) => now - at < UNSEEN);
    this.changes = isExpected ? [] : [...unseen, { at: now, before: this.entries }];
    this.entries = entries;
  }

  /** Keys press what has the focus, wherever that is by then. */
  check(event: MouseEvent, index: number): void {
    if (index < 0) return;
    isAwaited = false;
    if (event.detail === 0) return;
    const hasTakenPlace = this.changes.some(
      ({ at, before }) =>
        event.timeStamp - at < UNSEEN &&
        index < before.length &&
        !this.isSame(before[index], this.entries[index]),
    );
    if (!hasTakenPlace) return;
    event.preventDefault();
    event.stopPropagation();
  }
}

const observers = new WeakMap<Element, MutationObserver>();

/** For a list that draws all of its rows, or for several below each other. The value selects rows that are no `li`. */
export const vSurePress: Directive<HTMLElement, string | undefined> = {
  mounted(list, { value: row = "li" }) {
    const rows = () => [...list.querySelectorAll(row)];
    const press = new SurePress(rows());
    const observer = new MutationObserver(() => press.changed(rows()));
    observer.observe(list, { childList: true, subtree: true });
    observers.set(list, observer);
    const indexOf = ({ target }: Event) => rows().findIndex((row) => row.contains(target as Node));
    list.addEventListener("click", (event) => press.check(event, indexOf(event)), {
      capture: true,
    });
  },
  beforeUnmount: (list) => observers.get(list)?.disconnect(),
};
