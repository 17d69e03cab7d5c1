import { LatestQuestion } from "@/base/requests/latest-question";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import type { TaskFilter } from "@/common/tasks/task";
import { TaskChangesService } from "@/common/tasks/task-changes.service";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { Live } from "@/live";
import { inject } from "@/registry";

/** One more is asked for, to know whether there are any. */
const PAGE = 30;
/** Whoever types has not finished until then. */
const TYPING = 1500;
/** Whoever ticked by mistake has that long. */
const PAUSE = 500;

/** What is done, the last first, page by page. */
export class CompletedTasks extends Live {
  tasks: TaskWrapper[] = [];
  hasMore = false;
  readonly question = new LatestQuestion();
  private filter: TaskFilter = {};
  private readonly reopening: Record<string, ReturnType<typeof setTimeout>> = {};

  async load(filter: TaskFilter, isTyping: boolean): Promise<void> {
    const isSame = isEqual(filter, plain(this.filter));
    if (isSame && this.tasks.length > 0) return this.refresh();
    this.filter = filter;
    this.tasks = [];
    this.hasMore = false;
    await this.loadMore(isTyping ? TYPING : 0);
  }

  /** Takes over what has changed meanwhile. What shows stays until then. */
  async refresh(): Promise<void> {
    const limit = Math.max(this.tasks.length, PAGE);
    const found = await this.question.ask(() =>
      inject(TasksCacheService).loadCompletedTasks(limit + 1, 0, this.filter),
    );
    if (!found) return;
    this.hasMore = found.length > limit;
    const shown = found.slice(0, limit);
    // What is being written in its row stays there, also if the task is open again or gone.
    this.tasks.forEach((wrapper, place) => {
      if (!inject(TasksCacheService).isHeld(wrapper)) return;
      const isThere = shown.some(({ task }) => task.id === wrapper.task.id);
      if (!isThere) shown.splice(place, 0, wrapper);
    });
    this.tasks = shown;
  }

  async loadMore(delayMs = 0): Promise<void> {
    const found = await this.question.ask(
      () => inject(TasksCacheService).loadCompletedTasks(PAGE + 1, this.tasks.length, this.filter),
      { delayMs },
    );
    if (!found) return;
    this.hasMore = found.length > PAGE;
    this.tasks.push(...found.slice(0, PAGE));
  }

  isReopening({ task }: TaskWrapper): boolean {
    return task.id in this.reopening;
  }

  /** A second tick takes the first back. */
  toggle(wrapper: TaskWrapper): void {
    const { id } = wrapper.task;
    if (id in this.reopening) {
      clearTimeout(this.reopening[id]);
      delete this.reopening[id];
    } else this.reopening[id] = setTimeout(() => void this.reopen(wrapper), PAUSE);
  }

  private async reopen(wrapper: TaskWrapper): Promise<void> {
    const { id } = wrapper.task;
    try {
      await inject(TaskChangesService).updateTask(wrapper, { state: "CREATED" });
      this.tasks = this.tasks.filter(({ task }) => task.id !== id);
    } catch {
      // It stays where it was, and the person has been told.
    } finally {
      delete this.reopening[id];
    }
  }
}
