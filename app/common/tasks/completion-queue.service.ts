import { appEvents } from "@/base/events/app-events";
import { Live } from "@/live";
import { inject } from "@/registry";
import { TaskChangesService } from "./task-changes.service";
import type { TaskWrapper } from "./task-wrapper";
import { TasksCacheService } from "./tasks-cache.service";

/** Whoever ticks several tasks, or one by mistake, has that long after the last tick. */
const PAUSE = 2000;
/** For the rows to leave. */
const LEAVING = 300;

/** The tasks that are ticked, and completed in a moment. A second tick takes the first back. */
export class CompletionQueueService extends Live {
  private ticked = new Set<string>();
  private leaving = new Set<string>();
  private pause?: ReturnType<typeof setTimeout>;

  constructor() {
    super();
    appEvents.on("user:signout", () => {
      clearTimeout(this.pause);
      this.ticked.clear();
      this.leaving.clear();
    });
  }

  isTicked({ task }: TaskWrapper): boolean {
    return this.ticked.has(task.id) || this.isLeaving({ task });
  }

  isLeaving({ task }: Pick<TaskWrapper, "task">): boolean {
    return this.leaving.has(task.id);
  }

  /** While somebody ticks, nothing is to move under the hand. */
  get isBusy(): boolean {
    return this.ticked.size > 0 || this.leaving.size > 0;
  }

  toggle({ task }: TaskWrapper): void {
    if (!this.ticked.delete(task.id)) this.ticked.add(task.id);
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.completeAll(), PAUSE);
  }

  private completeAll(): void {
    if (this.ticked.size === 0) this.catchUp();
    for (const id of this.ticked) {
      this.leaving.add(id);
      setTimeout(() => void this.complete(id), LEAVING);
    }
    this.ticked.clear();
  }

  private async complete(id: string): Promise<void> {
    const wrapper = inject(TasksCacheService).getCachedTask(id);
    // Somebody may have signed out meanwhile.
    if (!wrapper || !this.leaving.has(id)) return void this.leaving.delete(id);
    try {
      await inject(TaskChangesService).updateTask(wrapper, { state: "COMPLETED" });
    } catch {
      // The task is back, and the person has been told.
    } finally {
      this.leaving.delete(id);
      this.catchUp();
    }
  }

  /** What others have done meanwhile shows now. */
  private catchUp(): void {
    if (!this.isBusy) inject(TasksCacheService).refreshTasks();
  }
}
