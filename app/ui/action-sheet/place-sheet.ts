interface Size {
  width: number;
  height: number;
}

type Box = Pick<DOMRect, "left" | "right" | "top" | "bottom">;

/** On which side of its control a sheet opens. */
export type SheetPosition = "left" | "right" | "down" | "down-left";

/** What stays free between a sheet and the edges of the room for it, and between it and its control. */
const MARGIN = 10;
const GAP = 5;

/** Where a sheet goes: beside its control, without one into the middle, and never out of the room. */
export function placeSheet(
  sheet: Size,
  room: Box,
  control?: Box,
  position: SheetPosition = "left",
): { left: number; top: number } {
  if (!control) {
    return {
      left: (room.left + room.right - sheet.width) / 2,
      top: (room.top + room.bottom - sheet.height) / 2,
    };
  }
  const left = {
    left: control.left - sheet.width,
    right: control.right + GAP,
    down: control.left,
    "down-left": control.left - sheet.width,
  }[position];
  const top = position.startsWith("down") ? control.bottom + GAP : control.top;
  const isTooLow = top + sheet.height > room.bottom;
  return {
    left: within(left, room.left, room.right - sheet.width),
    top: within(isTooLow ? control.top - sheet.height : top, room.top, room.bottom - sheet.height),
  };
}

function within(edge: number, first: number, last: number): number {
  return Math.max(first + MARGIN, Math.min(edge, last - MARGIN));
}
