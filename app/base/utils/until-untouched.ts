import { waitTogether } from "./wait-together";

/** Longer than between two turns of a wheel. */
const TURN = 150;

let touchedAt = -Infinity;
let scrolledAt = -Infinity;

/** For what the page itself does not see, such as a link that is followed. */
export function noteTouch(): void {
  touchedAt = performance.now();
}

function noteScroll(): void {
  noteTouch();
  scrolledAt = touchedAt;
}

const listening = { capture: true, passive: true };
addEventListener("pointerdown", noteTouch, listening);
addEventListener("keydown", noteTouch, listening);
addEventListener("scroll", noteScroll, listening);

/**
 * Resolves when the person has done nothing for so long: whoever has just pressed something waits for what
 * that opens, and who scrolls or types wants no stops.
 */
export function untilUntouched(forMs: number, atMostMs?: number): Promise<void> {
  return untilPast(() => touchedAt + forMs, atMostMs);
}

/** For what comes into sight while somebody scrolls, and may only be passed by. */
export function untilScrollingRests(atMostMs?: number): Promise<void> {
  return untilPast(() => scrolledAt + TURN, atMostMs);
}

async function untilPast(time: () => number, atMostMs = Infinity): Promise<void> {
  const end = performance.now() + atMostMs;
  const rest = () => Math.min(time(), end) - performance.now();
  while (rest() > 0) await waitTogether(Math.ceil(rest()));
}
