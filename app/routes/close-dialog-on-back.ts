import { ModalEngineService } from "@/common/modal/modal-engine.service";
import { appRouter } from "@/common/navigation/app-router";
import { overlayStack } from "@/common/overlay/overlay-stack";
import { inject } from "@/registry";

/**
 * The back button of a browser closes an open dialog and stays on the page: on a phone the dialog
 * covers it all, and nobody would see that another page has opened below.
 */
export function closeDialogOnBack(): void {
  let isGoingBack = false;
  appRouter.options.history.listen((_to, _from, { direction }) => {
    isGoingBack = direction === "back";
    setTimeout(() => (isGoingBack = false));
  });
  appRouter.beforeEach(() => {
    if (!isGoingBack || !inject(ModalEngineService).isModalDialogOpen()) return true;
    overlayStack.dismissTopmost();
    return false;
  });
}
