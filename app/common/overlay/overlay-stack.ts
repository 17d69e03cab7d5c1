import { shallowReactive } from "vue";

/** Something that lies over the page: a dialog, a popup, a sheet, the photo viewer. */
export interface Overlay {
  /** Asks it to close, as Escape and the back button do. */
  dismiss(): void;
}

const overlays = shallowReactive<Overlay[]>([]);

addEventListener("keyup", (event) => {
  if (event.key === "Escape") overlayStack.dismissTopmost();
});

/**
 * All that lies over the page, lowest first. One press closes the topmost only, and only the topmost
 * takes input: what it covers is `inert`.
 */
export const overlayStack = {
  /** Puts an overlay on top until the answered function is called. */
  add(overlay: Overlay): () => void {
    overlays.push(overlay);
    return () => {
      const index = overlays.indexOf(overlay);
      if (index >= 0) overlays.splice(index, 1);
    };
  },

  /** Answers whether there was one. */
  dismissTopmost(): boolean {
    const topmost = overlays.at(-1);
    topmost?.dismiss();
    return topmost !== undefined;
  },

  /** Whether anything lies over this overlay or, without one, over the page. */
  isCovered(overlay?: Overlay): boolean {
    return overlay ? overlays.at(-1) !== overlay : overlays.length > 0;
  },
};
