import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { sayServiceOffline } from "@/ui/notification/no-answer";
import { type ErrorOptions, NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Says that a password was wrong or, where nobody could tell, that there was no answer. Resolves when it was read. */
export function sayPasswordRefused(error: unknown, options?: ErrorOptions): Promise<void> {
  const status = inject(ServerErrorService).getStatusCode(error);
  if (status !== 401 && status !== 403) return sayServiceOffline(options);
  return inject(NotificationFactory).error(
    t("security.notification.body.wrong_password"),
    t("security.notification.title.wrong_password"),
    options,
  );
}
