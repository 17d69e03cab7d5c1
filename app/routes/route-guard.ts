import type { RouteLocationNormalized, RouteLocationRaw } from "vue-router";
import { appEvents } from "@/common/events/app-events";
import { t } from "@/common/language/texts";
import { NotificationFactory } from "@/common/notification/notification.factory";
import { UserService } from "@/common/sign-in/user.service";
import { inject } from "@/registry";
import { signedOutHome } from "./first-state";

const OPEN_STATES = ["start", "switch", "tenant-suspended", "download", "delete-account"];
const OPEN_PREFIXES = ["show_legal_", "public.", "base."];
/** Nobody who is signed in has anything to do here. */
const SIGNED_OUT_ONLY = /^(start$|switch$|public\.|base\.)/;

/** Keeps people out of screens that are not theirs. */
export function guardRoute(to: RouteLocationNormalized): RouteLocationRaw | true {
  const name = String(to.name ?? "");
  const user = inject(UserService);
  if (user.signedIn()) {
    const isForbidden = name.startsWith("app-admin") && !user.hasRoleAdmin();
    return isForbidden || SIGNED_OUT_ONLY.test(name) ? { name: "home.main.app.dashboard" } : true;
  }
  if (isOpen(name)) return true;
  appEvents.emit("close-all-modals");
  void inject(NotificationFactory).error(
    t("navigation.notification.error.body.not_signed_in"),
    t("navigation.notification.error.title.not_signed_in"),
  );
  return signedOutHome();
}

function isOpen(name: string): boolean {
  return OPEN_STATES.includes(name) || OPEN_PREFIXES.some((prefix) => name.startsWith(prefix));
}
