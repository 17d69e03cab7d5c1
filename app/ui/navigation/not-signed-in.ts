import { t } from "@/base/language/texts";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { inject } from "@/registry";

/** For everything that only somebody signed in can open. */
export function sayNotSignedIn(): void {
  void inject(NotificationFactory).error(
    t("navigation.notification.error.body.not_signed_in"),
    t("navigation.notification.error.title.not_signed_in"),
  );
}
