import { vlRemoteLogger } from "@/common/log/remote-logger";
import { NavigationService } from "@/common/navigation/navigation.service";
import { overlayStack } from "@/common/overlay/overlay-stack";
import { backButton } from "@/device/back-button";
import { inject } from "@/registry";

/** The back button of Android closes what is open, else goes back, else leaves the app running. */
export function handleBackButton(): void {
  backButton.onPress(async () => {
    if (overlayStack.dismissTopmost() || inject(NavigationService).goBackInHistory()) return;
    try {
      await backButton.moveToBackground();
    } catch (error) {
      vlRemoteLogger.error("AppConfig, _configureAndroidBackButton: Error leaving the app!", error);
    }
  });
}
