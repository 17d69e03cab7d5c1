/** What a person clicks twice by habit or in doubt. */
const GUARDED = "button, a, [role=button]";

const QUICK = "[data-allow-fastclick]";

const GUARD_TIME = 500;

/** How far a hand strays between two quick clicks, in pixels. */
const SAME_PLACE = 20;

let last: { control?: Element; time: number; x: number; y: number } = { time: -1, x: 0, y: 0 };

/**
 * Lets the second of two quick clicks on a control go nowhere, so that nothing is sent or opened
 * twice, and what the first has opened in its place is neither used nor closed. Controls that are
 * meant for quick clicks, such as plus and minus, stand in an element with `data-allow-fastclick`.
 */
export function guardClicks(): void {
  document.addEventListener("click", swallowSecond, { capture: true });
  document.addEventListener("keydown", ignoreHeldEnter, { capture: true });
  // Whoever has typed something since means the next click.
  document.addEventListener("input", () => (last.control = undefined), { capture: true });
}

function swallowSecond(event: MouseEvent): void {
  const control = controlAt(event);
  if (control?.closest(QUICK)) return;
  if (isSecond(event, control)) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else if (control) {
    last = { control, time: event.timeStamp, x: event.clientX, y: event.clientY };
  }
}

/** A key that is held clicks again and again: it would answer the question that it has opened. */
function ignoreHeldEnter(event: KeyboardEvent): void {
  const control = controlAt(event);
  if (event.repeat && event.key === "Enter" && control && !control.closest(QUICK)) {
    event.preventDefault();
  }
}

function controlAt({ target }: Event): Element | undefined {
  return (target as Element).closest(GUARDED) ?? undefined;
}

function isSecond({ timeStamp, detail, clientX, clientY }: MouseEvent, control?: Element): boolean {
  if (!last.control || timeStamp - last.time >= GUARD_TIME) return false;
  // Keys click too, but at no place.
  const distance = detail > 0 ? Math.hypot(clientX - last.x, clientY - last.y) : Infinity;
  return control === last.control || distance <= SAME_PLACE;
}
