/*
 * Sends what people change in tasks, their comments and the watch flag to the data service, and
 * lets `told` report what fails. Changes of fields go through `send` into the queue of
 * `cache.edits`, which shows them on the wrapper first and calls `write` when their turn has come;
 * `cache.take` then brings the answer into the cache. New tasks, copies and comments go through
 * `createOnce`, which gets the records known here and a way to load those of the back end.
 * Comments and the watch flag bypass the queue and are set on the wrapper's record directly.
 */
import { t, type TextKey } from "@/base/language/texts";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { EditableTask, FieldsOfBackEnd, Task, TaskComment } from "./task";
import { TaskContainersService } from "./task-containers.service";
import { lay, type TaskEdit } from "./task-edits";
import type { TaskWrapper } from "./task-wrapper";
import { MOST_OPEN_TASKS, TasksCacheService } from "./tasks-cache.service";
import { TasksDataService } from "./tasks-data.service";

/**
 * An edit is laid over the whole task, so these fields would travel along if `write` did not strip
 * them. `satisfies` refuses a name that FieldsOfBackEnd lacks, but does not notice a missing one:
 * a field added there has to be added here too.
 */
const FIELDS_OF_BACK_END = [
  "comments",
  "historyEntries",
  "watched",
  "trash",
  "createdAt",
  "createdBy",
  "lastModifiedAt",
  "lastModifiedBy",
] satisfies (keyof FieldsOfBackEnd)[];

const NOT_SAVED: [TextKey, TextKey] = [
  "tasks.notification.body.error_saving_task",
  "tasks.notification.title.error_saving_task",
];

/**
 * What people do with tasks. Whoever shows a task follows at once. What fails is taken back and rejects,
 * and the person has been told why.
 */
export class TaskChangesService {
  private readonly data = inject(TasksDataService);
  private readonly cache = inject(TasksCacheService);
  private readonly notifications = inject(NotificationFactory);

  async createTask(task: EditableTask, editor: object): Promise<TaskWrapper> {
    // Settled once, because the wanted record, the lookup and the request must all name the same
    // list.
    const containerId = inject(TaskContainersService).idForNewTask(task.containerId);
    const answer = createOnce<Task>(
      {
        place: "tasks",
        wanted: { ...task, title: task.title?.trim(), containerId, createdBy: this.me },
        id: "id",
        known: this.openTasks,
        load: () => this.loadOpenTasksOf(containerId),
        create: () => savedRecord(this.data.createTask({ ...task, containerId }), "id"),
      },
      { editor, save: (arrived) => this.write(arrived) },
    );
    return this.cache.take(await this.saved("creating task", answer));
  }

  /** A field without value is removed. Answers the object that stands for the task from then on. */
  async updateTask(wrapper: TaskWrapper, changes: EditableTask): Promise<TaskWrapper> {
    // `before` holds the present value of exactly the fields in `changes`: reopening a completed
    // task gives before { state: "COMPLETED" } and after { state: "CREATED" }. It has to be read
    // ahead of the save, which shows the change on this same wrapper.
    const saving = this.send(wrapper, {
      before: presentValues(wrapper, changes),
      after: plain(changes),
    });
    // The wrapper is passed for the case that the answer is completed: `take` then drops the task
    // from the open ones and goes on showing it in this object. For an open task the cache answers
    // its own object, so callers must go on with the result.
    return this.cache.take(await this.saved("updating task", saving), wrapper);
  }

  /**
   * Saves what somebody has written since he opened the task. `look` sees what others have made of it, answers it
   * as it is when that may be replaced, and rejects where it is to stay.
   */
  async saveWritten(
    wrapper: TaskWrapper,
    edit: TaskEdit,
    look: (load: () => Promise<Task>, known: Task) => Promise<Task>,
  ): Promise<TaskWrapper> {
    // `look` runs when the turn of this edit has come, after earlier edits of the same task. The
    // edit is laid over what `look` answers, not over the task that the queue has prepared. If
    // `look` rejects, nothing is written and the queue shows the task without the edit.
    const write = async (_task: Task, known: Task) => {
      const present = await look(() => this.data.loadTask(known.id), known);
      return this.write(lay(present, edit));
    };
    const saving = this.send(wrapper, edit, write);
    return this.cache.take(await this.saved("updating task", saving), wrapper);
  }

