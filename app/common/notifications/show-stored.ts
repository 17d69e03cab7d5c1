import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Nobody sees switches that don't show what is stored: where that can't be loaded, the dialog closes. */
export async function showStored(
  load: () => Promise<unknown>,
  closeModal: () => void,
): Promise<void> {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.load_progress"));
  try {
    await load();
    notifications.hide();
  } catch (error) {
    notifications.hide();
    closeModal();
    inject(ServerErrorService).report(error, "NotificationSettings: Error loading switches");
  }
}
