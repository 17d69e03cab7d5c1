import { t } from "@/base/language/texts";
import { getTextWithoutHtmlTags, makeTextShorter } from "@/base/utils/plain-text";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { formatDueDate } from "@/common/tasks/due-date";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { inject } from "@/registry";
import type { Notification } from "./notification";

/** What a notification says of its task or event, which the app may have to load first. */
export interface CauseWords {
  taskTitle?: string;
  dueDate?: string;
  eventName?: string;
}

export const loadingWords = (): CauseWords => ({
  taskTitle: t("common.text.loading"),
  eventName: t("common.text.loading"),
});

/** Of the task or event that a notification is about. */
export function causeIdOf({ topType, type, id, parentId }: Notification): string | undefined {
  if (topType === "taskContainer") return parentId;
  return type.startsWith("event") ? id : undefined;
}

/** Others may have deleted it since. */
export async function loadCauseWords(notification: Notification): Promise<CauseWords> {
  const causeId = causeIdOf(notification)!;
  try {
    return notification.topType === "group"
      ? { eventName: await eventName(notification.topId, causeId) }
      : await taskWords(causeId);
  } catch {
    const failure = `- ${t("common.label.loading_error")} -`;
    return { taskTitle: failure, eventName: failure };
  }
}

async function eventName(groupId: string, eventId: string): Promise<string> {
  // Nobody may ask for what is in a group that he has left.
  const isMember = inject(GroupCacheService).existsCachedGroup(groupId);
  const event = isMember && (await inject(EventCacheService).getOrLoad(groupId, eventId));
  return event ? event.name : t("mynotifications.label.does_not_exist_anymore");
}

async function taskWords(taskId: string): Promise<CauseWords> {
  const wrapper = await inject(TasksCacheService).getOrLoadTask(taskId);
  if (!wrapper) return { taskTitle: `- ${t("tasks.label.badge.task-no-longer-accessible")} -` };
  const { title, dueDate } = wrapper.task;
  return {
    taskTitle: makeTextShorter(getTextWithoutHtmlTags(title)),
    dueDate: dueDate && formatDueDate(dueDate),
  };
}
