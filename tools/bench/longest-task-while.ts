/** Answers the longest task of the page that measures itself, while some work goes on. */
export async function longestTaskWhile(work: () => Promise<unknown>): Promise<number> {
  let longest = 0;
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
  });
  observer.observe({ type: "longtask" });
  await work();
  // The last task is told of when it is over.
  await new Promise((done) => setTimeout(done, 200));
  observer.disconnect();
  return longest;
}
