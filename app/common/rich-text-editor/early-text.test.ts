/*
 * Checks both directions between stored markup and early words: joining typed words to a text, and
 * taking a text apart into words that can be changed.
 */
import { expect, test } from "vitest";
import { toGoOn, withEarlyWords } from "./early-text";

// One line break stays in the paragraph and an empty line starts a new one. Words join a last
// paragraph, but after a list they get their own.
test.each([
  { before: "", words: "a\nb", after: "<p>a<br>b</p>" },
  { before: "<p>&nbsp;</p>", words: "<b>", after: "<p>&lt;b&gt;</p>" },
  { before: "<p><b>a</b></p>", words: " b\n\nc", after: "<p><b>a</b> b</p><p>c</p>" },
  { before: "<ul><li>a</li></ul>", words: "b", after: "<ul><li>a</li></ul><p>b</p>" },
  {
    before: "<h1>R&amp;D</h1><p><b>c</b></p>",
    words: "a",
    after: "<h1>R&amp;D</h1><p><b>c</b>a</p>",
    hasTitle: true,
  },
  { before: "", words: "a\n\nb", after: "<h1>a</h1><p>b</p>", hasTitle: true },
])("early words $words go on behind $before", ({ before, words, after, hasTitle }) => {
  expect(withEarlyWords({ before, words }, hasTitle)).toBe(after);
});

test.each([
  { html: "", words: "" },
  { html: "<p>&nbsp;</p>", words: "" },
  { html: "a &lt; b", words: "a < b" },
  { html: "<p>a<br>b</p><p>c</p>", words: "a\nb\n\nc" },
  { html: "<h1>R&amp;D</h1><p>c</p>", words: "R&D\n\nc", hasTitle: true },
  { html: "<h1></h1><p>c</p>", words: "\n\nc", hasTitle: true },
  { html: "<h1>The </h1><p>&nbsp;</p>", words: "The ", hasTitle: true },
  { html: "<p>a <strong>b</strong></p>" },
  { html: '<p class="notice">a</p>' },
  { html: "<p>{###-galleryId-g1 -###}</p>" },
  { html: "<h1>a</h1><ul><li>b</li></ul>", hasTitle: true },
])("of $html, only plain lines can be changed early", ({ html, words, hasTitle }) => {
  // A case without words is one with more than plain lines: its markup must come back whole as the
  // part before.
  const early = words === undefined ? { before: html, words: "" } : { before: "", words };
  expect(toGoOn(html, hasTitle)).toEqual(early);
});
