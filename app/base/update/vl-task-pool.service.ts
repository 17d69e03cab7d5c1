import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";

type Task<T> = () => Promise<T>;

interface QueuedTask {
  needsSignIn: boolean;
  start: () => void;
  drop: () => void;
}

const USUAL_LIMIT = 5;
/** After this time a running task lets the next one start. */
const SLOW_TASK = 5000;

/**
 * Runs the app's background loads, a few at a time and first come, first served. Those that need a
 * sign-in are dropped without one: their promise then resolves without value.
 */
export class VlTaskPoolService {
  private readonly user = inject(UserService);
  private readonly queue: QueuedTask[] = [];
  private limit = USUAL_LIMIT;
  private running = 0;

  runWithLowPrio<T>(type: string, task: Task<T>): Promise<T | undefined> {
    return this.enqueue(type, task, true);
  }

  runWithLowPrioWithoutSignInCheck<T>(type: string, task: Task<T>): Promise<T | undefined> {
    return this.enqueue(type, task, false);
  }

  /** Coming back to the app, new tasks need not wait for those that were running. */
  increaseMaxParallelTasksTemporary(): void {
    this.limit += this.running;
  }

  private async enqueue<T>(
    type: string,
    task: Task<T>,
    needsSignIn: boolean,
  ): Promise<T | undefined> {
    if (needsSignIn && !this.user.signedIn()) return undefined;
    if (this.running < this.limit) return this.run(type, task);
    return new Promise<T | undefined>((resolve) => {
      this.queue.push({
        needsSignIn,
        start: () => resolve(this.run(type, task)),
        drop: () => resolve(undefined),
      });
    });
  }

  private async run<T>(type: string, task: Task<T>): Promise<T> {
    this.running++;
    // A slow task goes on counting as running while the queue moves on past it.
    const slow = setTimeout(() => {
      this.complete();
      this.running++;
    }, SLOW_TASK);
    try {
      return await start(type, task);
    } finally {
      clearTimeout(slow);
      this.complete();
    }
  }

  private complete(): void {
    this.running--;
    if (this.running === 0) this.limit = USUAL_LIMIT;
    const next = this.queue.shift();
    if (!next) return;
    if (next.needsSignIn && !this.user.signedIn()) next.drop();
    else next.start();
  }
}

function start<T>(type: string, task: Task<T>): Promise<T> {
  try {
    return task();
  } catch (error) {
    vlRemoteLogger.error(`VlTaskPoolService: Error starting callback, type '${type}'`, error);
    throw error;
  }
}
