import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { savedRecord } from "@/base/requests/saved-record";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { type BadgeOwner, badgeOwners } from "@/common/badges/badge-owners";
import { CompanyRecords } from "@/common/cache/company-records";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { TaskContainer } from "./task";
import { TasksDataService } from "./tasks-data.service";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Somebody has deleted them, or the person does not see them any more. */
    "task-containers:gone": { ids: string[] };
  }
}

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
  private readonly containers = new CompanyRecords<TaskContainer, TaskContainerWrapper>(
    "taskContainers",
    {
      load: () => this.data.loadTaskContainers(),
      loadAll: () => this.data.loadTaskContainersForAdminRealm(),
      isIncluded: () => this.isEnabled,
      onGone: (ids) => appEvents.emit("task-containers:gone", { ids }),
    },
    "taskContainer",
  );

  constructor() {
    // Something is new in a list that the app does not know, or not yet.
    appEvents.on("task-container:new", async () => {
      await this.containers.reload();
      appEvents.emit("refresh-badges");
    });
  }

  /** In the order of the administrators; those in which the person is no member come last. */
  get all(): TaskContainerWrapper[] {
    if (!this.isEnabled) return [];
    const place = ({ taskContainer }: TaskContainerWrapper) =>
      (taskContainer.defaultContainer ? 0 : taskContainer.position) +
      (taskContainer.visibleThroughTask ? 1e6 : 0);
    return this.containers.all.sort((a, b) => place(a) - place(b));
  }

  /** Where the person may put tasks. */
  get own(): TaskContainerWrapper[] {
    return this.all.filter(({ taskContainer }) => !taskContainer.visibleThroughTask);
  }

  find(containerId: string): TaskContainerWrapper | undefined {
    return this.containers.get(containerId);
  }

  /** The list that the person has alone. */
  getDefaultContainerId(): string | undefined {
    return this.all.find(({ taskContainer }) => taskContainer.defaultContainer)?.taskContainer.id;
  }

  /** Where a new task comes: without its list, it stands in that which the person has alone. */
  idForNewTask(containerId?: string): string | undefined {
    const ownId = this.getDefaultContainerId();
    return ownId && !this.find(containerId ?? "") ? ownId : containerId;
  }

  /** Nothing for a list that the person does not see. */
  nameOf(containerId: string): string | undefined {
    if (containerId === ALL_TASKS) return t("tasks.label.my-tasks");
    const container = this.find(containerId)?.taskContainer;
    if (container?.defaultContainer) return t("tasks.label.inbox");
    return inject(VlLanguageService).getLanguageContentViaContainer(container?.title);
  }

  async load(): Promise<void> {
    await this.containers.refresh();
  }

  /** For whoever is about to change one. Administrators also change lists in which they are no members. */
  async loadPresent(containerId: string): Promise<TaskContainer | undefined> {
    if (this.find(containerId)) return this.containers.loadPresent(containerId);
    const all = await this.told("loading task containers", this.loadForAdminRealm());
    return all.find(({ id }) => id === containerId);
  }

  /** All of the company but for those that people have alone, in their order. */
  async loadForAdminRealm(): Promise<TaskContainer[]> {
    if (!this.isEnabled) throw new Error("The company has no tasks");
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
      return savedRecord(this.data.createTaskContainer({ ...container, position }), "id");
    };
    const answer = this.containers.createOnce(container, create);
    return this.afterReload(await this.told("creating taskContainer", answer));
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
    await this.containers.reload();
  }

  markAsFavorite(wrapper: TaskContainerWrapper): Promise<void> {
    const { id } = wrapper.taskContainer;
    return this.containers.toggleFavorite(wrapper, (isFavorite) =>
      this.data.markTaskContainerAsFavorite(id, isFavorite),
    );
  }

  private get isEnabled(): boolean {
    return Boolean(inject(TenantConfigurationService).getTenantProperties().taskEnabled);
  }

  private async afterReload({ id }: TaskContainer): Promise<TaskContainerWrapper | undefined> {
    await this.containers.reload();
    return this.find(id);
  }

  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`TasksCacheService: Error ${doing}`, answer);
  }
}

badgeOwners.taskContainer = {
  find: (id) => inject(TaskContainersService).find(id),
  all: () =>
    inject(TaskContainersService).all.map((wrapper) => [wrapper.taskContainer.id, wrapper]),
};
