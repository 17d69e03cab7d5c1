import { afterEach, expect, test, vi } from "vitest";
import { NavigationService } from "@/common/navigation/navigation.service";
import { overlayStack } from "@/common/overlay/overlay-stack";
import { installFakeBridge } from "@/device/fake-bridge";
import { provide } from "@/registry";
import { handleBackButton } from "./handle-back-button";

afterEach(() => {
  delete window.deviceBridge;
});

test("the back button closes what is open, then goes back, then leaves the app running", async () => {
  const phone = installFakeBridge("android");
  const goBackInHistory = vi.fn().mockReturnValueOnce(true).mockReturnValue(false);
  provide(NavigationService, { goBackInHistory });
  handleBackButton();
  await new Promise((done) => setTimeout(done));

  const dismiss = vi.fn();
  const closeOverlay = overlayStack.add({ dismiss });
  phone.pressBack();
  expect(dismiss).toHaveBeenCalledOnce();
  expect(goBackInHistory).not.toHaveBeenCalled();

  closeOverlay();
  phone.pressBack();
  expect(phone.told).toEqual([]);
  phone.pressBack();
  await vi.waitFor(() => expect(phone.told).toEqual(["move to background"]));
});
