import { generateUuid } from "@/base/utils/generate-uuid";

/**
 * What is being written in one window stands in the storage of all. Who finds something there asks here
 * whether it is still open in another one, or was left by a page that is gone.
 */
const PREFIX = "vlWindow-";
const ownName = generateUuid();
let isHeld = false;

/** Marks what is being worked on in this window. A page that is loaded again has another name. */
export function nameOfWindow(): string {
  if (!isHeld) hold();
  isHeld = true;
  return ownName;
}

/** The browser ends it when the page is gone, also after a crash. */
function hold(): void {
  navigator.locks?.request(PREFIX + ownName, () => new Promise(() => {})).catch(() => undefined);
}

// Some browsers end it as soon as the page is left, and show the same page to whoever comes back.
addEventListener("pageshow", ({ persisted }) => {
  if (persisted && isHeld) hold();
});

/** Resolves when a window is gone. A page that is loaded again can begin before the old one has ended. */
export async function untilGone(window: string): Promise<void> {
  await navigator.locks?.request(PREFIX + window, () => undefined);
}

/** Those of the other windows in which something has been worked on. Old phones have only one window. */
export async function otherOpenWindows(): Promise<Set<string>> {
  const { held = [] } = (await navigator.locks?.query()) ?? {};
  const names = held.flatMap(({ name = "" }) => name.split(PREFIX).slice(1));
  return new Set(names.filter((name) => name !== ownName));
}

/** What would be made twice if two windows did it at once. */
export const oneWindowAtATime = <T>(name: string, work: () => Promise<T>): Promise<T> =>
  navigator.locks ? navigator.locks.request(name, work) : work();
