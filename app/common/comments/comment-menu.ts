/*
 * Builds the menu of a comment from who wrote it, what the place allows and how the company is set
 * up, and carries out what is tapped. The caller supplies the functions that load, save, delete
 * and describe the comment, so the same menu serves different places. Deleting and reporting ask
 * first; a tapped action that rejects ends quietly, as the functions of the comment have told the
 * person already.
 */
import {
  mdiAlertCircleOutline,
  mdiContentCopy,
  mdiPencilOutline,
  mdiPlaylistCheck,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import { SendEmailService } from "@/common/support/send-email.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { offered } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { CommentToEdit } from "./edit-comment.controller";

/** A comment, with what can become of it where it stands. What rejects has told the person why. */
interface CommentWithMenu extends CommentToEdit {
  /**
   * Who wrote it. Compared with the signed-in user, it decides between editing and reporting.
   */
  userId: string;
  /** The person looks after the place where it stands. */
  mayDelete?: boolean;
  /** Missing where there are no tasks. */
  createTask?: () => Promise<unknown>;
  /**
   * Has to reject on failure: when it resolves, the person is told that the comment is deleted.
   */
  delete(): Promise<unknown>;
  /** What the support is to read. */
  describe(names: { userId: string; userName: string; messageContent: string }): string;
}

const MOST_SIGNS = 100;

/** Offers what can be done with a comment. */
export function showCommentMenu(comment: CommentWithMenu, event?: Event): void {
  // The plain text serves as title, as what is copied and as what the support reads. Editing gets
  // the comment itself, with its rich text.
  const text = getTextWithoutHtmlTags(comment.text).trim();
  const isOwn = comment.userId === inject(UserService).getUserId();
  const company = inject(TenantConfigurationService).getTenantProperties();
  // Nobody reports their own comment, and without a support address there would be nobody to write
  // to.
  const mayReport = !isOwn && Boolean(company.supportEmail) && company.reportUserEnabled;
  // An entry whose condition does not hold is a falsy value here, and `offered` leaves it out. The
  // order of the list is the order in the menu.
  const buttons = offered([
    {
      text: t("channel.asbutton.comment.copy_text"),
      icon: mdiContentCopy,
      onTap: run(() => copyTextToClipboard(text)),
    },
    isOwn && {
      text: t("common.button.edit"),
      icon: mdiPencilOutline,
      onTap: run(() => inject(VlModalService).showEditComment(comment)),
    },
    comment.createTask && {
      text: t("common.label.create_task"),
      icon: mdiPlaylistCheck,
      onTap: run(comment.createTask),
    },
    mayReport && {
      text: t("report-content.label.report"),
      icon: mdiAlertCircleOutline,
      isNegative: true,
      onTap: run(() => reportComment(comment, text)),
    },
    (isOwn || comment.mayDelete) && {
      text: t("common.button.delete"),
      icon: mdiTrashCanOutline,
      isNegative: true,
      onTap: run(() => deleteComment(comment)),
    },
  ]);
  // The dots come on top of the limit: a text of 101 signs gives a title of 103.
  const title = text.length > MOST_SIGNS ? `${text.slice(0, MOST_SIGNS)}...` : text;
  void inject(VlActionSheetService).show({ title, buttons }, event);
}

/**
 * Makes a tap handler of asynchronous work. The handler returns nothing, so a rejection has to be
 * caught here or it would surface as an unhandled one.
 */
const run = (work: () => Promise<unknown>) => () => void work().catch(() => undefined);

async function deleteComment(comment: CommentWithMenu): Promise<void> {
  const isSure = await inject(VlPopupService).confirmDelete(
    t("channel.popup.title.delete_post_comment"),
    t("channel.popup.body.delete_post_comment"),
    t("common.button.yes_delete"),
  );
  if (!isSure) return;
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.delete_progress"));
  // A rejection leaves the function here, so the success below is not shown; `run` catches it.
  await comment.delete();
  notifications.success(t("common.notification.delete_success"));
}

/** The person sends the mail, and may add to it. */
async function reportComment(comment: CommentWithMenu, messageContent: string): Promise<void> {
  const isSure = await inject(VlPopupService).confirm(
    t("report-content.popup.title.report_content"),
    t("report-content.popup.body.report_content"),
    t("common.button.yes_report"),
  );
  if (!isSure) return;
  const { userId } = comment;
  // The author of the comment, not the person who reports it. The lookup waits for the
  // confirmation, so a declined report costs no request.
  const { smallProfile } = await inject(UserCacheService).getUser(userId);
  // The subject is translated here, while the body comes from the caller, who knows where the
  // comment stands.
  inject(SendEmailService).sendEmail(
    t("report-content.email.title.report_content"),
    comment.describe({ userId, userName: smallProfile.userDisplayName, messageContent }),
  );
}
