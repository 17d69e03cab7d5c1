import type { Directive } from "vue";

/** In milliseconds: whoever presses so soon after a change has not seen it. */
const UNSEEN = 500;

/**
 * Where the entries of a list move by themselves, as one comes, goes or rises: one that has just taken the place of
 * another takes no press that was meant for that.
 */
export class SurePress {
  private before: readonly unknown[] = [];
  private changedAt = -UNSEEN;

  constructor(
    private entries: readonly unknown[],
    private isSame: (one: unknown, other: unknown) => boolean = Object.is,
  ) {}

  changed(entries: readonly unknown[]): void {
    const isAsBefore = (entry: unknown, index: number) => entry === this.entries[index];
    if (entries.length === this.entries.length && entries.every(isAsBefore)) return;
    // Whoever searches the list waits for the change.
    this.before = document.activeElement?.matches("[type=search]") ? [] : this.entries;
    this.entries = entries;
    this.changedAt = performance.now();
  }

  /** Keys press what has the focus, wherever that is by then. */
  check(event: MouseEvent, index: number): void {
    const isUnseen = event.detail > 0 && event.timeStamp - this.changedAt < UNSEEN;
    if (!isUnseen || index >= this.before.length) return;
    if (this.isSame(this.before[index], this.entries[index])) return;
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
