/*
 * Pins the step to megabytes: 1,048,575 bytes still round to "1,024 KB".
 */
import { expect, test } from "vitest";
import { describeSize } from "./document-facts";

test.each([
  [84 * 1024, "84 KB"],
  [1024 ** 2 - 1, "1,024 KB"],
  [1024 ** 2, "1.0 MB"],
])("%i bytes are %s", (bytes, text) => {
  expect(describeSize(bytes)).toBe(text);
});
