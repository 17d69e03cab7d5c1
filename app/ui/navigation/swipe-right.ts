import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";

/** How far the finger must move, in pixels, and how much further to the right than up or down. */
const DISTANCE = 80;
const STRAIGHTNESS = 2;

/**
 * Calls when a finger is drawn to the right over the page, or over what lies on top of it, until the
 * answered function is called. Where the content itself moves sideways, the finger moves the content.
 */
export function onSwipeRight(callback: () => void, overlay?: Overlay): () => void {
  let start: Touch | undefined;

  function began({ touches, target }: TouchEvent): void {
    // On a page that was made larger with two fingers, one moves what is in sight.
    const isEnlarged = (window.visualViewport?.scale ?? 1) > 1;
    const isOurs =
      touches.length === 1 &&
      !isEnlarged &&
      !overlayStack.isCovered(overlay) &&
      !movesSideways(target);
    start = isOurs ? touches[0] : undefined;
    // Where the page is drawn anew meanwhile, nobody above hears what becomes of the finger.
    if (start) target!.addEventListener("touchend", ended, { passive: true, once: true });
  }
  function ended(event: Event): void {
    const [end] = (event as TouchEvent).changedTouches;
    if (!start || !end) return;
    const right = end.clientX - start.clientX;
    const aside = Math.abs(end.clientY - start.clientY);
    start = undefined;
    if (right >= DISTANCE && right >= aside * STRAIGHTNESS) callback();
  }

  document.addEventListener("touchstart", began, { passive: true });
  return () => {
    document.removeEventListener("touchstart", began);
    start = undefined;
  };
}

function movesSideways(target: EventTarget | null): boolean {
  if (!(target instanceof Element)) return false;
  if (target.closest("input, textarea, audio, video, [role=slider]")) return true;
  for (let element: Element | null = target; element; element = element.parentElement) {
    const { overflowX, touchAction } = getComputedStyle(element);
    const isWider = element.scrollWidth > element.clientWidth;
    // What takes such touches itself is a map, a frame around a part of a picture, or a row.
    if (/none|pan-y/.test(touchAction) || (isWider && /auto|scroll/.test(overflowX))) return true;
  }
  return false;
}
