/*
 * Plays the life of a locked app with a fake clock: it starts the app, sends it to the background
 * and back, and answers the popups, then looks at whether the app is covered, how often the phone
 * was asked and which popups are open. The variables below are shared with the fakes, which read
 * them at each call, so a test can change the owner or the sign-in midway. Set `biometricLock`
 * before `start`, and choose settings after it. Starting again within a test resets neither the
 * counter nor these variables.
 */
import { afterEach, beforeEach, expect, type MockInstance, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { type Answer, RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { openFileChooser } from "@/common/files/file-chooser";
import { AuthDataService } from "@/common/sign-in/auth-data.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Config } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { forgetServices, inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { SecurityService } from "./security.service";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

let biometricLock: TenantProperties["biometricLock"];
let isSignedIn: boolean;
let security: SecurityService;
/** What the phone answers when it looks at whoever holds it, and how often it did. */
let isOwner: boolean;
let looks: number;
/**
 * Records what is added to the document, so that `stop` can take it off again.
 */
let listening: MockInstance<typeof document.addEventListener>;

beforeEach(() => {
  vi.useFakeTimers();
  listening = vi.spyOn(document, "addEventListener");
  biometricLock = undefined;
  isSignedIn = true;
  isOwner = false;
  looks = 0;
});
afterEach(stop);

function stop(): void {
  // Listeners outlive the service that added them. Without this, a service from an earlier start
  // would also hear pause and resume, and the looks would be counted twice.
  for (const [name, listener] of listening.mock.calls) document.removeEventListener(name, listener);
  listening.mockClear();
  forgetServices();
  appEvents.clear();
  Config.IsBuildTargetBrowser = true;
  Config.OS.isAndroid = false;
  delete window.deviceBridge;
}

/** Starts the app anew, in the browser or on a phone that is locked after 15 minutes. */
async function start(phone?: "ios" | "android"): Promise<void> {
  // Comes first because it also puts the configuration back to the browser, which the lines for a
  // phone then change.
  stop();
  if (phone) {
    Config.IsBuildTargetBrowser = false;
    Config.OS.isAndroid = phone === "android";
    // Counts before it answers, so refused looks are counted as well.
    const check = async () => {
      looks++;
      return isOwner;
    };
    installFakeBridge(phone, { biometrics: { getKind: async () => "face", check } });
  }
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "", tenantKey: "", biometricLock }),
  });
  provide(UserService, {
    signedIn: () => isSignedIn,
    signOut: async () => undefined,
    userSignOutCompleted: vi.fn(),
  });
  const user = { email: "ann@corvane.example" };
  provide(UserCacheService, { getCurrentUser: async () => ({ user }) as never });
  provide(AuthDataService, {
    signIn: async ({ password }) => {
      // Any password but `right` fails like a refused sign-in, which lets the password question go
      // round again.
      if (password !== "right") throw new RequestFailure(401, {}, {}, {} as never);
      return {} as Answer;
    },
  });
  // The service is requested only after the fakes are provided, and before the event that tells it
  // of the finished start.
  security = inject(SecurityService);
  appEvents.emit("vl-startup-completed");
  await vi.advanceTimersByTimeAsync(2 * SECOND);
}

async function leaveFor(time: number): Promise<void> {
  document.dispatchEvent(new Event("pause"));
  // Moves the clock without running timers, as if the app had slept. A negative time turns the
  // clock back.
  vi.setSystemTime(Date.now() + time);
  document.dispatchEvent(new Event("resume"));
  // Gives promises and short timers time to settle before the test looks at the result.
  await vi.advanceTimersByTimeAsync(2 * SECOND);
}

/** Types into the popup that is open, and taps its last button; without a text, its first. */
async function answer(text?: string): Promise<void> {
  const popup = inject(VlPopupService).popups.at(-1)!;
  // A popup without a field just gets its last button tapped, so the word in `answer("close")` has
  // no meaning of its own.
  if (popup.content.input && text) popup.content.input.value = text;
  popup.tap(popup.content.buttons.at(text ? -1 : 0)!);
  await vi.advanceTimersByTimeAsync(2 * SECOND);
}

const titles = () => inject(VlPopupService).popups.map(({ content }) => content.title);
const PASSWORD = "security.notification.title.unlock_with_app_password";

test("left for too long, the app asks until its owner is there, whatever happens", async () => {
  await start("ios");
  inject(VlLocalSettings).setScreenLockEnabled(true);
  // In seconds: 15 minutes, so 10 minutes away are too few and 20 are enough.
  inject(VlLocalSettings).setScreenLockDuration(900);
  await leaveFor(10 * MINUTE);
  expect([security.isCovered, looks]).toEqual([false, 0]);

  await leaveFor(20 * MINUTE);
  expect([security.isCovered, looks, titles()]).toEqual([true, 1, [PASSWORD]]);
  // Declining the password doesn't uncover the app; the phone looks once more instead.
  await answer();
  expect([security.isCovered, looks]).toEqual([true, 2]);
  // Five seconds are far below the 15 minutes, but an app that is still locked asks again however
  // short the absence.
  await leaveFor(5 * SECOND);
  expect([security.isCovered, looks]).toEqual([true, 3]);

  // Starting anew is no way round the lock: the app is covered again from the beginning.
  await start("ios");
  expect([security.isCovered, looks, titles()]).toEqual([true, 4, [PASSWORD]]);
  await answer("wrong");
  expect(titles()).toEqual(["security.notification.title.wrong_password"]);
  // Closes the message about the wrong password, after which the question opens again.
  await answer("close");
  await answer("right");
  expect([security.isCovered, titles()]).toEqual([false, []]);

  // Once unlocked, the app stays open over a new start, and the phone isn't asked: the count
  // remains 4.
  await start("ios");
  expect([security.isCovered, looks]).toEqual([false, 4]);
  isOwner = true;
  await leaveFor(20 * MINUTE);
  expect([security.isCovered, looks]).toEqual([false, 5]);
});

