const ROW = ".message";
const CONTROLS = "button, a[href], input, video, [tabindex='0']";

/** Of the message in which the place lies, if it has a menu. */
export function openMenuAt(place: Element): void {
  place.closest(ROW)?.querySelector<HTMLElement>(".message__menu")?.click();
}

interface Reader {
  /** What the reader looks at. */
  middleRow: () => HTMLElement | undefined;
  /** Goes on to where one writes. */
  leave: () => void;
}

/**
 * For `v-on` of the list: with the keyboard it is one stop, however many messages it has. The arrows go from
 * one to the next, Enter opens the menu of one, Tab goes through its controls and then on to the field.
 */
export function readWithKeys({ middleRow, leave }: Reader) {
  const rowOf = (element: Element) => element.closest<HTMLElement>(ROW);

  function move(event: KeyboardEvent, step: 1 | -1): HTMLElement | undefined {
    if ((event.target as Element).closest("input, video")) return undefined;
    const row = rowOf(event.target as Element);
    if (!row) return middleRow();
    const rows = [...(event.currentTarget as Element).querySelectorAll<HTMLElement>(ROW)];
    return rows[rows.indexOf(row) + step];
  }

  function tab(event: KeyboardEvent): HTMLElement | undefined {
    const target = event.target as HTMLElement;
    const row = rowOf(target);
    const controls = [...(row?.querySelectorAll<HTMLElement>(CONTROLS) ?? [])].filter(
      (control) => control.offsetParent,
    );
    const place = controls.indexOf(target);
    if (event.shiftKey) {
      if (!row) return undefined;
      return row === target ? (event.currentTarget as HTMLElement) : (controls[place - 1] ?? row);
    }
    if (controls[place + 1]) return controls[place + 1];
    event.preventDefault();
    leave();
    return undefined;
  }

  return {
    keydown(event: KeyboardEvent) {
      if (event.key === "Enter" && (event.target as Element).matches(ROW)) {
        event.preventDefault();
        openMenuAt(event.target as Element);
      }
      const ways: Record<string, () => HTMLElement | undefined> = {
        ArrowUp: () => move(event, -1),
        ArrowDown: () => move(event, 1),
        Tab: () => tab(event),
      };
      const next = ways[event.key]?.();
      if (!next) return;
      event.preventDefault();
      next.focus();
    },
    /** Whoever comes back from the field is at the newest message, not at its last button. */
    focusin({ target, currentTarget, relatedTarget }: FocusEvent) {
      const control = target as HTMLElement;
      const comesFromOutside =
        relatedTarget && !(currentTarget as Node).contains(relatedTarget as Node);
      if (comesFromOutside && control.matches(":focus-visible")) rowOf(control)?.focus();
    },
  };
}
