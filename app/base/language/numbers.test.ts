/*
 * Checks the grouping and decimal signs of one number in three languages; the language is shared
 * state, so it goes back to English afterwards.
 */
import { afterEach, expect, test } from "vitest";
import { dateLanguage } from "./date-locales";
import type { UiLanguage } from "./languages";
import { writeNumber } from "./numbers";

afterEach(() => (dateLanguage.value = "en"));

test.each<[UiLanguage, string]>([
  ["en", "12,345.5"],
  ["de", "12.345,5"],
  ["pt", "12\u00A0345,5"],
])("in %s a number is %s", (language, written) => {
  dateLanguage.value = language;
  expect(writeNumber(12345.5)).toBe(written);
});
