import type { RouteLocationNormalized, RouteLocationRaw } from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { sayNotSignedIn } from "@/ui/navigation/not-signed-in";
import { firstState, signedOutHome } from "./first-state";

/** What everybody may open. */
const OPEN =
  /^(start|switch|tenant-suspended|download|delete-account)$|^(show_legal_|public\.|base\.)/;
/** Nobody who is signed in has anything to do here. */
const SIGNED_OUT_ONLY = /^(start|switch)$|^(public\.|base\.)/;

/** Screens that not every company has, or that it shows only to some. */
const LIMITED: Record<string, () => boolean> = {
  "home.main.app.userdirectory": () => inject(AppSystemService).maySeeUserDirectory(),
  "public.main.calendar": () =>
    Boolean(inject(TenantConfigurationService).getTenantProperties().calendarEnabled),
};

/** Keeps people out of screens that are not theirs. */
export function guardRoute(
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
): RouteLocationRaw | true {
  const name = String(to.name);
  const user = inject(UserService);
  if (user.signedIn()) {
    const isForbidden = name.startsWith("app-admin") && !user.hasRoleAdmin();
    if (isForbidden || SIGNED_OUT_ONLY.test(name)) return inject(NavigationService).enterHome();
    return guardLimited(name);
  }
  if (OPEN.test(name)) return guardLimited(name);
  // The sign-in has ended under a screen that was still completing its address: nobody asked for it.
  if (from.name && !OPEN.test(String(from.name))) return signedOutHome();
  appEvents.emit("close-all-modals");
  void sayNotSignedIn(() => appRouter.push(to.fullPath));
  return signedOutHome();
}

function guardLimited(name: string): RouteLocationRaw | true {
  const isAllowed = LIMITED[name];
  if (!isAllowed) return true;
  const company = inject(TenantConfigurationService);
  if (company.getTenantProperties().tenantKey) return isAllowed() || firstState();
  // At the first visit, the company is known only later.
  void Promise.all([company.untilKnown(), appRouter.isReady()]).then(() => {
    if (appRouter.currentRoute.value.name === name && !isAllowed()) void appRouter.replace("/");
  });
  return true;
}
