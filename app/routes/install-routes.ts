import { type RouteLocationNormalized, START_LOCATION } from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { appRouter, takePlaceGoneOnTo } from "@/base/router/app-router";
import { PhotoViewerService } from "@/common/images/photo-viewer/photo-viewer.service";
import { inject } from "@/registry";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { ModalEngineService } from "@/ui/modal/modal-engine.service";
import { mayLeavePage } from "@/ui/navigation/ask-before-leaving";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { guardRoute } from "./route-guard";
import { states } from "./states";
import { applyUrlRules, nameCompany } from "./url-rules";

/** They lie over the dialogs from which people open them. */
const isLegalDocument = ({ name }: RouteLocationNormalized) => /^show_legal_/.test(String(name));

/** Gives the router its screens and the rules by which addresses are read. */
export function installRoutes(): void {
  for (const state of states) appRouter.addRoute(state);
  /** How far the browser's own buttons lead, while they do. */
  let steps = 0;
  /** Somebody follows a link of a text, or has typed an address. */
  let isFollowing = false;
  appRouter.options.history.listen((_to, _from, { delta }) => {
    steps = delta;
    setTimeout(() => (steps = 0));
    isFollowing = delta === 0;
    // A question of this page would stand over the next one. What the way there has to say comes later.
    if (isFollowing) appEvents.emit("close-all-popups");
  });
  appRouter.afterEach((to, from, failure) => {
    // Dialogs would cover what the link leads to.
    const isCovered = to.path !== from.path && !isLegalDocument(to);
    if (isFollowing && !failure && isCovered) void leaveDialogs();
    isFollowing = false;
  });
  appRouter.beforeEach((to, from) => {
    const place = takePlaceGoneOnTo();
    if (place) {
      steps = 0;
      return place;
    }
    if (steps < 0 && !isLegalDocument(from) && uncoverPage()) return false;
    // This page stands twice in the history, so that a dialog could be closed. Nobody wants to see it again.
    if (steps === -1 && to.fullPath === from.fullPath) appRouter.back();
    const by = steps;
    const goAgain = () => (by ? appRouter.go(by) : (location.hash = to.fullPath));
    if (to.path !== from.path && !mayLeavePage(goAgain)) return false;
    let outcome = applyUrlRules(to, from, steps !== 0);
    if (outcome === true) outcome = guardRoute(to, from);
    // Later, it could call back somebody who has gone on already.
    if (outcome === true) outcome = nameCompany(to);
    const isInHistory = appRouter.options.history.location === to.fullPath;
    // An address that leads elsewhere must not catch whoever goes back in the browser.
    return isInHistory && typeof outcome === "object" ? { ...outcome, replace: true } : outcome;
  });
  appRouter.onError(async (error, _to, from) => {
    vlRemoteLogger.error("Routes: Error opening a screen", error);
    // Else the same link, followed once more, would change nothing in the address.
    if (isFollowing && from !== START_LOCATION) appRouter.options.history.go(-1, false);
    isFollowing = false;
    await inject(NotificationFactory).unexpectedError();
    // Whoever has no screen yet could do nothing on the empty page.
    if (from === START_LOCATION) location.reload();
  });
}

/** A dialog or a picture covers the page, and nobody would see that another one has opened below. */
function uncoverPage(): boolean {
  const dialog = inject(ModalEngineService).dialogs.at(-1);
  const isCovered =
    inject(PhotoViewerService).shown ||
    (dialog && (!dialog.appearance.hasAddress || overlayStack.isCovered(dialog)));
  return Boolean(isCovered) && overlayStack.dismissTopmost();
}