  /**
   * Completes a task as it was when somebody ticked it, with its last completion. One that repeats stays open
   * for its next date: if somebody else has completed the ticked one meanwhile, nothing is left to do.
   */
  async complete(wrapper: TaskWrapper, { lastCompleted }: Pick<Task, "lastCompleted">) {
    const { state } = wrapper.task;
    const edit: TaskEdit = { before: { state }, after: { state: "COMPLETED" } };
    // Ticked with a last completion of 10:00 while the back end has 10:05 by now: the present task
    // is answered as it is and no update goes out. If both say 10:00, the completion is sent.
    const saving = this.send(wrapper, edit, async (task, present) =>
      isLater(present.lastCompleted, lastCompleted) ? present : this.write(task),
    );
    return this.cache.take(await this.saved("updating task", saving), wrapper);
  }

  reopen(wrapper: TaskWrapper): Promise<TaskWrapper> {
    return this.updateTask(wrapper, { state: "CREATED" });
  }

  async deleteTask({ task }: TaskWrapper): Promise<void> {
    await this.told("deleting task", this.data.deleteTask(task.id));
    // Only after the back end has agreed: a rejected request leaves the task in the list.
    this.cache.remove(task.id);
  }

  /** Opens the copy. */
  async duplicateTask({ task }: TaskWrapper): Promise<void> {
    this.notifications.showWithSpinner(t("common.notification.copy_progress"));
    const { title, description, containerId } = task;
    const answer = createOnce<Task>({
      place: "copied tasks",
      wanted: { title, description, containerId, createdBy: this.me },
      id: "id",
      known: this.openTasks,
      load: () => this.loadOpenTasksOf(containerId),
      create: () => savedRecord(this.data.duplicateTask(task.id), "id"),
    });
    const copy = await this.told("duplicating task", answer);
    this.notifications.successWithLongShowTime(t("common.notification.copy_success"));
    const taskWrapper = this.cache.take(copy);
    // Not awaited, so the method is done once the copy is in the cache, however long the dialog
    // stays open.
    void inject(VlModalService).showEditTask({ taskWrapper, showHistoryDetails: true });
  }

  async toggleWatched({ task }: TaskWrapper): Promise<void> {
    const watched = !task.watched;
    // Set on the record ahead of the request and outside the queue of edits, since `watched` is
    // among the fields that no update sends.
    task.watched = watched;
    try {
      await (watched
        ? this.told("activating watch on task", this.data.watchTask(task.id))
        : this.told("removing watch on task", this.data.unwatchTask(task.id)));
    } catch (error) {
      task.watched = !watched;
      throw error;
    }
  }

  async createTaskComment(wrapper: TaskWrapper, text: string): Promise<void> {
    const { id: taskId, comments = [] } = wrapper.task;
    const answer = createOnce<TaskComment>({
      place: taskId,
      wanted: { text, createdBy: this.me },
      id: "id",
      known: comments,
      // Without the filter, a deleted comment with the same text and author would be among the
      // candidates for the one just written.
      load: async () =>
        (await this.data.loadTask(taskId)).comments?.filter(({ trash }) => !trash) ?? [],
      create: () => savedRecord(this.data.createTaskComment(taskId, text), "id"),
    });
    const comment = await this.told("creating task comment", answer);
    // Others may have changed the task meanwhile: the wrapper has another record then.
    const { task } = wrapper;
    const { id, createdAt, createdBy } = comment;
    // A load may have brought the comment while the request ran; adding it again would show it
    // twice.
    if (presentComment(wrapper, id)) return;
    // The answer holds only the comment, so its entry in the history is built here, with the id of
    // the comment as its own.
    const entry = { id, createdAt, createdBy, commentId: id, actions: ["ADDED_COMMENT"] };
    task.comments = [...(task.comments ?? []), comment];
    task.historyEntries = [...(task.historyEntries ?? []), entry];
  }

