/*
 * Checks the colour conversions, the limits on lightness and saturation, and the choice of
 * readable text colours. One service serves all the tests, since it keeps no state. Several inputs
 * lie right at a bound, where a changed comparison or rounding shows.
 */
import { expect, test } from "vitest";
import { ColorService, getContrast } from "./color.service";

const colors = new ColorService();

// #ff0001 lies just below red: its hue of about -0.2 degrees must come out as 0, not 360. #12 has
// neither four nor seven characters and counts as black.
test.each([
  ["#42B968", { h: 139, s: 47.4, l: 49.2 }],
  ["#f00", { h: 0, s: 100, l: 50 }],
  ["#3366CC", { h: 220, s: 60, l: 50 }],
  ["#ff0001", { h: 0, s: 100, l: 50 }],
  ["#808080", { h: 0, s: 0, l: 50.2 }],
  ["#12", { h: 0, s: 0, l: 0 }],
])("%s in hue, saturation and lightness", (hex, hsl) => {
  expect(colors.getHslObject(hex)).toEqual(hsl);
});

test("a hue beyond the circle is black", () => {
  expect(colors.hslToHex(210, 50, 40)).toBe("#336699");
  expect(colors.hslToHex(-10, 100, 50)).toBe("#000000");
});

test("lightness and saturation change only beyond their bounds, else the colour stays as written", () => {
  expect(colors.lightenHexAbsoluteIfThresholdExceeded("#3366CC")).toBe("#7094db");
  expect(colors.lightenHexAbsoluteIfThresholdExceeded("#8FACE3")).toBe("#8FACE3");
  // Hue 220 has the bound 50, and a lightness of exactly 50 does not exceed it.
  expect(colors.darkenHexAbsoluteIfThresholdExceeded("#3366CC")).toBe("#3366CC");
  expect(colors.darkenHexAbsoluteIfThresholdExceeded("#3366CC", 20)).toBe("#142952");
  expect(colors.reduceSaturationHexAbsoluteIfThresholdExceeded("#E53935")).toBe("#c65654");
  expect(colors.reduceSaturationHexAbsoluteIfThresholdExceeded("#336699")).toBe("#336699");
});

test("the colours of signs turn at their own brightness", () => {
  // The two greys have luminances of about 0.262 and 0.250, on either side of the bound 0.26.
  const grounds = ["#8c8c8c", "#898989", "#FFFFFF", "#000000", ""];
  const signs = grounds.map((ground) => colors.getContrastColor(ground));
  expect(signs).toEqual(["black", "white", "black", "white", "black"]);
});

test("text in any colour can be read on the surfaces of the app, and text on any colour", () => {
  expect(getContrast("#777777", "#ffffff")).toBeCloseTo(4.48, 2);
  for (let hue = 0; hue < 360; hue += 15) {
    for (const lightness of [0, 20, 45, 60, 75, 90, 100]) {
      const color = colors.hslToHex(hue, 80, lightness);
      for (const ground of ["#f3f4f4", "#232628"]) {
        const text = colors.getReadableColor(color, ground);
        expect(getContrast(text, ground), `${text} on ${ground}`).toBeGreaterThanOrEqual(4.5);
      }
      // The contrasts of white and of black with one ground multiply to 21, so where white stays
      // below 4.5, black exceeds 4.6.
      expect(getContrast(colors.getTextColor(color), color), color).toBeGreaterThanOrEqual(4.5);
    }
  }
});
