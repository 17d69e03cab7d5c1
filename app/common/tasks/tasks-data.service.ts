import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { EditableTask, Tag, Task, TaskComment, TaskContainer, TaskFilter } from "./task";

const ROOT = BaseUrl.task;

export interface TaskQuestion {
  isCompleted: boolean;
  limit: number;
  skip?: number;
  filter?: TaskFilter;
}

/** The calls of the task service. */
export class TasksDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  /** Completed tasks come with the last one first. */
  loadTasks({ isCompleted, limit, skip = 0, filter = {} }: TaskQuestion): Promise<Task[]> {
    return this.http.get(`${ROOT}task`, {
      // The back end wants every one of them, also without a value.
      params: {
        completed: isCompleted ? "ONLY_COMPLETED" : "ONLY_UNCOMPLETED",
        containerId: filter.containerId ?? "",
        sortDirection: isCompleted ? "DESCENDING" : "ASCENDING",
        sortField: isCompleted ? "LAST_COMPLETED" : undefined,
        limit,
        skip,
        contains: filter.contains ?? "",
        tags: filter.tagIds?.join() ?? "",
        priority: filter.priority ?? "",
        assignedUserIds: filter.assignedUserIds?.join() ?? "",
        assignedUserGroupIds: filter.assignedUserGroupIds?.join() ?? "",
      },
    });
  }

  loadTask(taskId: string): Promise<Task> {
    return this.http.get(path`${ROOT}task/${taskId}`);
  }

  createTask(task: EditableTask): Promise<Task> {
    return this.http.post(`${ROOT}task`, task);
  }

  /** A field that is missing is removed. */
  updateTask(taskId: string, task: EditableTask): Promise<Task> {
    return this.http.put(path`${ROOT}task/${taskId}`, task);
  }

  deleteTask(taskId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}task/${taskId}`);
  }

  duplicateTask(taskId: string): Promise<Task> {
    return this.http.post(path`${ROOT}task/${taskId}/duplicate`);
  }

  watchTask(taskId: string): Promise<unknown> {
    return this.http.put(path`${ROOT}task/${taskId}/watch/user/${this.user.getUserId()}`);
  }

  unwatchTask(taskId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}task/${taskId}/watch/user/${this.user.getUserId()}`);
  }

  createTaskComment(taskId: string, text: string): Promise<TaskComment> {
    return this.http.post(path`${ROOT}task/${taskId}/comment`, { text });
  }

  updateTaskComment(taskId: string, commentId: string, text: string): Promise<TaskComment> {
    return this.http.put(path`${ROOT}task/${taskId}/comment/${commentId}`, { text });
  }

  deleteTaskComment(taskId: string, commentId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}task/${taskId}/comment/${commentId}`);
  }

  loadTags(): Promise<Tag[]> {
    return this.http.get(`${ROOT}tag`);
  }

  createTag(value: string): Promise<Tag> {
    return this.http.post(`${ROOT}tag`, { value });
  }

  updateTag(tag: Tag): Promise<Tag> {
    return this.http.put(path`${ROOT}tag/${tag.id}`, tag);
  }

  deleteTag(tagId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}tag/${tagId}`);
  }

  loadTaskContainers(): Promise<TaskContainer[]> {
    return this.http.get(`${ROOT}container`, { params: { asAdminOrSuperior: false } });
  }

  /** All of the company, also the lists that people have alone. */
  loadTaskContainersForAdminRealm(): Promise<TaskContainer[]> {
    return this.http.get(`${ROOT}container`, { params: { asAdminOrSuperior: true } });
  }

  createTaskContainer(container: Omit<TaskContainer, "id">): Promise<TaskContainer> {
    return this.http.post(`${ROOT}container`, container);
  }

  updateTaskContainer(container: TaskContainer): Promise<TaskContainer> {
    return this.http.put(path`${ROOT}container/${container.id}`, container);
  }

  deleteTaskContainer(containerId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}container/${containerId}`);
  }

  reorderTaskContainers(
    containerPositions: { containerId: string; position: number }[],
  ): Promise<unknown> {
    return this.http.put(`${ROOT}container/order`, { containerPositions });
  }

  markTaskContainerAsFavorite(containerId: string, favorite: boolean): Promise<TaskContainer> {
    return this.http.put(path`${ROOT}container/${containerId}/favorite`, { favorite });
  }
}
