import { appRouter } from "@/common/navigation/app-router";
import { Config } from "@/config";
import { guardRoute } from "./route-guard";
import { states } from "./states";
import { applyUrlRules } from "./url-rules";

/** Gives the router its screens and the rules by which addresses are read. */
export function installRoutes(): void {
  for (const state of states) appRouter.addRoute(state);
  appRouter.beforeEach((to, from) => {
    const outcome = applyUrlRules(to, from);
    if (outcome !== true) return outcome;
    return Config.IsBuildTargetBrowser ? guardRoute(to) : true;
  });
}
