import { appEvents } from "@/base/events/app-events";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { TaskWrapper } from "../task-wrapper";
import { TasksCacheService } from "../tasks-cache.service";
import type { TaskDraft } from "./task-draft";

/** A new task below its day: it is being written, or on its way to the back end. */
export interface NewTask {
  day: string;
  draft: TaskDraft;
  isOpen: boolean;
}

/** What is being written in lists of tasks. It outlives their screens, which go when many others were open. */
export class TaskDraftsService extends Live {
  /** By the id of the list in which they are written. */
  private readonly newTasks = new Map<string, NewTask[]>();
  /** Of rows that have left the screen, such as for another view. Whoever shows the task next goes on with it. */
  private readonly kept = new Map<string, TaskDraft>();

  constructor() {
    super();
    appEvents.on("user:signout", () => {
      this.newTasks.clear();
      this.kept.clear();
    });
    warnOnReloadPage(() => this.hasChanges());
  }

  newTasksOf(listId: string): readonly NewTask[] {
    return this.newTasks.get(listId) ?? [];
  }

  setNewTasks(listId: string, tasks: NewTask[]): void {
    this.newTasks.set(listId, tasks);
  }

  keep({ task }: TaskWrapper, draft?: TaskDraft): void {
    if (draft?.isChanged) this.kept.set(task.id, draft);
  }

  take(wrapper: TaskWrapper): TaskDraft | undefined {
    const draft = this.kept.get(wrapper.task.id);
    this.kept.delete(wrapper.task.id);
    if (draft) draft.wrapper = wrapper;
    return draft;
  }

  /** Of a task that is gone, nothing can be saved. */
  private hasChanges(): boolean {
    const tasks = inject(TasksCacheService);
    return (
      [...this.kept.keys()].some((id) => tasks.getCachedTask(id)) ||
      [...this.newTasks.values()].flat().some(({ draft }) => draft.isChanged)
    );
  }
}
