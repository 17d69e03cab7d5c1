import { vlRemoteLogger } from "@/common/log/remote-logger";
import { appRouter } from "@/common/navigation/app-router";
import { reportMissingCode } from "@/common/notification/report-missing-code";
import { Config } from "@/config";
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
  appRouter.onError((error) => {
    vlRemoteLogger.error("AppConfig: Error opening a screen", error);
    reportMissingCode();
  });
}
