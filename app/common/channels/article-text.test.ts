/*
 * Checks that a translation into Japanese is filed under the app's own language: articleText then
 * finds the Japanese heading without being told a wanted language, and the English content where
 * Japanese has none.
 */
import { expect, test } from "vitest";
import { articleText, translatedTexts } from "./article-text";

test("a translation shows before the texts from which it was made, in whatever language it is", () => {
  const languages = {
    en: { heading: "News", contentText: "<p>All is well</p>" },
    ja: { heading: "ニュース" },
  };
  const translated = translatedTexts(languages, "ja");
  expect(articleText(translated, "heading")).toBe("ニュース");
  expect(articleText(translated, "contentText")).toBe("<p>All is well</p>");
  expect(articleText(languages, "heading")).toBe("News");
});
