import { wait } from "./wait";

let touchedAt = -Infinity;

/** For what the page itself does not see, such as a link that is followed. */
export function noteTouch(): void {
  touchedAt = performance.now();
}

for (const event of ["pointerdown", "keydown", "scroll"]) {
  addEventListener(event, noteTouch, { capture: true, passive: true });
}

/**
 * Resolves when the person has done nothing for so long: whoever has just pressed something waits for what
 * that opens, and who scrolls or types wants no stops.
 */
export async function untilUntouched(forMs: number, atMostMs = Infinity): Promise<void> {
  const end = performance.now() + atMostMs;
  const rest = () => Math.min(touchedAt + forMs, end) - performance.now();
  while (rest() > 0) await wait(rest());
}
