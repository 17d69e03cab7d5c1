/*
 * Checks the width of the edge zone for window widths and mouse heights around its steps.
 */
import { expect, test } from "vitest";
import { edgeZone } from "./edge-zone";

// The window is 900 high, so the lower part begins below 400: there the zone is still 0, at 401 it
// is 40.
test.each([
  { width: 1600, y: 90, isLowerOnly: false, zone: 0 },
  { width: 1600, y: 150, isLowerOnly: false, zone: 60 },
  { width: 1600, y: 250, isLowerOnly: false, zone: 90 },
  { width: 1600, y: 400, isLowerOnly: false, zone: 100 },
  { width: 2000, y: 250, isLowerOnly: false, zone: 120 },
  { width: 1600, y: 400, isLowerOnly: true, zone: 0 },
  { width: 1400, y: 401, isLowerOnly: true, zone: 40 },
  { width: 1900, y: 500, isLowerOnly: true, zone: 150 },
])("at $width px and a height of $y the edge is $zone px wide", (at) => {
  expect(edgeZone({ width: at.width, height: 900 }, at.y, at.isLowerOnly)).toBe(at.zone);
});
