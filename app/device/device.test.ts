/*
 * Runs the device code against a fake bridge, with Config switched to the device build for each
 * test. Config and window are shared by all tests, so each one is followed by a reset.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { Config } from "@/config";
import { inject } from "@/registry";
import type { DeviceBridge } from "./bridge";
import { detectPlatform } from "./detect-platform";
import { readDeviceFacts } from "./device-facts";
import { installFakeBridge } from "./fake-bridge";
import { VibrateService } from "./vibrate.service";
import { VlAndroidPermissionService } from "./vl-android-permission.service";

/**
 * Read once at loading, before a test can overwrite it with an installed version.
 */
const buildVersion = Config.AppVersion;

beforeEach(() => {
  Config.IsBuildTargetBrowser = false;
});
afterEach(() => {
  Config.IsBuildTargetBrowser = true;
  Config.AppVersion = buildVersion;
  delete window.deviceBridge;
  // Comes last, because it derives Config.OS from the build flag and the bridge that were just
  // reset.
  detectPlatform();
});

test.each([
  ["ios", "IOS"],
  ["android", "ANDROID"],
  [undefined, "LOCAL_DEV"],
] as const)("the device build on %s calls itself %s", (platform, name) => {
  if (platform) installFakeBridge(platform);
  detectPlatform();
  expect(Config.OS).toMatchObject({
    platformName: name,
    isIOS: platform === "ios",
    isAndroid: platform === "android",
  });
});

test("the installed version counts, and one that differs from the build's is reported", async () => {
  const error = vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  const app = { getVersionNumber: async () => "3.28.0", getVersionCode: async () => "328000" };
  installFakeBridge("android", { app: app as DeviceBridge["app"] });
  await readDeviceFacts();
  expect(Config).toMatchObject({ AppVersion: "3.28.0", AppVersionCode: "328000" });
  expect(Config.deviceModel).toBe("Test");
  // Holds as long as the build's own version is not 3.28.0, since only a difference is reported.
  expect(error).toHaveBeenCalledOnce();

  // Now the version would resolve to 3.29.0 while the code fails, so the pair is dropped and
  // 3.28.0 stays.
  app.getVersionCode = () => Promise.reject(new Error());
  app.getVersionNumber = async () => "3.29.0";
  await readDeviceFacts();
  expect(Config.AppVersion).toBe("3.28.0");
});

// A permission already held suffices without a grant. In the last case the lookup itself throws,
// and the answer is no although a request would have been granted.
test.each([
  { has: true, grants: false, answer: true },
  { has: false, grants: true, answer: true },
  { has: false, grants: false, answer: false },
  { has: new Error(), grants: true, answer: false },
])("a permission: %o", async ({ has, grants, answer }) => {
  const permissions = {
    has: async () => {
      if (has instanceof Error) throw has;
      return has;
    },
    request: async () => grants,
  };
  installFakeBridge("android", { permissions });
  const service = inject(VlAndroidPermissionService);
  expect(await service.requestPermissionForAndroid6AndAbove("CAMERA")).toBe(answer);
});

test.each([
  ["ios", "tick"],
  ["android", "vibrate 100"],
] as const)("a short vibration on %s: %s", async (platform, told) => {
  // The fake phone notes what it is told, which shows that iOS gets a tick and Android a vibration
  // of 100 milliseconds.
  const phone = installFakeBridge(platform);
  await inject(VibrateService).vibrateShort();
  expect(phone.told).toEqual([told]);
});
