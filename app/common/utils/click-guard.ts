/** What a person clicks twice by habit or in doubt. */
const GUARDED = "button, a, [role=button]";

const GUARD_TIME = 500;

let last = { control: undefined as Element | undefined, time: 0 };

/**
 * Lets the second of two quick clicks on a control go nowhere, so that nothing is sent or opened
 * twice. Controls that are meant for quick clicks, such as plus and minus, stand in an element with
 * `data-allow-fastclick`.
 */
export function guardClicks(): void {
  document.addEventListener("click", swallowSecond, { capture: true });
  // Whoever has typed something since means the next click.
  document.addEventListener("input", () => (last.control = undefined), { capture: true });
}

function swallowSecond(event: MouseEvent): void {
  const control = (event.target as Element).closest(GUARDED) ?? undefined;
  if (!control || control.closest("[data-allow-fastclick]")) return;
  if (control === last.control && event.timeStamp - last.time < GUARD_TIME) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else {
    last = { control, time: event.timeStamp };
  }
}
