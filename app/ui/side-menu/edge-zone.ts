interface Window {
  width: number;
  height: number;
}

/** The menu's own button stands above. */
const HEADER = 90;

/**
 * How near to the left edge the mouse opens the side menu, at a height of the window. In the signed-in
 * frame only the lower part counts: people reach for the header and the first entries above it.
 */
export function edgeZone({ width, height }: Window, y: number, isLowerOnly: boolean): number {
  if (y <= HEADER) return 0;
  if (isLowerOnly && y <= (height > 1200 ? 480 : 400)) return 0;
  if (width < 1500) return 40;
  const [top, middle, below] =
    width < 1800 ? [60, 90, 100] : width < 2000 ? [50, 100, 150] : [50, 120, 220];
  if (isLowerOnly || y >= 300) return below!;
  return y < 200 ? top! : middle!;
}

/** The smallest that a mouse is meant to hit are wider. */
const STEP = 16;
/** Whoever goes along a list passes between its controls. */
const CONTROLS = "a, button, input, textarea, select, li";

/**
 * Whether a control stands between the left edge and a place on the page: whoever reaches for it, or for what
 * lies beside it, does not mean the menu, which would cover it.
 */
export function isBesideControl(x: number, y: number): boolean {
  for (let at = x; at >= 0; at -= STEP) {
    if (document.elementFromPoint(at, y)?.closest(CONTROLS)) return true;
  }
  return false;
}
