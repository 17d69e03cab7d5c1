import { showTask } from "@/common/tasks/show-task";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { articleIdOf, type Notification } from "./notification";

/** Opens what a notification is about. Answers whether there is such a place. */
export function openCause(notification: Notification): boolean {
  const { type, topType, topId, id, parentId } = notification;
  const navigation = inject(NavigationService);
  if (topType === "group") {
    if (type.startsWith("event")) void navigation.navigateToGroupEventTab(topId, id);
    else if (type.startsWith("galleryDocument")) void navigation.navigateToGroupDocumentsTab(topId);
    else if (type.startsWith("message")) void navigation.navigateToMessage(topId, id);
    else void navigation.navigateToGroup(topId);
  } else if (topType === "channel") {
    void navigation.navigateToChannel(topId, { articleId: articleIdOf(notification) });
  } else if (topType === "form") {
    void navigation.navigateToFormTemplate(topId, id);
  } else if (topType === "taskContainer") {
    void navigation.navigateToAllTasks();
    if (parentId) void showTask(parentId).catch(() => undefined);
  } else if (topType === "dispatch") {
    void navigation.navigateToMyDocuments();
  } else return false;
  return true;
}
