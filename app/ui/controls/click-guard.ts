/** What sends or opens something: pressed twice by habit or in doubt, it is meant once. */
const ONCE = "button, a, summary, [role=button]";

/** All that can be pressed. */
const CONTROL = `${ONCE}, label, input, [tabindex]`;

/**
 * What is meant for quick clicks, such as plus and minus, or the arrows of a calendar. Of the tools for a text,
 * those are not that open something.
 */
const FREE = `[data-allow-fastclick], [role=toolbar] button:not([aria-haspopup]),
  .q-date .q-btn--round, .pswp__button--arrow`;

const GUARD_TIME = 500;

/** How far a hand strays between two quick clicks, in pixels. */
const SAME_PLACE = 20;

/** The last click that counted. */
let last: { control: Element; event: MouseEvent } | undefined;

/**
 * The second of two quick clicks means what the first one did, and goes nowhere: nothing is sent or opened twice,
 * and whatever has come to lie there since is neither used nor closed.
 */
export function guardClicks(): void {
  document.addEventListener("click", swallowSecond, { capture: true });
  document.addEventListener("mousedown", keepFocus, { capture: true });
  document.addEventListener("keydown", ignoreHeldEnter, { capture: true });
  // Whoever has typed something since means the next click.
  document.addEventListener("input", (event) => event instanceof InputEvent && (last = undefined), {
    capture: true,
  });
}

function swallowSecond(event: MouseEvent): void {
  const control = controlAt(event.target as Element);
  if (isSecond(event, control)) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else if (control.matches(ONCE) || (event.detail > 0 && control === controlUnder(event))) {
    // Not where a button has clicked on its hidden field, nor where a press has slipped from one control to another.
    last = { control, event };
  }
}

/** It stays where the first click has led it, such as to the field of a dialog. */
function keepFocus(press: MouseEvent): void {
  if (isSecond(press, controlAt(press.target as Element))) press.preventDefault();
}

/** A key that is held clicks again and again: it would answer the question that it has opened. */
function ignoreHeldEnter(event: KeyboardEvent): void {
  const control = controlAt(event.target as Element);
  if (event.repeat && event.key === "Enter" && isMeantOnce(control)) event.preventDefault();
}

function isSecond(event: MouseEvent, control: Element): boolean {
  if (!last || event.timeStamp - last.event.timeStamp >= GUARD_TIME) return false;
  if (control === last.control) return isMeantOnce(control);
  const { clientX: x, clientY: y } = last.event;
  const isNear = Math.hypot(event.clientX - x, event.clientY - y) <= SAME_PLACE;
  // Keys click too, but at no place.
  return event.detail > 0 && isNear && controlUnder(last.event) !== last.control;
}

const isMeantOnce = (control: Element) => control.matches(ONCE) && !control.closest(FREE);

function controlUnder({ clientX, clientY }: MouseEvent): Element | null {
  const element = document.elementFromPoint(clientX, clientY);
  return element && controlAt(element);
}

/** A field and its label are one. Where there is no control, the bare ground stands for it. */
function controlAt(element: Element): Element {
  const control = element.closest(CONTROL) ?? element;
  return (control instanceof HTMLLabelElement && control.control) || control;
}
