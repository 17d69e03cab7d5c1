import { wait } from "./wait";

/** Rejects when the work takes longer. What comes of it later, nobody hears. */
export function inTime<T>(ms: number, work: Promise<T>): Promise<T> {
  const end = wait(ms).then(() => {
    throw new Error(`No answer within ${ms} ms`);
  });
  return Promise.race([work, end]);
}
