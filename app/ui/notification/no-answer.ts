import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { type ErrorOptions, NotificationFactory } from "./notification.factory";

// What people hear when the back end does not answer. Both resolve when it was read.

export function sayOffline(): Promise<void> {
  return inject(NotificationFactory).error(
    t("common.servererror.notification.body.offline"),
    t("common.servererror.notification.title.offline"),
  );
}

/** Where nobody can tell which side is at fault. */
export function sayServiceOffline(options?: ErrorOptions): Promise<void> {
  return inject(NotificationFactory).error(
    t("common.servererror.notification.body.service_offline"),
    t("common.servererror.notification.title.service_offline"),
    options,
  );
}
