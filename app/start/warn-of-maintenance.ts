import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

const SHOW_TIME = 5000;

/** While the back end is being worked on, nobody else says why nothing happens. */
export function warnOfMaintenance(): void {
  const notifications = inject(NotificationFactory);
  const warn = () => {
    const warning = t("common.servererror.notification.service_maintenance");
    // One that is there need not come again with every request.
    if (notifications.toast?.message === warning) return;
    notifications.warning(warning, undefined, { showTime: SHOW_TIME });
  };
  // Whoever has asked hears of it next, and hides the sign of waiting, or whatever shows in its place.
  appEvents.on("error:maintenance", () => setTimeout(warn));
}
