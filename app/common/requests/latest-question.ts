import { vlRemoteLogger } from "@/common/log/remote-logger";
import { wait } from "@/common/update/delayed-calls";
import { Live } from "@/live";
import { inject } from "@/registry";
import { ServerErrorService } from "./server-error.service";

/**
 * What a screen asks the back end again and again, such as a search that follows the typing. Only the
 * answer to the latest question counts.
 */
export class LatestQuestion extends Live {
  isOpen = false;
  hasFailed = false;
  private count = 0;

  constructor(private readonly name: string) {
    super();
  }

  /** Answers nothing when the question has failed, or when a later one has taken its place. */
  async ask<T>(question: () => Promise<T>, { delayMs = 0 } = {}): Promise<T | undefined> {
    const number = ++this.count;
    const isLatest = () => number === this.count;
    this.isOpen = true;
    if (delayMs) await wait(delayMs);
    if (!isLatest()) return undefined;
    try {
      const answer = await question();
      if (!isLatest()) return undefined;
      this.hasFailed = false;
      return answer;
    } catch (error) {
      if (isLatest()) this.hasFailed = true;
      if (!inject(ServerErrorService).handleError(error, true))
        vlRemoteLogger.error(`${this.name} has failed`, error);
      return undefined;
    } finally {
      if (isLatest()) this.isOpen = false;
    }
  }

  /** Nobody waits for an answer any more. */
  drop(): void {
    this.count++;
    this.isOpen = false;
    this.hasFailed = false;
  }
}
