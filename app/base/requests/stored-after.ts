import { isRefusal, RequestFailure } from "./http-client";

/**
 * What is stored after a change has failed. Without an answer, nobody knows whether the back end has made it: then it
 * is asked. Answers nothing where the change was refused, or where there is still no answer.
 */
export async function storedAfter<T>(
  failure: unknown,
  load: () => Promise<T>,
): Promise<T | undefined> {
  const isOver = failure instanceof RequestFailure && failure.isOutdated;
  return isOver || isRefusal(failure) ? undefined : load().catch(() => undefined);
}
