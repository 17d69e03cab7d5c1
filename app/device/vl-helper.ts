import { ENV } from "@/config";

/** Tells whether the app runs on a phone that works for it. */
export const vlHelper = {
  isDeviceBridgeSupported(): boolean {
    return window.deviceBridge !== undefined;
  },

  /** Developers see in their browser what only phones offer. */
  isDeviceBridgeSupportedOrMockDeviceBridgeInBrowser(): boolean {
    return this.isDeviceBridgeSupported() || ENV.mockDeviceBridgeInBrowser;
  },
};
