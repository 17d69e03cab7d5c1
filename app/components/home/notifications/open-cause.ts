/*
 * Leads from a notification to its target by the kind of its topic and, within groups, by the
 * prefix of its type. Modules that are off end in an alert before anything is opened. The work is
 * started without waiting, so the caller gets its answer at once, while forms and tasks that turn
 * out to be missing have their badges reset later in the background.
 */
import { t } from "@/base/language/texts";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import { FormsService } from "@/common/forms/forms.service";
import { showTask } from "@/common/tasks/show-task";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { articleIdOf, type Notification } from "./notification";
import { isModuleOn } from "./notification-list";

/**
 * Opens what a notification is about. Answers whether that is another page: events, posts and forms lie
 * over the one that is open, and the person goes on from the same list.
 */
export function openCause(notification: Notification): boolean {
  const { type, topType, topId, id, parentId } = notification;
  if (!isModuleOn(notification)) {
    void inject(VlPopupService).alert(
      t("mynotifications.popup.title.does_not_exist_anymore"),
      t("mynotifications.popup.body.does_not_exist_anymore"),
      t("common.button.ok_got_it"),
    );
    return false;
  }
  const navigation = inject(NavigationService);
  if (topType === "group") {
    // The types are told apart by how they begin, so a new type with one of these prefixes takes
    // the same way, and any other type of a group opens the group itself.
    if (type.startsWith("event")) {
      const event = { groupId: topId, eventId: id!, showJumpToGroupButton: true };
      void inject(VlModalService).showEventDetails(event);
      return false;
    }
    if (type.startsWith("galleryDocument")) void navigation.navigateToGroupDocumentsTab(topId);
    else if (type.startsWith("message")) void navigation.navigateToMessage(topId, id);
    else void navigation.navigateToGroup(topId);
  } else if (topType === "channel") {
    // A published post is its own target; for other news of a channel the post is the parent.
    // Without such an id nothing opens, and the answer is still false.
    const articleId = articleIdOf(notification);
    const scrollToLastComment = type.startsWith("articleComment");
    if (articleId) {
      void inject(ArticleOpenerService).show(
        { channelId: topId, id: articleId },
        { scrollToLastComment },
      );
    }
    return false;
  } else if (topType === "form") {
    // The topic is the template and id is the form made from it. Both are passed on, because
    // resetting the badge needs the pair.
    if (id) void openForm(topId, id);
    return false;
  } else if (topType === "taskContainer") {
    // The topic is the container and the parent is the task; the id of the notification itself
    // plays no part here.
    openTask(topId, parentId);
  } else if (topType === "dispatch") {
    void navigation.navigateToMyDocuments();
  } else return false;
  return true;
}

async function openForm(templateId: string, formId: string): Promise<void> {
  // The form is tried first, and its badge is reset only when the service answers that it could
  // not be shown.
  const isThere = await inject(FormsService).showForm(formId);
  if (!isThere) await inject(BadgeResetService).resetBadgeForm(templateId, formId);
}

export function openTask(containerId: string, taskId?: string): void {
  void inject(NavigationService).navigateToAllTasks();
  // The list of all tasks is opened in either case, and the task follows if there is an id. A
  // failure while showing it or resetting its badge is swallowed, as nobody waits for this
  // promise.
  if (taskId) void showTaskOrForget(containerId, taskId).catch(() => undefined);
}

/** What is new of a task that is gone would count for ever: nobody can look at it. */
async function showTaskOrForget(containerId: string, taskId: string): Promise<void> {
  const isThere = await showTask(taskId);
  if (!isThere) await inject(BadgeResetService).resetBadgeForOneTask(containerId, taskId);
}
