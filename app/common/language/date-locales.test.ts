/*
 * Checks the German month names, short and long, after loadDateLocale has brought them.
 */
import dayjs from "dayjs";
import { expect, test } from "vitest";
import { loadDateLocale } from "./date-locales";

test("German months have three letters", async () => {
  await loadDateLocale("de");
  expect(dayjs("2024-03-05").locale("de").format("D. MMM MMMM")).toBe("5. Mär März");
});
