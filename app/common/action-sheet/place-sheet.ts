interface Size {
  width: number;
  height: number;
}

type Box = Pick<DOMRect, "left" | "right" | "top" | "bottom">;

/** On which side of its control a sheet opens. */
export type SheetPosition = "left" | "right" | "down" | "down-left";

/** What stays free between a sheet and the edges of the window, and between it and its control. */
const MARGIN = 10;
const GAP = 5;

/** Where a sheet goes: beside its control, without one into the middle, and never out of the window. */
export function placeSheet(
  sheet: Size,
  screen: Size,
  control?: Box,
  position: SheetPosition = "left",
): { left: number; top: number } {
  if (!control) {
    return { left: (screen.width - sheet.width) / 2, top: (screen.height - sheet.height) / 2 };
  }
  const left = {
    left: control.left - sheet.width,
    right: control.right + GAP,
    down: control.left,
    "down-left": control.left - sheet.width,
  }[position];
  const top = position.startsWith("down") ? control.bottom + GAP : control.top;
  const isTooLow = top + sheet.height > screen.height;
  return {
    left: within(left, screen.width - sheet.width),
    top: within(isTooLow ? control.top - sheet.height : top, screen.height - sheet.height),
  };
}

function within(edge: number, last: number): number {
  return Math.max(MARGIN, Math.min(edge, last - MARGIN));
}
