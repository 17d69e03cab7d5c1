/*
 * Turns a notification into the words for its task, event or form, from what is already cached
 * where that is enough and by a load otherwise. loadCauseWords picks the branch by topType, and
 * each branch sends its load through unlessGone, which keeps the ids that came back empty so that
 * later calls skip the request. A missing cause and a failed load both end as text to show, but
 * only the missing one is remembered.
 */
import { t } from "@/base/language/texts";
import { cachedIds } from "@/base/storage/stored-entry";
import { makeTextShorter } from "@/base/utils/plain-text";
import type { FormInstance, FormType } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { FormsService } from "@/common/forms/forms.service";
import { findCurrentReminderMessage } from "@/common/forms/reminder-message";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { formatDueDate } from "@/common/tasks/due-date";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Notification } from "./notification";
import { isModuleOn } from "./notification-list";

/** What a notification says of its task, event or form, which the app may have to load first. */
export interface CauseWords {
  taskTitle?: string;
  /**
   * Already formatted for display, and left out when the task has none.
   */
  dueDate?: string;
  eventName?: string;
  formTitle?: string;
  formType?: FormType;
  /** In the words of whoever has sent the form. */
  reminder?: string;
}

/** Notifications name for weeks what is no longer there. Nobody asks for that again. */
const goneCauses = cachedIds("goneCauses");
/**
 * The list keeps its newest 500 ids. When one more is added, the oldest drops out and would be
 * asked for again.
 */
const MOST_GONE = 500;

export const loadingWords = () => sameWords(t("common.text.loading"));
const sameWords = (words: string): CauseWords => ({
  taskTitle: words,
  eventName: words,
  formTitle: words,
});

/** Of the task, event or form that a notification is about. */
export function causeIdOf({ topType, type, id, parentId }: Notification): string | undefined {
  // A task's own id is in parentId, while id serves events and forms. A messageNew in a group
  // matches neither line and gives undefined.
  if (topType === "taskContainer") return parentId;
  return topType === "form" || type.startsWith("event") ? id : undefined;
}

/** Others may have deleted it since. */
export async function loadCauseWords(notification: Notification): Promise<CauseWords> {
  // Callers must pass only notifications for which causeIdOf finds an id, as nothing here checks
  // for undefined.
  const causeId = causeIdOf(notification)!;
  if (!isModuleOn(notification))
    return sameWords(t("mynotifications.label.does_not_exist_anymore"));
  try {
    // The await keeps a rejected load inside this try; a bare return of the promise would let it
    // get past the catch.
    if (notification.topType === "form") return await formWords(notification, causeId);
    return notification.topType === "group"
      ? { eventName: await eventName(notification.topId, causeId) }
      : await taskWords(causeId);
  } catch {
    return sameWords(`- ${t("common.label.loading_error")} -`);
  }
}

async function eventName(groupId: string, eventId: string): Promise<string> {
  // Nobody may ask for what is in a group after leaving it.
  const isMember = inject(GroupCacheService).existsCachedGroup(groupId);
  const events = inject(EventCacheService);
  // For a non-member this is false before either lookup runs, so the answer is the same text as
  // for a deleted event, and the id is not stored as gone.
  const event =
    isMember &&
    (events.find(eventId) ?? (await unlessGone(eventId, () => events.getOrLoad(groupId, eventId))));
  return event ? event.name : t("mynotifications.label.does_not_exist_anymore");
}

/** What reminders say, only the form itself knows. */
async function formWords(
  { topId, type, createdAt }: Notification,
  formId: string,
): Promise<CauseWords> {
  const templates = inject(FormTemplatesService);
  const template = templates.getCachedFormTemplateWrapper(topId)?.formTemplate;
  // A cached template is enough for the title and type, which saves a request. Reminders go on to
  // the form, since only it carries their message.
  if (template && !type.startsWith("templateFormReminder")) {
    return { formTitle: templates.nameOf(template), formType: template.type };
  }
  const form = await unlessGone(formId, () => loadForm(formId));
  if (!form) return { formTitle: t("mynotifications.label.does_not_exist_anymore") };
  // Takes createdAt as well, because the message depends on which reminder this notification came
  // from.
  const reminder = findCurrentReminderMessage(form.reminder, createdAt);
  return { formTitle: templates.nameOf(form), formType: form.type, reminder };
}

async function loadForm(formId: string): Promise<FormInstance | undefined> {
  try {
    return await inject(FormsService).loadFormAssignment(formId);
  } catch (error) {
    // Not found becomes undefined, which unlessGone stores as gone. Other errors are thrown on, so
    // being offline does not mark a form as gone for good.
    if (inject(ServerErrorService).notFound(error)) return undefined;
    throw error;
  }
}

async function taskWords(taskId: string): Promise<CauseWords> {
  const tasks = inject(TasksCacheService);
  const wrapper =
    tasks.getCachedTask(taskId) ?? (await unlessGone(taskId, () => tasks.getOrLoadTask(taskId)));
  if (!wrapper) return { taskTitle: `- ${t("tasks.label.badge.task-no-longer-accessible")} -` };
  const { title, dueDate } = wrapper.task;
  return {
    taskTitle: makeTextShorter(title),
    dueDate: dueDate && formatDueDate(dueDate),
  };
}

async function unlessGone<T>(id: string, load: () => Promise<T | undefined>) {
  if (goneCauses.value?.includes(id)) return undefined;
  const cause = await load();
  // Reached only when the load has answered without a result; a rejection leaves at the await
  // above and stores nothing.
  if (!cause) goneCauses.value = [...(goneCauses.value ?? []), id].slice(-MOST_GONE);
  return cause;
}
