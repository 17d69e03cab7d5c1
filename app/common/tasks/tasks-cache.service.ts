import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { UserService } from "@/base/session/user.service";
import { cachedEntry, cachedIds, plain } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { CompletionQueueService } from "./completion-queue.service";
import type { Task, TaskFilter } from "./task";
import { TaskContainersService } from "./task-containers.service";
import { TaskEdits } from "./task-edits";
import { TaskTagsService } from "./task-tags.service";
import { deriveTaskWrapper, type TaskWrapper } from "./task-wrapper";
import { TasksDataService } from "./tasks-data.service";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Tasks were completed, opened again, or are gone. Completed ones are not kept: whoever shows them asks anew. */
    "tasks:changed": void;
  }
}

/** Whoever has more open tasks sees the first of them. */
export const MOST_OPEN_TASKS = 500;
const REFRESH_PERIOD = 7_200_000;
const INTERVAL_DELAY = 4000;
/** What is stored serves the first screens. */
const REFRESH_DELAY = 3000;

/** Tasks stay where they stand, whatever changes in them; new ones come at the end. */
const order = cachedIds("openTaskOrder");
const hasTooMany = cachedEntry<boolean>("tooManyUncompletedTasksExist");

/** The open tasks of the signed-in person, from all lists. */
export class TasksCacheService {
  private readonly data = inject(TasksDataService);
  private readonly user = inject(UserService);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly containers = inject(TaskContainersService);
  private readonly tags = inject(TaskTagsService);

  readonly edits = new TaskEdits();
  /** Tasks that are being written in their rows. */
  private readonly held = new Set<{ id: string }>();
  private isBehind = false;
  private readonly tasks = new LiveRecords<Task, TaskWrapper>(
    "openTasks",
    "task",
    deriveTaskWrapper,
  );
  private readonly list = new SharedLoad(async () => {
    const asked = this.tasks.ask();
    const tasks = await this.serverErrors.logged(
      "TasksCacheService: Error loading tasks",
      this.data.loadTasks({ isCompleted: false, limit: MOST_OPEN_TASKS }),
    );
    return () => this.merge(tasks, asked);
  });

  constructor() {
    const update = inject(VlUpdateService);
    const delayed = inject(DelayedCallsService);
    update.onStartup(() => this.start());
    update.onSignInAndSignOut(
      () => this.reloadAll(),
      () => this.clear(),
    );
    update.onInterval(() => {
      const reload = async () => {
        this.containers.load().catch(() => undefined);
        this.reloadAll();
      };
      void delayed.callWithDelayAndLowPrio("tasks_interval", INTERVAL_DELAY, reload);
    }, REFRESH_PERIOD);
    // What is new in a list was done to one of its tasks.
    appEvents.on("badges:tasks", () => this.followOthers());
    const clear = async () => {
      this.clear();
      await this.containers.load();
      await this.load();
    };
    inject(CacheService).register({ name: "tasks", turn: "documents", clear });
  }

  /** Whether there was an answer since the first sign-in. */
  get isKnown(): boolean {
    return Boolean(order.value) || !this.isEnabled;
  }

  get tasksLoadingState(): `tasks_${LoadingState}` {
    return `tasks_${this.list.state(!order.value)}`;
  }

  get tooManyUncompletedTasksExist(): boolean {
    return Boolean(hasTooMany.value);
  }

  getCachedUncompletedTasks(): TaskWrapper[] {
    if (!this.isEnabled) return [];
    return (order.value ?? []).flatMap((id) => {
      const wrapper = this.tasks.all[id];
      return wrapper && wrapper.task.state !== "COMPLETED" ? wrapper : [];
    });
  }

  getCachedTask(taskId: string): TaskWrapper | undefined {
    return this.tasks.all[taskId];
  }

  /** In the background: whoever looks at the tasks sees whether it has failed. */
  refreshTasks(): void {
    if (this.isEnabled && this.user.signedIn()) this.list.runAgain().catch(() => undefined);
  }

  /** For what others may have done. While the person ticks, it waits: the queue asks when it is done. */
  followOthers(): void {
    if (!inject(CompletionQueueService).isBusy) this.refreshTasks();
  }

  /**
   * For a task that is being written in its row: what others do with it does not move or remove that. Answers
   * how to let go of it.
   */
  hold(id: string): () => void {
    const hold = { id };
    this.held.add(hold);
    return () => {
      this.held.delete(hold);
      if (this.isBehind) this.followOthers();
    };
  }

