/*
 * Checks which fonts and heading variants end up as custom properties on the root element,
 * including the fallback for unknown or absent names.
 */
import { expect, test } from "vitest";
import { FontService } from "./font.service";

const fonts = new FontService();
const styleOf = (name: string) => document.documentElement.style.getPropertyValue(name);

test("a font that is not on offer becomes the usual one", () => {
  fonts.applyHeadingFont("Comic Sans");
  fonts.applyDefaultFont(undefined);
  expect([styleOf("--headingFont"), styleOf("--defaultFont")]).toEqual([
    "Archivo Narrow",
    "Roboto",
  ]);
  expect(fonts.getFallbackHeadingFontVariant("bold")).toBe("normal");
});

test("a variant of the headings takes the place of the former one", () => {
  const variant = () =>
    ["--headingFontTransform", "--headingFontVariant", "--sideMenuHeadingFontLetterSpacing"].map(
      styleOf,
    );
  fonts.applyHeadingFontVariant("small-caps");
  expect(variant()).toEqual(["", "small-caps", ".04em"]);
  fonts.applyHeadingFontVariant("uppercase");
  // Each call writes all three properties, and an empty value removes one, so nothing of
  // small-caps is left, not even its letter spacing.
  expect(variant()).toEqual(["uppercase", "", ""]);
  fonts.applyHeadingFontVariant("normal");
  expect(variant()).toEqual(["", "", ""]);
});
