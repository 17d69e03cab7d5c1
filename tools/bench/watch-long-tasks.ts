import type { JSHandle, Page } from "playwright-core";

/** Browsers report only those that take longer than 50 ms. */
export function watchLongTasks(page: Page): Promise<JSHandle<number[]>> {
  return page.evaluateHandle(() => {
    const tasks: number[] = [];
    new PerformanceObserver((list) => {
      tasks.push(...list.getEntries().map(({ duration }) => duration));
    }).observe({ type: "longtask" });
    return tasks;
  });
}
