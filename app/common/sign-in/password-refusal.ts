import { t } from "@/common/language/texts";
import { NotificationFactory } from "@/common/notification/notification.factory";
import { ServerErrorService } from "@/common/requests/server-error.service";
import { inject } from "@/registry";

/** Says that a password was wrong or, where nobody could tell, that there was no answer. Resolves when it was read. */
export function sayPasswordRefused(error: unknown): Promise<void> {
  const notifications = inject(NotificationFactory);
  const status = inject(ServerErrorService).getStatusCode(error);
  if (status === 401 || status === 403) {
    return notifications.error(
      t("security.notification.body.wrong_password"),
      t("security.notification.title.wrong_password"),
    );
  }
  return notifications.error(
    t("common.servererror.notification.body.service_offline"),
    t("common.servererror.notification.title.service_offline"),
  );
}
