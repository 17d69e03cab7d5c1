/** What the keyboard stops at. Where somebody writes is not among it: on phones, its keyboard would open. */
const STOP =
  ':is(a[href], button, summary, [tabindex="0"], input:is([type="checkbox"], [type="radio"])):not([tabindex="-1"])';
const TICK = ':is([type="checkbox"], [type="radio"], [role="checkbox"], [role="switch"])';

/** What had the keyboard's focus and may still get it back. */
const kept = new Set<Element>();
/** What stands next to something that has gone. */
const heirs = new WeakMap<Element, HTMLElement>();

const observer = new MutationObserver((changes) => {
  for (const element of kept) {
    if (element.isConnected || heirs.has(element)) continue;
    // Some parts take themselves apart before they go.
    let lost: Node = element;
    for (const { target, removedNodes, previousSibling, nextSibling } of changes) {
      if (![...removedNodes].some((node) => node.contains(lost))) continue;
      lost = target;
      if (!target.isConnected) continue;
      const came = cameInPlace(target, previousSibling, nextSibling);
      const heir = findHeir(element, target as Element, previousSibling, came);
      if (heir) heirs.set(element, heir);
    }
  }
  const isEnabled = (element: Element) =>
    !element.matches(":disabled") &&
    changes.some(({ type, target }) => type === "attributes" && target === element);
  const back = [...kept].findLast(isEnabled);
  // Whoever has removed it may know better where to go on.
  setTimeout(() => goOn(back));
});

/** Remembers the place of what has the focus; `alone`: nothing else waits to get it back. */
export function keepPlace(element: Element, alone: boolean): void {
  if (alone) {
    observer.disconnect();
    kept.clear();
  }
  if (!element.matches(":focus-visible")) return;
  // The latest stands last, also where somebody comes back to it.
  kept.delete(element);
  kept.add(element);
  // A button that can't be pressed while it is at work loses the focus.
  observer.observe(element, { attributeFilter: ["disabled"] });
  for (let place = element.parentElement; place; place = place.parentElement) {
    observer.observe(place, { childList: true });
  }
}

/** For whoever takes something away and knows better where to go on than its neighbours. */
export function setHeir(leaving: Element, heir: HTMLElement): void {
  for (const element of kept) if (leaving.contains(element)) heirs.set(element, heir);
}

/** For whoever goes on by hand: what is carried elsewhere leaves the focus to none of its neighbours. */
export function leavePlace(element: HTMLElement): void {
  kept.delete(element);
  element.blur();
}

/** The element or, when it has gone, what now stands in its place. */
export function heirOf(element: Element): Element {
  const heir = element.isConnected ? undefined : heirs.get(element);
  return heir ? heirOf(heir) : element;
}

/**
 * A ticked task leaves its list, and the keyboard goes on with the next one, not at the top of the page. `back`:
 * what can be pressed again.
 */
function goOn(back?: Element): void {
  const last = back ?? [...kept].at(-1);
  if (!last || document.activeElement !== document.body) return;
  const heir = heirOf(last);
  if (heir instanceof HTMLElement && (back || heir !== last)) heir.focus({ preventScroll: true });
}

/** An editor makes room for the entry that was edited. Without one, what follows has moved up. */
function cameInPlace(place: Node, before: Node | null, after: Node | null): Node | null {
  if (!before) return place.firstChild;
  return before.parentNode === place ? before.nextSibling : after;
}

/** The next entry, else the one before, else what follows or precedes their list. Never on another page. */
function findHeir(
  lost: Element,
  place: Element,
  before: Node | null,
  after: Node | null,
): HTMLElement | undefined {
  if (!place.closest("main, [role=dialog], section[aria-label]")) return undefined;
  for (let node = after; node; node = node.nextSibling) {
    const stop = firstStop(node, lost);
    if (stop) return stop;
  }
  for (let node = before; node; node = node.previousSibling) {
    const stop = firstStop(node, lost);
    if (stop) return stop;
  }
  const { parentElement, previousSibling, nextSibling } = place;
  return parentElement ? findHeir(lost, parentElement, previousSibling, nextSibling) : undefined;
}

/** Only who ticks one entry after the other comes to a tick. Everybody else would set it by mistake. */
function firstStop(node: Node, lost: Element): HTMLElement | undefined {
  if (!(node instanceof HTMLElement)) return undefined;
  const stops = [node, ...node.querySelectorAll<HTMLElement>(STOP)];
  const isOpen = (stop: HTMLElement) =>
    stop.matches(`${STOP}:not(:disabled)`) && stop.checkVisibility();
  const isTick = (stop: HTMLElement) => stop.matches(TICK) && !lost.matches(TICK);
  return stops.find((stop) => !isTick(stop) && isOpen(stop)) ?? stops.find(isOpen);
}
