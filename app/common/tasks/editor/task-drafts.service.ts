import { appEvents } from "@/base/events/app-events";
import type { TaskWrapper } from "../task-wrapper";
import type { TaskDraft } from "./task-draft";

/**
 * What was being written in rows that have left the screen, such as for another view. Whoever shows the task
 * next goes on with it.
 */
export class TaskDraftsService {
  private readonly kept = new Map<string, TaskDraft>();

  constructor() {
    appEvents.on("user:signout", () => this.kept.clear());
  }

  keep({ task }: TaskWrapper, draft?: TaskDraft): void {
    if (draft) this.kept.set(task.id, draft);
  }

  take(wrapper: TaskWrapper): TaskDraft | undefined {
    const draft = this.kept.get(wrapper.task.id);
    this.kept.delete(wrapper.task.id);
    if (!draft?.isChanged) return undefined;
    draft.wrapper = wrapper;
    return draft;
  }
}
