import { appEvents } from "@/base/events/app-events";
import { afterSignOut } from "@/base/session/sign-out";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { Live } from "@/live";
import { inject } from "@/registry";
import { TaskContainersService } from "../task-containers.service";
import type { TaskDraft } from "./task-draft";

/** A new task below its day: it is being written, or on its way to the back end. */
export interface NewTask {
  day: string;
  draft: TaskDraft;
  isOpen: boolean;
}

/** The new tasks in lists. They outlive their screens, which go when many others were open. */
export class TaskDraftsService extends Live {
  /** By the id of the list in which they are written. */
  private readonly newTasks = new Map<string, NewTask[]>();

  constructor() {
    super();
    afterSignOut(() => {
      for (const { draft } of [...this.newTasks.values()].flat()) draft.end();
      this.newTasks.clear();
    });
    appEvents.on("task-containers:gone", ({ ids }) => {
      for (const id of ids) {
        const entries = this.newTasksOf(id).filter((one) => !one.isOpen || one.draft.hasChanges);
        this.newTasks.delete(id);
        this.bringHome(entries);
      }
    });
    warnOnReloadPage(() => [...this.newTasks.values()].flat().some((one) => one.draft.hasChanges));
  }

  newTasksOf(listId: string): readonly NewTask[] {
    return this.newTasks.get(listId) ?? [];
  }

  add(listId: string, ...entries: NewTask[]): void {
    this.newTasks.set(listId, [...this.newTasksOf(listId), ...entries]);
  }

  /** It is saved, or nobody wants it. It may stand in another list by now. */
  drop({ draft }: NewTask): void {
    for (const [listId, entries] of this.newTasks) {
      const others = entries.filter((entry) => entry.draft.id !== draft.id);
      if (others.length < entries.length) this.newTasks.set(listId, others);
    }
    draft.drop();
  }

  /** When a list is gone, what was being written there stands in the one that the person has alone. */
  bringHome(entries: NewTask[]): void {
    const ownId = inject(TaskContainersService).getDefaultContainerId();
    for (const { draft } of entries) draft.beginAnew();
    if (ownId) this.add(ownId, ...entries);
  }
}