  /** As it is now, for whoever is about to change it; nothing where it was deleted. */
  async loadPresentComment({ task }: TaskWrapper, id: string): Promise<TaskComment | undefined> {
    const answer = this.data.loadTask(task.id);
    const { comments } = await this.told("loading a task comment to change", answer);
    return comments?.find((comment) => comment.id === id && !comment.trash);
  }

  async updateTaskComment(wrapper: TaskWrapper, { id }: TaskComment, text: string) {
    const answer = this.data.updateTaskComment(wrapper.task.id, id, text);
    const saved = await this.told("updating task comment", answer);
    // Looked up after the wait, as the wrapper may have another record by then. If the comment is
    // no longer in it, the answer goes into an empty object and nothing changes.
    Object.assign(presentComment(wrapper, id) ?? {}, saved);
  }

  async deleteTaskComment(wrapper: TaskWrapper, { id }: TaskComment): Promise<void> {
    const answer = this.data.deleteTaskComment(wrapper.task.id, id);
    await this.told("deleting task comment", answer);
    // The comment stays in the array and is only marked, so whoever reads comments has to check
    // `trash`, as `loadPresentComment` does.
    const trash = { trashed: true, trashedAt: new Date().toISOString() };
    Object.assign(presentComment(wrapper, id) ?? {}, { trash });
  }

  private get me(): string | undefined {
    return inject(UserService).getUserId();
  }

  private get openTasks(): Task[] {
    return this.cache.getCachedUncompletedTasks().map(({ task }) => task);
  }

  private loadOpenTasksOf(containerId?: string): Promise<Task[]> {
    const limit = MOST_OPEN_TASKS;
    // The limit counts within this one list, so a task that did not fit among the first 500 of all
    // lists can still be found here.
    return this.data.loadTasks({ isCompleted: false, limit, filter: { containerId } });
  }

  /**
   * `edits.save` calls `show` at once with the edit, and again without it if sending fails: that
   * is how a change is taken back. A caller passes its own `write` where the present state of the
   * task decides what is sent.
   */
  private send(
    wrapper: TaskWrapper,
    edit: TaskEdit,
    write = (task: Task, _present: Task) => this.write(task),
  ): Promise<Task> {
    const show = (task: Task) => this.cache.show(wrapper, task);
    return this.cache.edits.save(wrapper.task, edit, write, show);
  }

  private write(task: Task): Promise<Task> {
    return this.data.updateTask(task.id, withoutFieldsOfBackEnd(task));
  }

  private async saved<T>(doing: string, answer: Promise<T>): Promise<T> {
    try {
      return await this.told(doing, answer, NOT_SAVED);
    } catch (error) {
      // Perhaps it is gone, or its list: then whoever writes goes on in another one.
      this.cache.followOthers();
      // Neither reload is awaited, and a failure of this one is swallowed, so the caller gets the
      // error of the save itself.
      void inject(TaskContainersService)
        .load()
        .catch(() => undefined);
      throw error;
    }
  }

  private told<T>(doing: string, answer: Promise<T>, words?: [TextKey, TextKey]): Promise<T> {
    return inject(ServerErrorService).told(`TasksCacheService: Error ${doing}`, answer, words);
  }
}

/**
 * Without `time` the answer is false; with `time` and no `other` it is true. Equal times are not
 * later.
 */
const isLater = (time?: string, other?: string) =>
  Boolean(time) && (!other || Date.parse(time!) > Date.parse(other));

/**
 * A field that the task does not have yet still gets its name in the result, with undefined as the
 * value.
 */
const presentValues = ({ task }: TaskWrapper, fields: EditableTask): EditableTask =>
  Object.fromEntries(Object.keys(fields).map((name) => [name, plain(task)[name as keyof Task]]));

const presentComment = ({ task }: TaskWrapper, id: string) =>
  task.comments?.find((comment) => comment.id === id);

/** Comments and the like have calls of their own. */
function withoutFieldsOfBackEnd(task: Task): EditableTask {
  // A copy, because deleting from the given task would take comments and history from a record
  // that others may still hold.
  const sent: Partial<Task> = { ...task };
  for (const field of FIELDS_OF_BACK_END) delete sent[field];
  return sent;
}
