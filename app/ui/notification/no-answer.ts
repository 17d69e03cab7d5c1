import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { type ErrorOptions, NotificationFactory } from "./notification.factory";

/** The back end does not answer, and nobody can tell which side is at fault. Resolves when it was read. */
export function sayServiceOffline(options?: ErrorOptions): Promise<void> {
  return inject(NotificationFactory).error(
    t("common.servererror.notification.body.service_offline"),
    t("common.servererror.notification.title.service_offline"),
    options,
  );
}
