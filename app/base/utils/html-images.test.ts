/*
 * Checks both image helpers on one text whose tags differ in quotes and closing.
 */
import { expect, test } from "vitest";
import { getFirstImageUrl, removeImageTags } from "./html-images";

test("images are found and removed however their tags are written", () => {
  // The greater-than sign inside alt would end the tag too early for a simple pattern.
  const html = `<p>a<img alt="x > y" src='one.png' /><img class="b" src="two.png">c</p>`;
  expect(getFirstImageUrl(html)).toBe("one.png");
  expect(removeImageTags(html)).toBe("<p>ac</p>");
  expect(getFirstImageUrl("<p>a</p>")).toBeUndefined();
});
