import { vlRemoteLogger } from "@/base/log/remote-logger";
import { wait } from "@/base/utils/wait";
import { Live } from "@/live";
import { RequestFailure } from "./http-client";

/**
 * What a screen asks the back end again and again, such as a search that follows the typing. Only the
 * answer to the latest question counts.
 */
export class LatestQuestion extends Live {
  isOpen = false;
  hasFailed = false;
  private count = 0;

  /** Answers nothing when the question has failed, or when a later one has taken its place. */
  async ask<T>(question: () => Promise<T>, { delayMs = 0 } = {}): Promise<T | undefined> {
    const number = ++this.count;
    this.isOpen = true;
    if (delayMs) await wait(delayMs);
    if (number !== this.count) return undefined;

    let answer: T | undefined;
    let hasFailed = false;
    try {
      answer = await question();
    } catch (error) {
      hasFailed = true;
      // Failed requests are in the log already.
      if (!(error instanceof RequestFailure)) vlRemoteLogger.error("LatestQuestion", error);
    }
    if (number !== this.count) return undefined;
    this.isOpen = false;
    this.hasFailed = hasFailed;
    return answer;
  }

  /** Nobody waits for an answer any more. */
  drop(): void {
    this.count++;
    this.isOpen = false;
    this.hasFailed = false;
  }
}
