/*
 * Checks that pictures are gathered by month and that the year is named for other years only.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { GalleryItem } from "@/common/groups/gallery-cache.service";
import { groupByMonth } from "./group-by-month";

afterEach(() => void vi.useRealTimers());

test("pictures stand under their months, which name a year that is not the present one", () => {
  // Fixes the present at March 2026, so the expected names do not depend on when the test runs.
  vi.useFakeTimers({ now: new Date(2026, 2, 15) });
  // Months count from 0: 2 is March.
  const days = [
    [2025, 2, 31],
    [2026, 0, 31],
    [2026, 1, 1],
    [2026, 1, 2],
  ] as const;
  const pictures = days.map(([year, month, day]) => ({
    uploadAt: new Date(year, month, day).toISOString(),
  })) as GalleryItem[];
  expect(groupByMonth(pictures).map(({ name, parts }) => [name, parts[0]!.length])).toEqual([
    ["March 2025", 1],
    ["January", 1],
    ["February", 2],
  ]);
});
