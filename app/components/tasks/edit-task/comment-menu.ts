import {
  mdiAlertCircleOutline,
  mdiContentCopy,
  mdiPencilOutline,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import { SendEmailService } from "@/common/contact/send-email.service";
import type { TaskComment } from "@/common/tasks/task";
import { TaskChangesService } from "@/common/tasks/task-changes.service";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { UserCacheService } from "@/common/users/user-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

const MOST_SIGNS = 100;

/** Offers what can be done with what somebody has said about a task. */
export function showCommentMenu(wrapper: TaskWrapper, comment: TaskComment, event?: Event): void {
  const text = getTextWithoutHtmlTags(comment.text).trim();
  const isOwn = comment.createdBy === inject(UserService).getUserId();
  const company = inject(TenantConfigurationService).getTenantProperties();
  // Who is told of a failure has been told by the service.
  const run = (work: Promise<unknown>) => void work.catch(() => undefined);
  const copy = {
    text: t("channel.asbutton.comment.copy_text"),
    icon: mdiContentCopy,
    onTap: () => run(copyTextToClipboard(text)),
  };
  const edit = {
    text: t("common.button.edit"),
    icon: mdiPencilOutline,
    onTap: () => run(editComment(wrapper, comment)),
  };
  const report = {
    text: t("report-content.label.report"),
    icon: mdiAlertCircleOutline,
    isNegative: true,
    onTap: () => run(reportComment(wrapper, comment, text)),
  };
  const remove = {
    text: t("common.button.delete"),
    icon: mdiTrashCanOutline,
    isNegative: true,
    onTap: () => run(deleteComment(wrapper, comment)),
  };
  const canReport = company.supportEmail && company.reportUserEnabled;
  const buttons = [copy, ...(isOwn ? [edit, remove] : canReport ? [report] : [])];
  const title = text.length > MOST_SIGNS ? `${text.slice(0, MOST_SIGNS)}...` : text;
  void inject(VlActionSheetService).show({ title, buttons }, event);
}

async function editComment(wrapper: TaskWrapper, comment: TaskComment): Promise<void> {
  const edited = await inject(VlModalService).showEditComment({ text: comment.text });
  if (!edited) return;
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.save_progress"));
  await inject(TaskChangesService).updateTaskComment(wrapper, comment, edited.newComment);
  notifications.success(t("common.notification.save_success"));
}

async function deleteComment(wrapper: TaskWrapper, comment: TaskComment): Promise<void> {
  const isSure = await inject(VlPopupService).confirmDelete(
    t("channel.popup.title.delete_post_comment"),
    t("channel.popup.body.delete_post_comment"),
    t("common.button.yes_delete"),
  );
  if (!isSure) return;
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.delete_progress"));
  await inject(TaskChangesService).deleteTaskComment(wrapper, comment);
  notifications.success(t("common.notification.delete_success"));
}

/** The person sends the mail, and may add to it. */
async function reportComment(
  { task }: TaskWrapper,
  { createdBy: userId }: TaskComment,
  messageContent: string,
): Promise<void> {
  const isSure = await inject(VlPopupService).confirm(
    t("report-content.popup.title.report_content"),
    t("report-content.popup.body.report_content"),
    t("common.button.yes_report"),
  );
  if (!isSure) return;
  const { smallProfile } = await inject(UserCacheService).getUser(userId);
  const names = { userId, userName: smallProfile.userDisplayName, taskTitle: task.title };
  inject(SendEmailService).sendEmail(
    t("report-content.email.title.report_content"),
    t("report-content.email.body.report_task_comment", { ...names, messageContent }),
  );
}
