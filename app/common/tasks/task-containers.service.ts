import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { BadgeOwner } from "@/common/badges/badge-owners";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { TaskContainer } from "./task";
import { TasksDataService } from "./tasks-data.service";

/** In place of the id of a list: the open tasks of all of them. */
export const ALL_TASKS = "all";

/** One list of tasks as the app hands it out. */
export interface TaskContainerWrapper extends BadgeOwner<"taskContainer"> {
  taskContainer: TaskContainer;
}

export type NewTaskContainer = Omit<TaskContainer, "id" | "position">;

/** The lists of tasks that the signed-in person sees. */
export class TaskContainersService {
  private readonly data = inject(TasksDataService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly containers = new LiveRecords<TaskContainer, TaskContainerWrapper>(
    "taskContainers",
    "taskContainer",
  );
  private readonly list = new SharedLoad(async () => {
    const asked = this.containers.ask();
    const containers = await this.serverErrors.logged(
      "TasksCacheService: Error loading taskContainers",
      this.data.loadTaskContainers(),
    );
    return () => void this.containers.merge(containers, asked);
  });

  constructor() {
    const clear = () => {
      this.containers.clear();
      this.list.drop();
    };
    appEvents.on("user:signout", clear);
    // Something is new in a list that the app does not know, or not yet.
    appEvents.on("task-container:new", async () => {
      await this.list.runAgain().catch(() => undefined);
      appEvents.emit("refresh-badges");
    });
    inject(CacheService).register({ name: "task-containers", turn: "groups", clear });
  }

  /** In the order of the administrators; those in which the person is no member come last. */
  get all(): TaskContainerWrapper[] {
    if (!inject(TenantConfigurationService).getTenantProperties().taskEnabled) return [];
    const place = ({ taskContainer }: TaskContainerWrapper) =>
      (taskContainer.defaultContainer ? 0 : taskContainer.position) +
      (taskContainer.visibleThroughTask ? 1e6 : 0);
    return Object.values(this.containers.all).sort((a, b) => place(a) - place(b));
  }

  /** Where the person may put tasks. */
  get own(): TaskContainerWrapper[] {
    return this.all.filter(({ taskContainer }) => !taskContainer.visibleThroughTask);
  }

  get taskContainersLoadingState(): `task_containers_${LoadingState}` {
    return `task_containers_${this.list.state(Object.keys(this.containers.all).length === 0)}`;
  }

  find(containerId: string): TaskContainerWrapper | undefined {
    return this.containers.all[containerId];
  }

  /** The list that the person has alone. */
  getDefaultContainerId(): string | undefined {
    return this.all.find(({ taskContainer }) => taskContainer.defaultContainer)?.taskContainer.id;
  }

  /** Nothing for a list that the person does not see. */
  nameOf(containerId: string): string | undefined {
    if (containerId === ALL_TASKS) return t("tasks.label.my-tasks");
    const container = this.find(containerId)?.taskContainer;
    if (container?.defaultContainer) return t("tasks.label.inbox");
    return inject(VlLanguageService).getLanguageContentViaContainer(container?.title);
  }

  load(): Promise<void> {
    return this.list.run();
  }

  /** All of the company but for those that people have alone, in their order. */
  async loadForAdminRealm(): Promise<TaskContainer[]> {
    const containers = await this.serverErrors.logged(
      "TasksCacheService: Error loading task containers",
      this.data.loadTaskContainersForAdminRealm(),
    );
    return containers
      .filter(({ defaultContainer }) => !defaultContainer)
      .sort((a, b) => a.position - b.position);
  }

  /** Answers nothing where the person is no member of the new list. */
  async create(container: NewTaskContainer): Promise<TaskContainerWrapper | undefined> {
    const create = async () => {
      const position = (await this.loadForAdminRealm()).length + 1;
      return this.data.createTaskContainer({ ...container, position });
    };
    return this.afterReload(await this.told("creating taskContainer", create()));
  }

  async update(container: TaskContainer): Promise<TaskContainerWrapper | undefined> {
    const answer = this.data.updateTaskContainer(container);
    return this.afterReload(await this.told("updating task container", answer));
  }

  /** Its tasks go with it. */
  async delete(containerId: string): Promise<void> {
    await this.told("deleting task container", this.data.deleteTaskContainer(containerId));
    this.containers.remove(containerId);
    // The numbers of those that remain are to have no gap. It is gone, whatever comes of that.
    const others = await this.loadForAdminRealm().catch(() => []);
    if (others.length > 0) await this.reorder(others).catch(() => undefined);
  }

  async reorder(containers: readonly TaskContainer[]): Promise<void> {
    const positions = containers.map(({ id }, index) => ({ containerId: id, position: index + 1 }));
    const answer = this.data.reorderTaskContainers(positions);
    await this.told("reordering task containers", answer);
    await this.list.runAgain();
  }

  async markAsFavorite({ taskContainer }: TaskContainerWrapper): Promise<void> {
    const favorite = !taskContainer.favorite;
    taskContainer.favorite = favorite;
    try {
      const answer = this.data.markTaskContainerAsFavorite(taskContainer.id, favorite);
      this.containers.take(await this.told("marking task container as favorite", answer));
    } catch {
      taskContainer.favorite = !favorite;
    }
  }

  private async afterReload({ id }: TaskContainer): Promise<TaskContainerWrapper | undefined> {
    await this.list.runAgain().catch(() => undefined);
    return this.find(id);
  }

  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`TasksCacheService: Error ${doing}`, answer);
  }
}
