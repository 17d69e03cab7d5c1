/*
 * Checks which texts count as one to three emoji, spaces between them allowed.
 */
import { expect, test } from "vitest";
import { isEmojiOnly } from "./is-emoji-only";

test.each([
  ["👍", true],
  ["❤️ 👩‍👩‍👧‍👦🇩🇪", true],
  ["👍🏽👍🏽👍🏽👍🏽", false],
  ["3", false],
  ["ok 👍", false],
  ["", false],
])("%s", (text, isOnly) => expect(isEmojiOnly(text)).toBe(isOnly));
