import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

// What every place says that takes a code.

export function sayCodeIsWrong(): void {
  void inject(NotificationFactory).error(
    t("register.notification.body.registration_code_wrong"),
    t("register.notification.title.registration_code_wrong"),
  );
}

/** Says that a code could not be checked. Elsewhere a 401 or 403 ends the sign-in, and says enough. */
export function reportUncheckedCode(error: unknown, textOfFailure: string): void {
  const errors = inject(ServerErrorService);
  const status = errors.getStatusCode(error);
  if (status === 401 || status === 403) void inject(NotificationFactory).unexpectedError();
  else errors.report(error, textOfFailure);
}

export function sayRegistrationIsCompleted(): void {
  void inject(NotificationFactory).error(
    t("register.notification.body.registration_already_completed_error"),
    t("register.notification.title.registration_already_completed_error"),
  );
}
