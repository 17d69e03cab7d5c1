/*
 * Runs one stored value per row through toCellValue; what does not fit its type stays text.
 */
import { expect, test } from "vitest";
import type { CustomFieldConfig } from "@/base/tenant/tenant-properties";
import { toCellValue } from "./cell-value";

/**
 * The positions run against the order of the ids in "3,99,12", so the expected names show that the
 * stored order counts. The unknown 99 is left out.
 */
const multiSelectAttributes = [
  { multiSelectAttributeId: "3", position: 2, names: { en: "Crane" } },
  { multiSelectAttributeId: "12", position: 1, names: { en: "Forklift" } },
];

test.each<[CustomFieldConfig["type"], string | undefined, ReturnType<typeof toCellValue>]>([
  ["number", "12.50", 12.5],
  ["number", " -3e2 ", -300],
  ["number", "12,50", "12,50"],
  ["date", "1990-06-04", new Date(1990, 5, 4)],
  ["date", "in June", "in June"],
  ["multi-select", "3,99,12", "Crane; Forklift"],
  ["multi-select", "99", undefined],
  ["text", "007", "007"],
  ["number", undefined, undefined],
])("a %s with %j", (type, value, cell) => {
  const field: Partial<CustomFieldConfig> = { type, multiSelectAttributes };
  expect(toCellValue(value, field as CustomFieldConfig)).toEqual(cell);
});
