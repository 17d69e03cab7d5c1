import { t } from "@/common/language/texts";
import { VlUpdateService } from "@/common/update/vl-update.service";
import { inject } from "@/registry";
import { NotificationFactory } from "./notification.factory";

/**
 * The code of a screen or a picker comes when it is first opened, and may fail to. People hear that
 * here. Resolves when they have closed the message.
 */
export function reportMissingCode(): Promise<void> {
  const notifications = inject(NotificationFactory);
  if (inject(VlUpdateService).isOnline()) return notifications.unexpectedError();
  return notifications.error(
    t("common.servererror.notification.body.offline"),
    t("common.servererror.notification.title.offline"),
  );
}
