/*
 * Checks the arithmetic of placeSheet with plain boxes, so no page is needed.
 */
import { expect, test } from "vitest";
import { placeSheet, type SheetPosition } from "./place-sheet";

const sheet = { width: 200, height: 300 };
const room = { left: 0, right: 1000, top: 0, bottom: 800 };

const button = (left: number, top: number) => ({ left, top, right: left + 40, bottom: top + 40 });

// At the right edge, 940 + 5 = 945 is pulled back to 1000 - 200 - 10 = 790. At the lower edge, 745
// + 300 exceeds 800, so the sheet goes up to 700 - 300 = 400.
test.each<[string, SheetPosition | undefined, number, number, number, number]>([
  ["before its control", undefined, 500, 100, 300, 100],
  ["after it", "right", 500, 100, 545, 100],
  ["below it", "down", 500, 100, 500, 145],
  ["below and before it", "down-left", 500, 100, 300, 145],
  ["at the left edge", "left", 5, 100, 10, 100],
  ["at the right edge", "right", 900, 100, 790, 100],
  ["at the lower edge", "down-left", 500, 700, 300, 400],
])("a sheet %s", (_, position, x, y, left, top) => {
  expect(placeSheet(sheet, room, button(x, y), position)).toEqual({ left, top });
});

test("a sheet without control stands in the middle, one that is too high begins at the top", () => {
  expect(placeSheet(sheet, room)).toEqual({ left: 400, top: 250 });
  // The last allowed top, 800 - 790 - 10 = 0, lies above the first, 10, and the first wins.
  expect(placeSheet({ width: 200, height: 790 }, room, button(500, 300)).top).toBe(10);
});

test("what a phone writes at its edges stays free", () => {
  const phone = { left: 0, right: 1000, top: 24, bottom: 780 };
  expect(placeSheet(sheet, phone, button(500, 0)).top).toBe(34);
  // The sheet would end at 785, below 780, so it opens upwards: 485 - 300 = 185.
  expect(placeSheet(sheet, phone, button(500, 485)).top).toBe(185);
});
