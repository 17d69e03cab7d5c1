/** Resolves when the browser has nothing else to do. */
export function untilIdle(): Promise<unknown> {
  const whenIdle = window.requestIdleCallback ?? setTimeout;
  return new Promise((resolve) => whenIdle(resolve));
}
