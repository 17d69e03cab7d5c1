/*
 * Checks how rich text becomes plain words, how long texts are cut, and how names are made
 * comparable for searches.
 */
import { expect, test } from "vitest";
import { makeSearchable } from "./make-searchable";
import { getTextWithoutHtmlTags, makeTextShorter } from "./plain-text";

test.each([
  ["<p>a</p><p>b</p>", "a b "],
  ["a<br>b<br />c", "a b c"],
  ["a&nbsp;&lt;b&gt; &amp;amp; &#39;c&#39;", "a <b> &amp; 'c'"],
  ["1 < 2 and <b>3</b> > 2", "1 < 2 and 3 > 2"],
  ["", ""],
])("the words of %j", (html, text) => expect(getTextWithoutHtmlTags(html)).toBe(text));

test("only what is too long is shortened, and no sign is cut in two", () => {
  expect(makeTextShorter("a".repeat(170))).toBe("a".repeat(170));
  // The limit counts the kept signs only; the blank and the ellipsis come on top.
  expect(makeTextShorter("a".repeat(171))).toBe(`${"a".repeat(170)} …`);
  // Each emoji takes two code units, but spreading the text counts it as one sign.
  expect(makeTextShorter("ab🙂🙂c", 3)).toBe("ab🙂 …");
});

// Ł, ø and ı do not decompose into letter and accent, so they need the table of ligatures.
test("names are found without their marks", () => {
  expect(makeSearchable("Müller Łukasz Œuvre Straße Ñandú Ærø Işık")).toBe(
    "muller lukasz oeuvre strasse nandu aero isik",
  );
});
