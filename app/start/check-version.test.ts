/*
 * Tests the version checks of the browser and of the phone with fake timers and services provided
 * through the registry. In the browser the clock drives the check, and `served` decides what the
 * request yields. On the phone the test calls the captured listener `notify` itself. Both read the
 * result from the list of open popups, the phone also from what its fake bridge was told.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { Config } from "@/config";
import { type FakePhone, installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { checkDeviceVersion } from "./check-device-version";
import { checkWebVersion } from "./check-web-version";

const MINUTE = 60_000;
const openPopups = () => inject(VlPopupService).popups;

/** Taps the last button of the popup, the one that goes on, or closes it without an answer. */
async function answer(goesOn: boolean): Promise<void> {
  const [popup] = openPopups();
  if (goesOn) popup?.tap(popup.content.buttons.at(-1)!);
  else popup?.dismiss();
  // Advancing by nothing still lets pending promises run, so the code that awaited the popup has
  // gone on before the test looks.
  await vi.advanceTimersByTimeAsync(0);
}

beforeEach(() => {
  vi.useFakeTimers();
});

describe("in the browser", () => {
  let served: () => Promise<unknown>;

  beforeEach(() => {
    // `served` is looked up at each request, so a test can set it after `checkWebVersion` has
    // started its interval.
    provide(HttpClient, { get: vi.fn(() => served()) as never });
    checkWebVersion();
  });

  test("a newer version is offered, and offered again a minute after it was declined", async () => {
    served = async () => ({ webapp_version: "3.27.36" });
    // Ticks come after one, two and three minutes. The first opens the popup and the other two
    // find that check still waiting, so one popup is open, not three.
    await vi.advanceTimersByTimeAsync(3 * MINUTE);
    expect(openPopups()).toHaveLength(1);
    await answer(false);
    expect(openPopups()).toHaveLength(0);
    await vi.advanceTimersByTimeAsync(MINUTE);
    expect(openPopups()).toHaveLength(1);
  });

  // A string has no `webapp_version` and a rejection is caught, so both end as an undefined
  // version.
  test.each([
    ["the same version", async () => ({ webapp_version: "3.27.35" })],
    ["a page instead of the file", async () => "<!doctype html>"],
    ["no answer", () => Promise.reject(new Error())],
  ])("%s asks nothing", async (_, answers) => {
    served = answers;
    await vi.advanceTimersByTimeAsync(2 * MINUTE);
    expect(openPopups()).toHaveLength(0);
    // Two requests in two minutes also show that a check without an offer ends and lets the next
    // one start.
    expect(inject(HttpClient).get).toHaveBeenCalledTimes(2);
  });
});

describe("on a phone", () => {
  let phone: FakePhone;
  let notify: (properties: Partial<TenantProperties>) => void;

  beforeEach(() => {
    // Has to come before `checkDeviceVersion`, which returns at once in a browser build and would
    // never hand over its listener.
    Config.IsBuildTargetBrowser = false;
    phone = installFakeBridge("ios");
    provide(TenantConfigurationService, {
      getAndNotifyTenantProperties: (listener) => (notify = listener as never),
    });
    checkDeviceVersion();
  });
  // `Config` is shared between tests, so what the cases changed is put back.
  afterEach(() => {
    Config.IsBuildTargetBrowser = true;
    Config.OS.isIOS = false;
    delete window.deviceBridge;
  });

  const tenant = {
    requiredMinimalVersion: "4.0.0",
    iosStoreURL: "ios",
    androidStoreURL: "android",
  };

  test.each([
    { isIOS: true, requiredStoreType: "PUBLIC_STORE", opens: ["open ios"], comesBack: false },
    { isIOS: true, requiredStoreType: "PRIVATE_STORE", opens: [], comesBack: false },
    { isIOS: true, requiredStoreType: undefined, opens: ["open ios"], comesBack: true },
    { isIOS: false, requiredStoreType: "PUBLIC_STORE", opens: ["open android"], comesBack: true },
  ])("an outdated app leads to the right store: %o", async (how) => {
    Config.OS.isIOS = how.isIOS;
    notify({ ...tenant, requiredStoreType: how.requiredStoreType });
    // Comes while the first question is still open, and must not add a second popup.
    notify({ ...tenant, requiredStoreType: how.requiredStoreType });
    expect(openPopups()).toHaveLength(1);
    await answer(true);
    expect(phone.told).toEqual(how.opens);
    // "PUBLIC_STORE" comes back on Android but not on iOS, because the store type is looked at on
    // iOS only.
    expect(openPopups()).toHaveLength(how.comesBack ? 1 : 0);
  });

  test("the back button leaves an outdated app, which asks again", async () => {
    // `isIOS` is false here, so closing the popup takes the Android way, whatever kind of bridge
    // is installed.
    notify(tenant);
    await answer(false);
    expect(phone.told).toEqual(["move to background"]);
    expect(openPopups()).toHaveLength(1);
  });

  test("a company that requires nothing, or no more than is there, asks nothing", () => {
    notify({});
    notify({ requiredMinimalVersion: Config.AppVersion });
    expect(openPopups()).toHaveLength(0);
  });
});
