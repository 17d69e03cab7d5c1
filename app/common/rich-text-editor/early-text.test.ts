import { expect, test } from "vitest";
import { withEarlyWords } from "./early-text";

test.each([
  { before: "", words: "a\nb", after: "<p>a<br>b</p>" },
  { before: "<p>&nbsp;</p>", words: "<b>", after: "<p>&lt;b&gt;</p>" },
  { before: "<p>a</p>", words: "b\n\nc", after: "<p>ab</p><p>c</p>" },
  { before: "<ul><li>a</li></ul>", words: "b", after: "<ul><li>a</li></ul><p>b</p>" },
  {
    before: "<h1>R&amp;D</h1><p>c</p>",
    words: "a",
    after: "<h1>R&amp;Da</h1><p>c</p>",
    hasTitle: true,
  },
  { before: "<h1></h1>", words: "a\n\nb", after: "<h1>a</h1><p>b</p>", hasTitle: true },
])("early words $words go on behind $before", ({ before, words, after, hasTitle }) => {
  expect(withEarlyWords({ before, words }, hasTitle)).toBe(after);
});
