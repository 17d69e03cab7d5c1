import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { SplashScreenService } from "@/base/start/splash-screen.service";
import { Config } from "@/config";
import { splashScreen } from "@/device/splash-screen";
import { inject } from "@/registry";
import { StartService } from "./start.service";

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(splashScreen, "hide").mockReturnValue();
});
afterEach(() => {
  Config.OS.isAndroid = false;
});

test("on Android the splash screen stays until the status bar has its colour", () => {
  Config.OS.isAndroid = true;
  const signedOut = vi.fn();
  appEvents.on("user:signout", signedOut);
  inject(StartService).onAppStartLoggedOut();
  expect(signedOut).toHaveBeenCalledTimes(1);

  inject(SplashScreenService).androidStatusBarBackgroundColorSet();
  vi.advanceTimersByTime(199);
  expect(splashScreen.hide).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(splashScreen.hide).toHaveBeenCalledTimes(1);
});

test("elsewhere it goes with the first screen", () => {
  inject(StartService).onAppStartLoggedIn();
  expect(splashScreen.hide).toHaveBeenCalledTimes(1);
});
