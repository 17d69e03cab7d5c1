import { vlRemoteLogger } from "@/base/log/remote-logger";
import { SecurityService } from "@/common/security/security.service";
import { backButton } from "@/device/back-button";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { overlayStack } from "@/ui/overlay/overlay-stack";

/**
 * The back button of Android closes what is open, else goes back, else leaves the app running. Whoever
 * cannot unlock the app leaves it at once: the question would only come back.
 */
export function handleBackButton(): void {
  const closeOrGoBack = () =>
    overlayStack.dismissTopmost() || inject(NavigationService).goBackInHistory();
  backButton.onPress(async () => {
    if (!inject(SecurityService).isCovered && closeOrGoBack()) return;
    try {
      await backButton.moveToBackground();
    } catch (error) {
      vlRemoteLogger.error("AppConfig, _configureAndroidBackButton: Error leaving the app!", error);
    }
  });
}
