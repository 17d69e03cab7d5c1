import { t } from "@/common/language/texts";
import { vlRemoteLogger } from "@/common/log/remote-logger";
import { appRouter } from "@/common/navigation/app-router";
import { NotificationFactory } from "@/common/notification/notification.factory";
import { VlUpdateService } from "@/common/update/vl-update.service";
import { Config } from "@/config";
import { inject } from "@/registry";
import { closeDialogOnBack } from "./close-dialog-on-back";
import { guardRoute } from "./route-guard";
import { states } from "./states";
import { applyUrlRules } from "./url-rules";

/** Gives the router its screens and the rules by which addresses are read. */
export function installRoutes(): void {
  for (const state of states) appRouter.addRoute(state);
  closeDialogOnBack();
  appRouter.beforeEach((to, from) => {
    let outcome = applyUrlRules(to, from);
    if (outcome === true && Config.IsBuildTargetBrowser) outcome = guardRoute(to);
    // An address that leads elsewhere must not catch whoever goes back in the browser.
    const isInHistory = appRouter.options.history.location === to.fullPath;
    return isInHistory && typeof outcome === "object" ? { ...outcome, replace: true } : outcome;
  });
  appRouter.onError(screenIsMissing);
}

/** The code of a screen comes when it is first opened, and may fail to. */
function screenIsMissing(error: unknown): void {
  vlRemoteLogger.error("AppConfig: Error opening a screen", error);
  const notifications = inject(NotificationFactory);
  if (inject(VlUpdateService).isOnline()) {
    void notifications.unexpectedError();
    return;
  }
  void notifications.error(
    t("common.servererror.notification.body.offline"),
    t("common.servererror.notification.title.offline"),
  );
}
