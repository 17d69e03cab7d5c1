/*
 * Sends plain text to html and back, which must give the same lines, and reads the lines of
 * headings and lists.
 */
import { expect, test } from "vitest";
import { plainTextToHtml } from "@/common/rich-text-editor/paste/plain-text";
import { linesOf } from "./lines-of";

test.each([
  "One line",
  "A line that goes ",
  "Two\nlines",
  "Two\n\nparagraphs\nand a line",
  "a < b & <b>c</b>",
  "",
])("%j is the same after it was stored", (lines) =>
  expect(linesOf(plainTextToHtml(lines))).toBe(lines),
);

test("lists and headings keep their lines", () => {
  const description = "<h2>Rules</h2><ul><li>Be <b>kind</b></li><li>Be on time</li></ul>";
  // A heading ends with two breaks and an item with one; the break after the last item is trimmed.
  expect(linesOf(description)).toBe("Rules\n\nBe kind\nBe on time");
});