  isHeld({ task }: TaskWrapper): boolean {
    return [...this.held].some(({ id }) => id === task.id);
  }

  /** Joins a load that is running. */
  load(): Promise<void> {
    return this.list.run();
  }

  /** Asks for a task anew. What has changed meanwhile, the answer may not know yet. */
  async refreshTask(wrapper: TaskWrapper): Promise<TaskWrapper> {
    const { task } = wrapper;
    const record = await this.data.loadTask(task.id);
    return wrapper.task === task ? this.take(record, wrapper) : wrapper;
  }

  /** Answers nothing where the task is gone, or does not concern the person any more. */
  async getOrLoadTask(taskId: string): Promise<TaskWrapper | undefined> {
    const known = this.getCachedTask(taskId);
    if (known) return known;
    try {
      return wrap(await this.data.loadTask(taskId));
    } catch (error) {
      if (this.serverErrors.notFound(error)) return undefined;
      throw error;
    }
  }

  /** The last one first. They are not kept. */
  async loadCompletedTasks(limit: number, skip: number, filter: TaskFilter) {
    const tasks = await this.serverErrors.logged(
      "TasksCacheService: Error loading completed tasks",
      this.data.loadTasks({ isCompleted: true, limit, skip, filter }),
    );
    return tasks.map(wrap);
  }

  /**
   * Takes over a record that the back end has answered, and answers the one object for it: that among the
   * open tasks, or the one that the caller has.
   */
  take(record: Task, shown?: TaskWrapper): TaskWrapper {
    const task = this.edits.applyTo(record);
    appEvents.emit("tasks:changed");
    if (record.state !== "COMPLETED") {
      const wrapper = this.tasks.take(task);
      if (!order.value?.includes(task.id)) order.value = [...(order.value ?? []), task.id];
      return wrapper;
    }
    this.forget(task.id);
    if (!shown) return wrap(task);
    this.show(shown, task);
    return shown;
  }

  /** Shows a task as the person has just changed it. It stays where it stands. */
  show(wrapper: TaskWrapper, task: Task): void {
    wrapper.task = task;
    deriveTaskWrapper(wrapper);
  }

  /** For a task that is gone, or that the person does not see any more. */
  remove(taskId: string): void {
    this.forget(taskId);
    appEvents.emit("tasks:changed");
  }

  private get isEnabled(): boolean {
    return Boolean(this.tenant.getTenantProperties().taskEnabled);
  }

  private start(): void {
    if (!this.user.signedIn() || !this.isEnabled) return;
    inject(CompletionQueueService).start();
    if (!order.value) return this.reloadAll();
    const reload = async () => this.reloadAll();
    void inject(DelayedCallsService).callWithDelayAndLowPrio("tasks_load", REFRESH_DELAY, reload);
  }

  private reloadAll(): void {
    if (!this.isEnabled) return;
    this.tags.load().catch(() => undefined);
    this.refreshTasks();
  }

  private forget(taskId: string): void {
    if (!this.getCachedTask(taskId)) return;
    this.tasks.remove(taskId);
    order.value = plain(order.value)?.filter((id) => id !== taskId);
  }

  private merge(tasks: readonly Task[], asked: number): void {
    const held = [...this.held].flatMap(({ id }) => plain(this.getCachedTask(id)?.task) ?? []);
    this.isBehind = held.length > 0;
    const others = tasks.filter(({ id }) => held.every((one) => one.id !== id));
    this.tasks.merge([...others.map((task) => this.edits.applyTo(task)), ...held], asked);
    const known = plain(order.value) ?? [];
    const ids = new Set([...known, ...tasks.map(({ id }) => id)]);
    const present = [...ids].filter((id) => this.getCachedTask(id));
    if (!order.value || present.join() !== known.join()) {
      order.value = present;
      appEvents.emit("tasks:changed");
    }
    hasTooMany.value = tasks.length === MOST_OPEN_TASKS;
    // Whoever gets a task sees its list from then on.
    const isListNew = tasks.some(({ containerId }) => !this.containers.find(containerId));
    if (isListNew) this.containers.load().catch(() => undefined);
  }

  private clear(): void {
    this.tasks.clear();
    this.edits.clear();
    this.list.drop();
    order.value = undefined;
    hasTooMany.value = undefined;
  }
}

function wrap(task: Task): TaskWrapper {
  const wrapper = reactive({ task, searchText: "" }) as TaskWrapper;
  deriveTaskWrapper(wrapper);
  return wrapper;
}
