/*
 * Plays several starts of an Android phone and counts the popups that `offerAutoStart` opens. The
 * fake update service runs its callback at once, so only the delay before the question has to be
 * advanced with the fake timers.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { type FakePhone, installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { offerAutoStart } from "./offer-auto-start";

let phone: FakePhone;

beforeEach(() => {
  vi.useFakeTimers();
  Config.OS.isAndroid = true;
  phone = installFakeBridge("android");
  provide(VlUpdateService, { afterStartup: (callback) => callback() as never });
});
afterEach(() => {
  Config.OS.isAndroid = false;
  delete window.deviceBridge;
});

async function start(): Promise<number> {
  offerAutoStart();
  // As long as `DELAY` in the tested code; with less, the popup would not be there yet.
  await vi.advanceTimersByTimeAsync(2000);
  return inject(VlPopupService).popups.length;
}

async function tap(button: number): Promise<void> {
  const [popup] = inject(VlPopupService).popups;
  // Button 0 declines and button 1 agrees.
  popup!.tap(popup!.content.buttons[button]!);
  await vi.advanceTimersByTimeAsync(0);
}

test("who declines is asked at the next start, who agrees never again", async () => {
  expect(await start()).toBe(1);
  await tap(0);
  expect(phone.told).toEqual([]);
  expect(await start()).toBe(1);
  await tap(1);
  expect(phone.told).toEqual(["open auto-start"]);
  // The agreement is remembered through `rememberOnOk`: no popup comes, and the setting is not
  // opened a second time.
  expect(await start()).toBe(0);
  expect(phone.told).toHaveLength(1);
});

test("phones without the setting ask nothing", async () => {
  window.deviceBridge!.autoStart.hasSetting = async () => false;
  expect(await start()).toBe(0);
});
