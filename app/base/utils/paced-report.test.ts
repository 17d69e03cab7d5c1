/*
 * Runs PacedReport on a fake clock and notes when it reports.
 */
import { expect, test, vi } from "vitest";
import { PacedReport } from "./paced-report";

test("who types for seven seconds is heard at once, every three seconds, and at the end", () => {
  vi.useFakeTimers();
  const start = Date.now();
  const times: number[] = [];
  const report = new PacedReport(() => times.push(Date.now() - start));
  for (let typed = 0; typed <= 7000; typed += 100) {
    report.note();
    vi.advanceTimersByTime(100);
  }
  vi.advanceTimersByTime(2000);
  // The note at 100 starts the wait that ends at 3100, the note at 3100 the next one. After the
  // last note at 7000, the pause of 500 ends at 7500.
  expect(times).toEqual([0, 3100, 6100, 7500]);

  // The first note reports at once, the second leaves news that flush tells.
  report.note();
  report.note();
  report.flush();
  expect(times).toHaveLength(6);
  vi.advanceTimersByTime(5000);
  expect(times).toHaveLength(6);
});