// Without a setting of the company or the person nothing locks. An empty company setting turns the
// lock on until the person declines, which `mandatoryEnabled` overrules. `mandatoryAfter` is in
// seconds and caps the chosen hour: 2 minutes are over 60 seconds, half a minute is not. A clock
// that was turned back asks, too.
test.each([
  { company: undefined, chosen: undefined, minutes: 60, asks: false },
  { company: {}, chosen: undefined, minutes: 0, asks: true },
  { company: {}, chosen: false, minutes: 60, asks: false },
  { company: { mandatoryEnabled: true }, chosen: false, minutes: 1, asks: true },
  { company: { mandatoryAfter: 60 }, chosen: true, duration: 3600, minutes: 2, asks: true },
  { company: { mandatoryAfter: 60 }, chosen: true, duration: 3600, minutes: 0.5, asks: false },
  { company: {}, chosen: true, duration: 3600, minutes: -5, asks: true },
])("whether the app locks: %o", async ({ company, chosen, duration, minutes, asks }) => {
  biometricLock = company;
  isOwner = true;
  await start("ios");
  const settings = inject(VlLocalSettings);
  // False is a choice of its own, so only undefined leaves the setting untouched.
  if (chosen !== undefined) settings.setScreenLockEnabled(chosen);
  if (duration) settings.setScreenLockDuration(duration);
  // The start may have asked already; only the return is to be counted.
  looks = 0;
  await leaveFor(minutes * MINUTE);
  expect(looks).toBe(asks ? 1 : 0);
});

test("coming back to Android from one of its own views is no return to the app", async () => {
  await start("android");
  inject(VlLocalSettings).setScreenLockEnabled(true);
  // Not awaited, because the app has to be left while the chooser is open.
  void openFileChooser({ onlyImages: true });
  await leaveFor(MINUTE);
  expect([security.isCovered, looks]).toEqual([false, 0]);
  // The chooser excuses one absence only; the next one of the same length locks.
  await leaveFor(MINUTE);
  expect([security.isCovered, looks]).toEqual([true, 1]);
});

test("a sign-out leaves nothing locked", async () => {
  await start("ios");
  inject(VlLocalSettings).setScreenLockEnabled(true);
  await leaveFor(MINUTE);
  // Has to change before the event: the password question repeats itself for as long as somebody
  // is signed in.
  isSignedIn = false;
  appEvents.emit("user:signout");
  await vi.advanceTimersByTimeAsync(2 * SECOND);
  expect([security.isCovered, titles()]).toEqual([false, []]);
});

// An empty user name falls through to the phone number.
test.each([
  { user: { username: "ann@corvane.example", mobilePhoneNumber: "+4917012" }, sentTo: /^ann@/ },
  { user: { username: "", mobilePhoneNumber: "+4917012" }, sentTo: /^\+49/ },
])("who has forgotten the password gets a code sent to $sentTo", async ({ user, sentTo }) => {
  await start();
  const showForgotpassword = vi.fn(async () => null);
  provide(VlModalService, { showForgotpassword });
  // Replaces the user that `start` provided; the question fetches the user only when the link is
  // used.
  provide(UserCacheService, { getCurrentUser: async () => ({ user }) as never });
  void security.secureAppFunction(() => undefined);
  await vi.advanceTimersByTimeAsync(0);
  inject(VlPopupService).popups.at(-1)!.content.actions!.forgotPassword!();
  await vi.advanceTimersByTimeAsync(0);
  expect(showForgotpassword).toHaveBeenCalledWith(
    expect.objectContaining({
      currentEnteredUseremail: expect.stringMatching(sentTo),
      sendImmediately: true,
    }),
  );
});

test("in the browser, only whoever gives the password gets at what is protected", async () => {
  await start();
  const action = vi.fn();
  const ask = async () => {
    // Not awaited, since it waits for an answer that the test gives later. Advancing by 0 lets the
    // popup open, or the action run, before the calls are counted.
    void security.secureAppFunction(action, true);
    await vi.advanceTimersByTimeAsync(0);
    return action.mock.calls.length;
  };
  expect(await ask()).toBe(0);
  await answer();
  expect([titles(), action.mock.calls.length]).toEqual([[], 0]);

  expect(await ask()).toBe(0);
  await answer("right");
  expect(action).toHaveBeenCalledOnce();
  // Five minutes after the password the action runs unasked. Six minutes later, 11 after the
  // password, the question is back and the count stays at 2.
  vi.setSystemTime(Date.now() + 5 * MINUTE);
  expect(await ask()).toBe(2);
  vi.setSystemTime(Date.now() + 6 * MINUTE);
  expect(await ask()).toBe(2);
  expect(titles()).toEqual([PASSWORD]);
});

test("what begins with the press ends when the password was wrong", async () => {
  await start();
  const end = vi.fn();
  const begin = vi.fn(() => end);
  void security.secureAppFunction(() => undefined, true, begin);
  await vi.advanceTimersByTimeAsync(0);
  // An open question is not yet a press: `begin` waits until a password is given.
  expect(begin).not.toHaveBeenCalled();
  await answer("wrong");
  expect([begin, end].map((called) => called.mock.calls.length)).toEqual([1, 1]);
  await answer("close");
  await answer("right");
  // The second attempt begins anew, and as its password is right, `end` is not called again.
  expect([begin, end].map((called) => called.mock.calls.length)).toEqual([2, 1]);
});
