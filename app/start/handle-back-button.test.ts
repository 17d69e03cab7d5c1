/*
 * Presses the back button of a fake phone and follows it from the topmost overlay through the
 * history to the background. All cases share one test, so each press starts from what the earlier
 * ones have left.
 */
import { afterEach, expect, test, vi } from "vitest";
import { SecurityService } from "@/common/security/security.service";
import { installFakeBridge } from "@/device/fake-bridge";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { handleBackButton } from "./handle-back-button";

afterEach(() => {
  delete window.deviceBridge;
});

test("the back button closes what is open, then goes back, then leaves the app running, a locked one at once", async () => {
  const phone = installFakeBridge("android");
  // The first step back succeeds, and later ones find nothing to go back to.
  const goBackInHistory = vi.fn().mockReturnValueOnce(true).mockReturnValue(false);
  const security = { isCovered: false };
  provide(NavigationService, { goBackInHistory });
  provide(SecurityService, security);
  handleBackButton();
  await new Promise((done) => setTimeout(done));

  const dismiss = vi.fn();
  const closeOverlay = overlayStack.add({ dismiss });
  phone.pressBack();
  expect(dismiss).toHaveBeenCalledOnce();
  expect(goBackInHistory).not.toHaveBeenCalled();

  security.isCovered = true;
  phone.pressBack();
  // `splice(0)` empties the list as it reads it, so the checks below see only what later presses
  // add.
  await vi.waitFor(() => expect(phone.told.splice(0)).toEqual(["move to background"]));
  // The overlay is still on the stack, yet the covered app left without dismissing it again.
  expect(dismiss).toHaveBeenCalledOnce();

  security.isCovered = false;
  closeOverlay();
  phone.pressBack();
  expect(phone.told).toEqual([]);
  phone.pressBack();
  await vi.waitFor(() => expect(phone.told).toEqual(["move to background"]));
});
