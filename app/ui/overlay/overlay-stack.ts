import { shallowReactive } from "vue";
import { onSignOut } from "@/base/session/sign-out";
import { heirOf, keepPlace } from "./focus-heirs";

/** From the lowest: what opens on a lower level lies beneath what is open on a higher one. */
const LEVELS = ["dialogs", "popups", "lock"] as const;

/** Something that lies over the page: a dialog, a popup, a sheet, the photo viewer. */
export interface Overlay {
  /** Asks it to close, as Escape and the back button do. */
  dismiss(): void;
  /** Closes without a question, for the sign-in that it belongs to has ended. Without it, it stays. */
  signedOut?(): void;
  /** Takes the focus when what should get it back is gone. */
  focus?(): void;
  /** Without one, it is among the dialogs. */
  readonly level?: (typeof LEVELS)[number];
  /** It may come at any time: whoever is typing keeps the keys until they pause. */
  readonly isPatient?: boolean;
}

interface Layer {
  overlay: Overlay;
  /** Gets the focus back. */
  focusedBefore: Element | null;
  /** Somebody is still typing below it. */
  isWaiting: boolean;
}

const layers = shallowReactive<Layer[]>([]);

/** What gets the focus back in a moment. */
let returning: Element | null = null;

/** Where the press has closed a list of choices, which the browser draws itself, only the release arrives. */
let isEscapePressed = false;

addEventListener("keydown", ({ key }) => (isEscapePressed = key === "Escape"), true);
addEventListener("keyup", ({ key }) => {
  if (key === "Escape" && isEscapePressed) overlayStack.dismissTopmost();
});

/** In milliseconds: nobody who types on stops for so long. */
const PAUSE = 300;
let typedAt = -PAUSE;
const restOfTyping = () => typedAt + PAUSE - performance.now();

// Of all that can be filled in, only texts say what was put in.
addEventListener("input", (event) => event instanceof InputEvent && (typedAt = performance.now()), {
  capture: true,
  passive: true,
});

addEventListener("focusin", ({ target }) => {
  if (target instanceof Element) keepPlace(target, layers.length === 0 && !returning);
});

/**
 * All that lies over the page, lowest first. One press closes the topmost only, and only the topmost
 * takes input: what it covers is `inert`. None says `aria-modal`, which would also silence what is
 * announced beside it, such as that something was saved.
 */
export const overlayStack = {
  /** Puts an overlay on top until the answered function is called. The focus then returns. */
  add(overlay: Overlay): () => void {
    const above = layers.find((layer) => levelOf(layer.overlay) > levelOf(overlay));
    // One that follows another at once gives the focus back to where it was before both.
    const focusedBefore = above?.focusedBefore ?? returning ?? document.activeElement;
    const isWaiting = Boolean(overlay.isPatient) && restOfTyping() > 0;
    const layer = shallowReactive({ overlay, focusedBefore, isWaiting });
    if (isWaiting) endWaiting(layer);
    returning = null;
    layers.splice(above ? layers.indexOf(above) : layers.length, 0, layer);
    const stopListening = onSignOut(() => overlay.signedOut?.());
    return () => {
      stopListening();
      remove(layer);
    };
  },

  /** Focuses something in an overlay, as soon as nothing covers that. */
  focusIn(overlay: Overlay, element?: HTMLElement | null): void {
    const above = layers[layers.findIndex((layer) => layer.overlay === overlay) + 1];
    if (above) above.focusedBefore = element ?? null;
    else element?.focus();
  },

  /** Where the outcome of an overlay shows, which gets the focus in place of what had it before. */
  goOnAt(element?: HTMLElement | null): void {
    if (returning && element) returning = element;
    else element?.focus();
  },

  /** Answers whether there was one. */
  dismissTopmost(): boolean {
    const topmost = layers.at(-1);
    topmost?.overlay.dismiss();
    return topmost !== undefined;
  },

  /** What opens later lies above, also where a dialog comes out of a sheet. */
  zIndexOf(overlay: Overlay): number {
    return 2000 + layers.findIndex((layer) => layer.overlay === overlay);
  },

  /** Whether anything lies over this overlay or, without one, over the page. */
  isCovered(overlay?: Overlay): boolean {
    return layers.findLast(({ isWaiting }) => !isWaiting)?.overlay !== overlay;
  },
};

function levelOf({ level = "dialogs" }: Overlay): number {
  return LEVELS.indexOf(level);
}

function endWaiting(layer: Layer): void {
  const rest = restOfTyping();
  if (rest > 0) return void setTimeout(() => endWaiting(layer), rest);
  layer.focusedBefore = document.activeElement;
  layer.isWaiting = false;
}

function remove(layer: Layer): void {
  const index = layers.indexOf(layer);
  if (index < 0) return;
  layers.splice(index, 1);
  const above = layers[index];
  if (above) {
    above.focusedBefore = layer.focusedBefore;
  } else {
    returning = layer.isWaiting ? document.activeElement : layer.focusedBefore;
    // What was covered takes the focus only when it has been drawn anew.
    setTimeout(returnFocus);
  }
}

function returnFocus(): void {
  if (!returning) return;
  // A button that was clicked has the focus on a part of itself that no key works on.
  const control = heirOf(returning.closest("button") ?? returning);
  returning = null;
  if (control instanceof HTMLElement) control.focus();
  // Nothing had it before. What has closed still shows for a moment, and would keep it as long.
  const { activeElement } = document;
  if (control === document.body && layers.length === 0) (activeElement as HTMLElement).blur();
  if (document.activeElement !== control) layers.at(-1)?.overlay.focus?.();
}
