/*
 * Turns a task id into a short title and a due date for display, and puts a text in place of the
 * title when the task is gone or cannot be loaded, so callers need no error handling of their own.
 */
import { t } from "@/base/language/texts";
import { getTextWithoutHtmlTags, makeTextShorter } from "@/base/utils/plain-text";
import { formatDueDate } from "@/common/tasks/due-date";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { inject } from "@/registry";
import type { TaskWords } from "./notification";

/** What a task is called and when it is due. Others may have deleted it since. */
export async function loadTaskWords(taskId: string): Promise<TaskWords> {
  try {
    const wrapper = await inject(TasksCacheService).getOrLoadTask(taskId);
    if (!wrapper) return { taskTitle: `- ${t("tasks.label.badge.task-no-longer-accessible")} -` };
    const { title, dueDate } = wrapper.task;
    // Tags go before the title is shortened, so the cut cannot fall inside one. Without a due date
    // nothing is formatted.
    return {
      taskTitle: makeTextShorter(getTextWithoutHtmlTags(title)),
      dueDate: dueDate && formatDueDate(dueDate),
    };
  } catch {
    return { taskTitle: `- ${t("common.label.loading_error")} -` };
  }
}
