import { layOver } from "@/base/records/lay-over";
import { savedRecord } from "@/base/requests/saved-record";
import { SignInEnded } from "@/base/session/sign-in-ended";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { inject } from "@/registry";
import type { EditableTask, Task } from "./task";
import { TasksDataService } from "./tasks-data.service";

/** Fields as the person has found them, and what has become of them. */
export interface TaskEdit {
  before: EditableTask;
  after: EditableTask;
}

interface OpenEdits {
  /** As the back end has it, where it has just answered. */
  known: Task;
  isFresh: boolean;
  edits: TaskEdit[];
  last: Promise<unknown>;
}

/**
 * What the person has changed in tasks and the back end does not have yet. The back end takes whole tasks:
 * so the changes of one go there one after the other, each laid over what is there by then, also from others.
 * One that fails is gone, and no later one sends it.
 */
export class TaskEdits {
  private readonly user = inject(UserService);
  private readonly data = inject(TasksDataService);
  private readonly open = new Map<string, OpenEdits>();

  /** A record of the back end as the person has it. */
  applyTo(record: Task): Task {
    return (this.open.get(record.id)?.edits ?? []).reduce(lay, record);
  }

  /**
   * Answers the task as the back end has it then. `send` gets the task with the change, and as others have left
   * it. Where sending fails, `show` gets it without the change.
   */
  async save(
    task: Task,
    edit: TaskEdit,
    send: (task: Task, present: Task) => Promise<Task>,
    show: (task: Task) => void,
  ): Promise<Task> {
    const { id } = task;
    const { signInNumber } = this.user;
    const open = this.open.get(id) ?? this.begin(task);
    open.edits.push(edit);
    show(this.applyTo(open.known));

    const turn = open.last
      .then(async () => {
        if (signInNumber !== this.user.signInNumber) throw new SignInEnded();
        // The app does not hear of everything that others do. Where there is no answer, nothing is sent over it.
        if (!open.isFresh) open.known = await savedRecord(this.data.loadTask(id), "id");
        open.isFresh = false;
        open.known = await savedRecord(send(lay(open.known, edit), open.known), "id");
        open.isFresh = true;
      })
      .finally(() => open.edits.splice(open.edits.indexOf(edit), 1));
    open.last = turn.catch(() => undefined);
    try {
      await turn;
      return open.known;
    } catch (error) {
      if (signInNumber === this.user.signInNumber) show(this.applyTo(open.known));
      throw error;
    } finally {
      if (open.edits.length === 0 && this.open.get(id) === open) this.open.delete(id);
    }
  }

  clear(): void {
    this.open.clear();
  }

  private begin(task: Task): OpenEdits {
    const open = { known: plain(task), isFresh: false, edits: [], last: Promise.resolve() };
    this.open.set(task.id, open);
    return open;
  }
}

export const lay = (task: Task, { before, after }: TaskEdit) => layOver(task, before, after);
