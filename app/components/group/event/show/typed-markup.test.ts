/*
 * Checks which "<" become plain text and which begin a tag; a case without a second string expects
 * its text back unchanged.
 */
import { expect, test } from "vitest";
import { typedMarkup } from "./typed-markup";

test.each([
  ["At <gate 2>, if a<b and c>d", "At &lt;gate 2>, if a&lt;b and c>d"],
  ["I <3 <b>cake</b>\n<br/>", "I &lt;3 <b>cake</b><br><br/>"],
  [`<a href="https://a.example" target='_blank'>`, undefined],
  ["<script>alert(1)</script>", "&lt;script>alert(1)&lt;/script>"],
])("%s shows with all its words", (text, shown = text) => {
  expect(typedMarkup(text)).toBe(shown);
});
