/*
 * Plays a phone and a back end around `PushNotificationService`. Sign-ins, sign-outs and messages
 * from the fake phone go in; the calls for the device token, the app's events and what the phone
 * was told come out. Messages are told only after `vl-startup-completed`, so tests that wait for
 * their effect emit it after the push and then let 300 ms pass.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { RequestFailure } from "@/base/requests/http-client";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { liveData } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { UserDataService } from "@/common/users/user-data.service";
import { Config } from "@/config";
import { type FakePhone, installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { ModalEngineService } from "@/ui/modal/modal-engine.service";
import { PushNotificationService } from "./push-notification.service";

const setUserDeviceToken = vi.fn();
const removeUserDeviceToken = vi.fn();
let phone: FakePhone;

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.spyOn(appRouter, "push").mockResolvedValue(undefined);
  Config.IsBuildTargetBrowser = false;
  phone = installFakeBridge("android");
  // `clearAllMocks` forgets the calls but keeps what a mock answers, so a refusal set by an
  // earlier test is replaced here.
  setUserDeviceToken.mockResolvedValue({});
  removeUserDeviceToken.mockResolvedValue({});
  provide(UserDataService, { setUserDeviceToken, removeUserDeviceToken });
  // Made for its effect alone, and last, when the bridge and the fakes are in place.
  inject(PushNotificationService);
});
afterEach(() => {
  // `Config` and `window` outlive a test, so both are put back.
  Config.IsBuildTargetBrowser = true;
  delete window.deviceBridge;
});

async function signIn(): Promise<void> {
  // The user is JSON text inside the JSON of the claims, hence turned into text twice. The claims
  // form the middle one of the three parts of the token.
  const claims = btoa(JSON.stringify({ user: JSON.stringify({ id: "u1" }) }));
  inject(UserService).signIn(`head.${claims}.signature`);
  await vi.advanceTimersByTimeAsync(0);
}

test("a phone is announced until the back end knows it, and withdrawn at the sign-out", async () => {
  const log = vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  const failure = new RequestFailure(500, {}, {}, {} as never);
  // Two refusals, after which the mock falls back to the success set in `beforeEach`.
  setUserDeviceToken.mockRejectedValueOnce(failure).mockRejectedValueOnce(failure);
  await signIn();
  await vi.advanceTimersByTimeAsync(9999);
  expect(log).toHaveBeenCalledTimes(2);
  // The version is noted only once the back end has accepted the token, not at the attempt.
  expect(liveData.currentDeviceTokenVersion).toBeUndefined();
  await vi.advanceTimersByTimeAsync(60_000);
  // Three calls in all, two refused and one accepted: after the success the remaining time brings
  // no further one.
  expect(setUserDeviceToken.mock.calls).toEqual(
    Array(3).fill([{ deviceId: "phone", tokenId: "push token", type: "GCM" }]),
  );
  expect(liveData.currentDeviceTokenVersion).toBe("1.1");

  void inject(UserService).signOut();
  // Expected before any time passes, so the withdrawal does not wait for the rest of the sign-out.
  expect(removeUserDeviceToken).toHaveBeenCalledWith("phone");
  await vi.advanceTimersByTimeAsync(0);
  expect(phone.told).toEqual(["unregister", "badge 0"]);
});

test("nobody who has signed out is announced any more", async () => {
  setUserDeviceToken.mockRejectedValue(new RequestFailure(0, {}, {}, {} as never));
  await signIn();
  void inject(UserService).signOut();
  // Long enough for a repeat: in the test above the third attempt falls within the same span.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(setUserDeviceToken).toHaveBeenCalledOnce();
});

test.each([
  { tap: undefined, event: "push-notification:new" },
  { tap: true, event: "push-notification:clicked" },
] as const)("a message (tapped: $tap) is told as $event, after the start", async (push) => {
  const heard = vi.fn();
  appEvents.on(push.event, heard);
  phone.push({ notId: "n1", count: 4, userHasClickedPushNotification: push.tap });
  expect(heard).not.toHaveBeenCalled();
  appEvents.emit("vl-startup-completed");
  await vi.advanceTimersByTimeAsync(300);
  expect(heard).toHaveBeenCalledWith(expect.objectContaining({ notId: "n1" }));
  // Sorted, because the order of the two does not matter. The badge takes `count`, and the message
  // is finished by its `notId`.
  expect(phone.told.toSorted()).toEqual(["badge 4", "finish n1"]);
});

test("who stays with what is not saved yet goes on reading where he is", async () => {
  const controller = { hasUnsavedChanges: () => true, cancel: async () => undefined };
  provide(ModalEngineService, { dialogs: [{ controller }] as never });
  phone.push({ notId: "n1", groupId: "g2", userHasClickedPushNotification: true });
  // Set as soon as the tapped message arrives, even before the start is completed. It has to be
  // cleared again when the person stays, or the app would go on expecting the switch.
  expect(inject(ActiveItems).switchingVerySoonToAnotherEntity).toBe("g2");
  appEvents.emit("vl-startup-completed");
  await vi.advanceTimersByTimeAsync(300);
  expect(inject(ActiveItems).switchingVerySoonToAnotherEntity).toBeUndefined();
});

test.each([
  { isIOS: true, foreground: false, isPaused: true },
  { isIOS: true, foreground: true, isPaused: false },
  { isIOS: false, foreground: false, isPaused: false },
])("whom a message finds away reads nothing: $isPaused", ({ isIOS, foreground, isPaused }) => {
  Config.OS.isIOS = isIOS;
  phone.push({ notId: "n1", foreground });
  // Put back before the expectation, so a failing row does not leave the flag set for the next
  // one.
  Config.OS.isIOS = false;
  expect(inject(VlUpdateService).isPaused()).toBe(isPaused);
});
