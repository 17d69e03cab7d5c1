import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** For everything that only somebody signed in can open. */
export function sayNotSignedIn(): void {
  void inject(NotificationFactory).error(
    t("navigation.notification.error.body.not_signed_in"),
    t("navigation.notification.error.title.not_signed_in"),
  );
}
