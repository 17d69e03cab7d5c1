import { t } from "@/common/language/texts";
import { NotificationFactory } from "@/common/notification/notification.factory";
import { inject } from "@/registry";

// What every place says that takes a code.

export function sayCodeIsWrong(): void {
  void inject(NotificationFactory).error(
    t("register.notification.body.registration_code_wrong"),
    t("register.notification.title.registration_code_wrong"),
  );
}

export function sayRegistrationIsCompleted(): void {
  void inject(NotificationFactory).error(
    t("register.notification.body.registration_already_completed_error"),
    t("register.notification.title.registration_already_completed_error"),
  );
}
