/** What a person clicks twice by habit or in doubt. */
const GUARDED = "button, a, [role=button]";

/** What is meant for quick clicks, such as plus and minus, or the arrows of a calendar. */
const FREE = "[data-allow-fastclick], .q-date .q-btn--round";

const GUARD_TIME = 500;

let last = { control: undefined as Element | undefined, time: 0 };

/** Lets the second of two quick clicks on a control go nowhere, so that nothing is sent or opened twice. */
export function guardClicks(): void {
  document.addEventListener("click", swallowSecond, { capture: true });
  // Whoever has typed something since means the next click.
  document.addEventListener("input", () => (last.control = undefined), { capture: true });
}

function swallowSecond(event: MouseEvent): void {
  const control = (event.target as Element).closest(GUARDED) ?? undefined;
  if (!control || control.closest(FREE)) return;
  if (control === last.control && event.timeStamp - last.time < GUARD_TIME) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else {
    last = { control, time: event.timeStamp };
  }
}
