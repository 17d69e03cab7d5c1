/*
 * Opens the shared comment menu for a comment on a task and hands it the callbacks it needs.
 * Loading, saving and deleting go through the one TaskChangesService fetched at the start, and the
 * report sentence is built with the title of the task.
 */
import { t } from "@/base/language/texts";
import { showCommentMenu } from "@/common/comments/comment-menu";
import type { TaskComment } from "@/common/tasks/task";
import { TaskChangesService } from "@/common/tasks/task-changes.service";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { inject } from "@/registry";

/** Offers what can be done with what somebody has said about a task. */
export function showTaskCommentMenu(
  wrapper: TaskWrapper,
  comment: TaskComment,
  event?: Event,
): void {
  const changes = inject(TaskChangesService);
  const { id, text, createdBy: userId } = comment;
  showCommentMenu(
    {
      id,
      userId,
      text,
      async load() {
        // A falsy answer is passed on as it is, so no text is made up for it.
        const present = await changes.loadPresentComment(wrapper, id);
        return present && { text: present.text, galleryIds: [] };
      },
      save: (written) => changes.updateTaskComment(wrapper, comment, written.text),
      delete: () => changes.deleteTaskComment(wrapper, comment),
      describe: (names) =>
        t("report-content.email.body.report_task_comment", {
          ...names,
          taskTitle: wrapper.task.title,
        }),
    },
    event,
  );
}
