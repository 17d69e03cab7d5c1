import { afterSignOut } from "@/base/session/sign-out";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { inTime } from "@/base/utils/in-time";
import { Live } from "@/live";
import { inject } from "@/registry";
import { TaskChangesService } from "./task-changes.service";
import type { TaskWrapper } from "./task-wrapper";
import { TasksCacheService } from "./tasks-cache.service";

/** Whoever ticks several tasks, or one by mistake, has that long after the last tick. */
const PAUSE = 2000;
/** For the rows to leave. */
const LEAVING = 300;
const LONGEST_WAIT = 3000;

/**
 * By the id of a task, when it was last completed before. The next start goes on with those of a page that was
 * closed within the pause.
 */
const ticked = storedEntry<Record<string, { lastCompleted?: string }>>("tickedTasks", {
  isOfWindow: true,
});

/** The tasks that are ticked, and completed in a moment. A second tick takes the first back. */
export class CompletionQueueService extends Live {
  private leaving = new Set<string>();
  private pause?: ReturnType<typeof setTimeout>;

  constructor() {
    super();
    afterSignOut(() => {
      clearTimeout(this.pause);
      this.leaving.clear();
    });
  }

  /** With what the last page has left. */
  start(): void {
    if (this.isBusy) this.completeSoon();
  }

  isTicked({ task }: TaskWrapper): boolean {
    return Boolean(ticked.value?.[task.id]) || this.isLeaving({ task });
  }

  isLeaving({ task }: Pick<TaskWrapper, "task">): boolean {
    return this.leaving.has(task.id);
  }

  /** While somebody ticks, nothing is to move under the hand. */
  get isBusy(): boolean {
    return this.tickedIds.length > 0 || this.leaving.size > 0;
  }

  toggle({ task }: TaskWrapper): void {
    ticked.value ??= {};
    if (ticked.value[task.id]) delete ticked.value[task.id];
    else ticked.value[task.id] = { lastCompleted: task.lastCompleted };
    this.completeSoon();
  }

  /** For whoever signs out. It waits no longer than people do. */
  async completeNow(): Promise<void> {
    clearTimeout(this.pause);
    const ids = this.tickedIds;
    for (const id of ids) this.leaving.add(id);
    const work = Promise.all(ids.map((id) => this.complete(id)));
    await inTime(LONGEST_WAIT, work).catch(() => undefined);
  }

  private get tickedIds(): string[] {
    return Object.keys(ticked.value ?? {});
  }

  private completeSoon(): void {
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.completeAll(), PAUSE);
  }

  private completeAll(): void {
    const ids = this.tickedIds;
    if (ids.length === 0) this.catchUp();
    for (const id of ids) {
      this.leaving.add(id);
      setTimeout(() => void this.complete(id), LEAVING);
    }
  }

  private async complete(id: string): Promise<void> {
    const wrapper = inject(TasksCacheService).getCachedTask(id);
    const tick = plain(ticked.value?.[id]);
    if (tick) delete ticked.value![id];
    // Somebody may have taken it back in the last moment, or signed out.
    if (!wrapper || !tick || !this.leaving.has(id)) return void this.leaving.delete(id);
    try {
      await inject(TaskChangesService).complete(wrapper, tick);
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
