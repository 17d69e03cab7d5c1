/*
 * Checks which picture files the slides name for a given screen width, language and build setting.
 */
import { expect, test, vi } from "vitest";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { BASE_CONFIG, Config } from "@/config";
import { provide } from "@/registry";
import { IntroController } from "./intro.controller";

// The widths lie on both sides of the limit of 768, and the last row shows that the width does not
// matter when the build has one set of pictures.
test.each([
  { width: 800, distinguishPhoneAndTablet: true, kind: "tablet" },
  { width: 767, distinguishPhoneAndTablet: true, kind: "phone" },
  { width: 800, distinguishPhoneAndTablet: false, kind: "all" },
])("at $width pixels the pictures are those for $kind", ({ width, kind, ...build }) => {
  const introWalkthrough = { enabled: true, noOfSlides: 2, ...build };
  vi.spyOn(BASE_CONFIG.features, "introWalkthrough", "get").mockReturnValue(introWalkthrough);
  provide(VlLanguageService, { getLanguage: () => "de" });
  // Set before the controller is created, because the constructor reads the width and builds the
  // slides just once.
  Config.ScreenDimensions.width = width;
  expect(new IntroController({}, vi.fn()).slides.map(({ picture }) => picture)).toEqual([
    `images/intro/image_1_de_${kind}.jpg`,
    `images/intro/image_2_de_${kind}.jpg`,
  ]);
});
