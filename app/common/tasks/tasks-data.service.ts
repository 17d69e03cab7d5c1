/*
 * Sends the requests for tasks, comments, tags and containers over HttpClient and returns the
 * promise of each answer; nothing is cached here. Titles of tasks take an extra step: toStored
 * turns them into markup on the way out and fromStored turns them back, so callers deal in plain
 * words only. No method catches an error, so a failed request rejects and the caller has to deal
 * with it, for instance through tellOfFailure.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import { toStoredTitle } from "@/common/rich-text/title";
import { inject } from "@/registry";
import type { EditableTask, Tag, Task, TaskComment, TaskContainer, TaskFilter } from "./task";

const ROOT = BaseUrl.task;

interface TaskQuestion {
  /**
   * Settles three parameters at once: which tasks are asked for, the field they are sorted by and
   * the direction. For open tasks the direction is ascending and sortField stays undefined.
   */
  isCompleted: boolean;
  limit: number;
  /**
   * Counts as 0 when left out. With a limit of 500, a skip of 500 asks for the second page.
   */
  skip?: number;
  /**
   * Lists go out joined by commas, so the tag ids a and b become "a,b". A field that is missing
   * goes out as empty text.
   */
  filter?: TaskFilter;
}

/** The calls of the task service. */
export class TasksDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  /** Completed tasks come with the last one first. */
  async loadTasks({ isCompleted, limit, skip = 0, filter = {} }: TaskQuestion): Promise<Task[]> {
    const tasks = await this.http.get<Task[]>(`${ROOT}task`, {
      isLarge: true,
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
    return tasks.map(fromStored);
  }

  loadTask(taskId: string): Promise<Task> {
    return this.http.get<Task>(path`${ROOT}task/${taskId}`).then(fromStored);
  }

  createTask(task: EditableTask): Promise<Task> {
    // The result is built from the answer, not from the task handed in, so its title has been to
    // the back end and back.
    return this.http.post<Task>(`${ROOT}task`, toStored(task)).then(fromStored);
  }

  /** A field that is missing is removed. */
  updateTask(taskId: string, task: EditableTask): Promise<Task> {
    return this.http.put<Task>(path`${ROOT}task/${taskId}`, toStored(task)).then(fromStored);
  }

  deleteTask(taskId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}task/${taskId}`);
  }

  duplicateTask(taskId: string): Promise<Task> {
    return this.http.post<Task>(path`${ROOT}task/${taskId}/duplicate`).then(fromStored);
  }

  watchTask(taskId: string): Promise<unknown> {
    // The user id is read at the time of the call, so a task is watched for whoever is signed in
    // then; callers can't choose another person.
    return this.http.put(path`${ROOT}task/${taskId}/watch/user/${this.user.getUserId()}`);
  }

  unwatchTask(taskId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}task/${taskId}/watch/user/${this.user.getUserId()}`);
  }

  createTaskComment(taskId: string, text: string): Promise<TaskComment> {
    // Unlike a title, the text of a comment goes out exactly as given, and the answer is not
    // converted either.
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
    // Same address as for the admin realm; the flag alone tells the two questions apart.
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
    // All positions travel in one request, so a new order needs no series of single updates.
    return this.http.put(`${ROOT}container/order`, { containerPositions });
  }

  markTaskContainerAsFavorite(containerId: string, favorite: boolean): Promise<TaskContainer> {
    // Carries the wanted state instead of flipping the present one, so the same method sets the
    // mark and takes it away.
    return this.http.put(path`${ROOT}container/${containerId}/favorite`, { favorite });
  }
}

/** The app knows a title as plain words. */
const fromStored = (task: Task): Task => ({
  ...task,
  title: getTextWithoutHtmlTags(task.title).trim(),
});
/**
 * A title that is undefined or empty skips the conversion and stays as it is, so toStoredTitle
 * gets real text only. "R&D" leaves as "R&amp;D".
 */
const toStored = (task: EditableTask): EditableTask => ({
  ...task,
  title: task.title && toStoredTitle(task.title),
});
