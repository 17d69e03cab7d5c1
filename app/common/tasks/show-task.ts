/*
 * Loads a task from the cache or the server behind a spinner, then opens it for editing or tells
 * the person that it can't be opened.
 */
import { t } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { TasksCacheService } from "./tasks-cache.service";

/** Opens a task by its id. Answers no where the person has it no more, and says so. */
export async function showTask(taskId: string): Promise<boolean> {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.load_progress"));
  const loading = inject(TasksCacheService).getOrLoadTask(taskId);
  const failure = `TasksCacheService: Error loading task with id ${taskId}`;
  // Both a failed loading and a task that is not found end in a falsy value here, so one alert
  // serves both.
  const taskWrapper = await inject(ServerErrorService).told(failure, loading);
  // The spinner goes before the modal or the alert comes up.
  notifications.hide();
  if (taskWrapper) {
    // Not awaited, so the answer is there while the modal is still open.
    void inject(VlModalService).showEditTask({ taskWrapper });
    return true;
  }
  await inject(VlPopupService).alert(
    t("mynotifications.popup.title.task_cannot_be_opened"),
    t("mynotifications.popup.body.task_cannot_be_opened"),
    t("common.button.close"),
  );
  return false;
}
