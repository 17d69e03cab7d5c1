import { wait } from "./wait";

const begun = new Map<number, Promise<void>>();

/** As `wait`, with one timer for all who begin in one moment, such as the many rows of a list. */
export function waitTogether(ms: number): Promise<void> {
  const waiting = begun.get(ms) ?? wait(ms);
  begun.set(ms, waiting);
  queueMicrotask(() => begun.delete(ms));
  return waiting;
}
