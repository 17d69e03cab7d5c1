import type { RouteLocationNormalized, RouteLocationRaw } from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { sayNotSignedIn } from "@/ui/navigation/not-signed-in";
import { signedOutHome } from "./first-state";

/** What everybody may open. */
const OPEN =
  /^(start|switch|tenant-suspended|download|delete-account)$|^(show_legal_|public\.|base\.)/;
/** Nobody who is signed in has anything to do here. */
const SIGNED_OUT_ONLY = /^(start|switch)$|^(public\.|base\.)/;

/** Keeps people out of screens that are not theirs. */
export function guardRoute(
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
): RouteLocationRaw | true {
  const name = String(to.name);
  const user = inject(UserService);
  if (user.signedIn()) {
    const isForbidden = name.startsWith("app-admin") && !user.hasRoleAdmin();
    return isForbidden || SIGNED_OUT_ONLY.test(name) ? inject(NavigationService).enterHome() : true;
  }
  if (OPEN.test(name)) return true;
  // The sign-in has ended under a screen that was still completing its address: nobody asked for it.
  if (from.name && !OPEN.test(String(from.name))) return signedOutHome();
  appEvents.emit("close-all-modals");
  void sayNotSignedIn(() => appRouter.push(to.fullPath));
  return signedOutHome();
}
