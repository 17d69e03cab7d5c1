/*
 * Checks the computed corner of a sheet against a window of 1000 by 800, with a control of 40 by
 * 40 pixels.
 */
import { expect, test } from "vitest";
import { placeSheet, type SheetPosition } from "./place-sheet";

const sheet = { width: 200, height: 300 };
const screen = { width: 1000, height: 800 };

const button = (left: number, top: number) => ({ left, top, right: left + 40, bottom: top + 40 });

// At the right edge, 940 + 5 = 945 is cut to 1000 - 200 - 10 = 790. At the lower edge, 745 + 300
// exceeds 800, so the sheet goes above its control: 700 - 300 = 400.
test.each<[string, SheetPosition | undefined, number, number, number, number]>([
  ["before its control", undefined, 500, 100, 300, 100],
  ["after it", "right", 500, 100, 545, 100],
  ["below it", "down", 500, 100, 500, 145],
  ["below and before it", "down-left", 500, 100, 300, 145],
  ["at the left edge", "left", 5, 100, 10, 100],
  ["at the right edge", "right", 900, 100, 790, 100],
  ["at the lower edge", "down-left", 500, 700, 300, 400],
])("a sheet %s", (_, position, x, y, left, top) => {
  expect(placeSheet(sheet, screen, button(x, y), position)).toEqual({ left, top });
});

test("a sheet without control stands in the middle, one that is too high begins at the top", () => {
  expect(placeSheet(sheet, screen)).toEqual({ left: 400, top: 250 });
  // Here the upper margin wins over the lower one.
  expect(placeSheet({ width: 200, height: 790 }, screen, button(500, 300)).top).toBe(10);
});
