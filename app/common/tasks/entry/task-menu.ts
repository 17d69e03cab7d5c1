/*
 * Shows the menu of a task and carries out what is chosen there: switching notifications, copying
 * or deleting. The changes themselves go through TaskChangesService, and deleting asks first. From
 * the menu, rejections end in run, whereas other callers of deleteTask receive them.
 */
import {
  mdiBellOffOutline,
  mdiBellOutline,
  mdiContentCopy,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { TaskChangesService } from "../task-changes.service";
import type { TaskWrapper } from "../task-wrapper";

/**
 * The longest title shown whole: 100 characters stay as they are, while 101 become the first 100
 * and three dots.
 */
const MOST_SIGNS = 100;

/** Offers what can be done with a task at once. */
export function showTaskMenu(wrapper: TaskWrapper, event?: Event): void {
  // Read once, when the menu opens, so its wording shows the state at that moment.
  const { title, watched } = wrapper.task;
  const changes = inject(TaskChangesService);
  // The service tells of a failure.
  const run = (work: Promise<unknown>) => void work.catch(() => undefined);
  const buttons = [
    {
      text: watched
        ? t("common.button.unsubscribe_notification")
        : t("common.button.subscribe_notification"),
      icon: watched ? mdiBellOffOutline : mdiBellOutline,
      // Success is told only after the change has resolved; a rejection skips it.
      onTap: () =>
        run(changes.toggleWatched(wrapper).then(() => inject(NotificationFactory).success())),
    },
    {
      text: t("common.button.copy"),
      icon: mdiContentCopy,
      onTap: () => run(changes.duplicateTask(wrapper)),
    },
    {
      text: t("common.button.delete"),
      icon: mdiTrashCanOutline,
      isNegative: true,
      onTap: () => run(deleteTask(wrapper)),
    },
  ];
  const shortTitle = title.length > MOST_SIGNS ? `${title.slice(0, MOST_SIGNS)}...` : title;
  void inject(VlActionSheetService).show({ title: shortTitle, buttons }, event);
}

/** Answers whether the person was sure. */
export async function deleteTask(wrapper: TaskWrapper): Promise<boolean> {
  // Without consent nothing is changed and the answer is false.
  if (!(await inject(VlPopupService).showReallyDeleteQuestion())) return false;
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.delete_progress"));
  // Must be awaited before the success message: if it rejects, neither that message nor the answer
  // true follows, and the caller gets the rejection.
  await inject(TaskChangesService).deleteTask(wrapper);
  notifications.success(t("common.notification.delete_success"));
  return true;
}
