import { appEvents } from "@/base/events/app-events";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { Live } from "@/live";
import { inject } from "@/registry";
import { TaskContainersService } from "../task-containers.service";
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
    appEvents.on("task-containers:gone", ({ ids }) => ids.forEach((id) => this.bringHome(id)));
    warnOnReloadPage(() => this.hasChanges());
  }

  newTasksOf(listId: string): readonly NewTask[] {
    return this.newTasks.get(listId) ?? [];
  }

  setNewTasks(listId: string, tasks: NewTask[]): void {
    this.newTasks.set(listId, tasks);
  }

  /** It may stand in another list by now. */
  drop({ draft }: NewTask): void {
    for (const [listId, tasks] of this.newTasks) {
      if (tasks.some((entry) => entry.draft.id === draft.id)) {
        this.setNewTasks(
          listId,
          tasks.filter((entry) => entry.draft.id !== draft.id),
        );
      }
    }
  }

  keep({ task }: TaskWrapper, draft?: TaskDraft): void {
    if (!draft?.hasChanges) return;
    this.kept.set(task.id, draft);
    if (!inject(TaskContainersService).find(task.containerId)) this.bringHome(task.containerId);
  }

  take(wrapper: TaskWrapper): TaskDraft | undefined {
    const draft = this.kept.get(wrapper.task.id);
    this.kept.delete(wrapper.task.id);
    if (draft) draft.wrapper = wrapper;
    return draft;
  }

  /** When a list is gone, what was being written there stands in the one that the person has alone. */
  private bringHome(listId: string): void {
    const ownId = inject(TaskContainersService).getDefaultContainerId();
    if (!ownId) return;
    const written = this.newTasksOf(listId).filter(
      (entry) => !entry.isOpen || entry.draft.hasChanges,
    );
    this.newTasks.delete(listId);
    for (const [taskId, draft] of this.kept) {
      if (draft.wrapper?.task.containerId !== listId) continue;
      this.kept.delete(taskId);
      written.push({ day: "all", draft, isOpen: true });
    }
    for (const { draft } of written) draft.beginAnew();
    this.setNewTasks(ownId, [...this.newTasksOf(ownId), ...written]);
  }

  /** Of a task that is gone, nothing can be saved. */
  private hasChanges(): boolean {
    const tasks = inject(TasksCacheService);
    return (
      [...this.kept.keys()].some((id) => tasks.getCachedTask(id)) ||
      [...this.newTasks.values()].flat().some(({ draft }) => draft.hasChanges)
    );
  }
}
