import { overlayStack } from "@/ui/overlay/overlay-stack";

/** What a person clicks twice by habit or in doubt. */
const GUARDED = "button, a, [role=button]";

/**
 * What is meant for quick clicks, such as plus and minus, or the arrows of a calendar. Of the tools for a text,
 * those are not that open something.
 */
const FREE = `[data-allow-fastclick], [role=toolbar] button:not([aria-haspopup]),
  .q-date .q-btn--round, .pswp__button--arrow`;

const GUARD_TIME = 500;

/** How far a hand strays between two quick clicks, in pixels. */
const SAME_PLACE = 20;

/** The last click on a control. */
let last: { control: Element; event: MouseEvent; openedBefore: number } | undefined;

/**
 * Lets the second of two quick clicks on a control go nowhere, so that nothing is sent or opened
 * twice, and what the first has opened in its place is neither used nor closed.
 */
export function guardClicks(): void {
  document.addEventListener("click", swallowSecond, { capture: true });
  document.addEventListener("keydown", ignoreHeldEnter, { capture: true });
  // Whoever has typed something since means the next click.
  document.addEventListener("input", () => (last = undefined), { capture: true });
}

function swallowSecond(event: MouseEvent): void {
  const control = controlAt(event);
  if (isSecond(event, control) && !control?.closest(FREE)) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else if (control) {
    last = { control, event, openedBefore: overlayStack.openedSoFar };
  }
}

/** A key that is held clicks again and again: it would answer the question that it has opened. */
function ignoreHeldEnter(event: KeyboardEvent): void {
  const control = controlAt(event);
  if (event.repeat && event.key === "Enter" && control && !control.closest(FREE)) {
    event.preventDefault();
  }
}

function controlAt({ target }: Event): Element | undefined {
  return (target as Element).closest(GUARDED) ?? undefined;
}

function isSecond(event: MouseEvent, control?: Element): boolean {
  if (!last || event.timeStamp - last.event.timeStamp >= GUARD_TIME) return false;
  if (control === last.control) return true;
  // Keys click too, but at no place.
  const hasOpened = event.detail > 0 && overlayStack.openedSoFar > last.openedBefore;
  const { clientX, clientY } = last.event;
  return hasOpened && Math.hypot(event.clientX - clientX, event.clientY - clientY) <= SAME_PLACE;
}
