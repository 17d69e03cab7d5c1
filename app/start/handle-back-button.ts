import { vlRemoteLogger } from "@/common/log/remote-logger";
import { ModalEngineService } from "@/common/modal/modal-engine.service";
import { appRouter } from "@/common/navigation/app-router";
import { NavigationService } from "@/common/navigation/navigation.service";
import { overlayStack } from "@/common/overlay/overlay-stack";
import { backButton } from "@/device/back-button";
import { inject } from "@/registry";

/** The back button of Android closes what is open, else goes back, else leaves the app running. */
export function handleBackButton(): void {
  closeDialogBeforeGoingBack();
  backButton.onPress(async () => {
    if (overlayStack.dismissTopmost() || inject(NavigationService).goBackInHistory()) return;
    try {
      await backButton.moveToBackground();
    } catch (error) {
      vlRemoteLogger.error("AppConfig, _configureAndroidBackButton: Error leaving the app!", error);
    }
  });
}

/**
 * The back button of a browser closes an open dialog, too: on a phone it covers the whole page, and
 * nobody would see that the address has changed.
 */
function closeDialogBeforeGoingBack(): void {
  let isGoingBack = false;
  appRouter.options.history.listen((_to, _from, { direction }) => {
    isGoingBack = direction === "back";
  });
  appRouter.beforeEach(() => {
    const closesDialog = isGoingBack && inject(ModalEngineService).isModalDialogOpen();
    isGoingBack = false;
    // A sheet that the dialog opens now, to ask about changes, would close with the change of address.
    if (closesDialog) setTimeout(() => overlayStack.dismissTopmost());
    return !closesDialog;
  });
}
