/*
 * Checks when StartService lets the splash screen go and when it announces a sign-out, with fake
 * timers and a spy in place of the device's splash screen.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { SplashScreenService } from "@/base/start/splash-screen.service";
import { Config } from "@/config";
import { splashScreen } from "@/device/splash-screen";
import { inject, provide } from "@/registry";
import { StartService } from "./start.service";

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(splashScreen, "hide").mockReturnValue();
});
afterEach(() => {
  // `Config` is shared by the tests, so the Android flag must not stay set.
  Config.OS.isAndroid = false;
});

test("on Android the splash screen stays until the status bar has its colour", () => {
  Config.OS.isAndroid = true;
  const signedOut = vi.fn();
  afterSignOut(signedOut);
  inject(StartService).onAppStartLoggedOut();
  expect(signedOut).toHaveBeenCalledTimes(1);

  inject(SplashScreenService).androidStatusBarBackgroundColorSet();
  // Still shown after 199 ms, hidden at 200.
  vi.advanceTimersByTime(199);
  expect(splashScreen.hide).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(splashScreen.hide).toHaveBeenCalledTimes(1);
});

test("a sign-out is told once, however often visitors come back to the first screen", () => {
  const user = { signInNumber: 1, userSignOutCompleted: vi.fn() };
  provide(UserService, user);
  const start = new StartService();
  const signedOut = vi.fn();
  afterSignOut(signedOut);
  // The first 1 differs from the unset number and is told, the second 1 is not; 3 is told once in
  // the same way. That makes two events, while `userSignOutCompleted` runs on all four calls.
  for (const signInNumber of [1, 1, 3, 3]) {
    user.signInNumber = signInNumber;
    start.onAppStartLoggedOut();
  }
  expect(signedOut).toHaveBeenCalledTimes(2);
  expect(user.userSignOutCompleted).toHaveBeenCalledTimes(4);
});

test("elsewhere it goes with the first screen", () => {
  inject(StartService).onAppStartLoggedIn();
  expect(splashScreen.hide).toHaveBeenCalledTimes(1);
});
