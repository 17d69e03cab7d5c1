import { wait } from "./wait";

/** In milliseconds: beside it, a frame has its own work. */
const SLICE = 8;
const LONGEST_PAUSE = 100;

/** Hands out items for work that takes long. In between, the page does what else there is to do. */
export async function* inSlices<T>(items: Iterable<T>): AsyncGenerator<T> {
  let begin = performance.now();
  for (const item of items) {
    if (performance.now() - begin > SLICE) {
      await pause();
      begin = performance.now();
    }
    yield item;
  }
}

/** Browsers draw no frame between timers that are due. */
function pause(): Promise<void> {
  // Not every browser has it.
  if (!("scheduler" in window)) return wait(0);
  const pausing = scheduler.postTask(() => undefined, { priority: "background" });
  return Promise.race([pausing, wait(LONGEST_PAUSE)]);
}
