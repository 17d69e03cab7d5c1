import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject, provide } from "@/registry";
import { VlUpdateService } from "./vl-update.service";

let isSignedIn: boolean;
let hub: VlUpdateService;

beforeEach(() => {
  vi.useFakeTimers();
  isSignedIn = true;
  provide(UserService, { signedIn: () => isSignedIn, userSignOutCompleted: vi.fn() });
  hub = inject(VlUpdateService);
});

test("the start has three phases, and who comes late is called at once", async () => {
  const calls: string[] = [];
  hub.onStartup("a", () => calls.push("startup"));
  hub.afterStartup("b", () => calls.push("after startup"));
  hub.afterStartup("b", () => calls.push("refused"));
  appEvents.on("update-service:after-startup", () => calls.push("event"));

  appEvents.emit("vl-startup-completed");
  expect(calls).toEqual(["startup"]);
  await vi.advanceTimersByTimeAsync(150);
  expect(Config.startupCompleted).toBe(true);
  hub.afterStartup("c", () => calls.push("late"));
  await vi.advanceTimersByTimeAsync(50);
  expect(calls).toEqual(["startup", "late", "event", "after startup"]);
});

test("device signals of one return count once, and need a sign-in and a connection", () => {
  const resumed = vi.fn();
  hub.onResumeOrOnline("test", resumed);
  const signal = (name: string) => document.dispatchEvent(new Event(name));

  signal("resume");
  signal("active");
  expect(resumed.mock.calls).toEqual([["Resume"]]);

  vi.advanceTimersByTime(2000);
  isSignedIn = false;
  signal("active");
  isSignedIn = true;
  window.dispatchEvent(new Event("offline"));
  vi.advanceTimersByTime(2000);
  signal("resume");
  expect(resumed).toHaveBeenCalledTimes(1);
  window.dispatchEvent(new Event("online"));
  expect(resumed).toHaveBeenLastCalledWith("Online");
});

test("a failing callback stops nobody", () => {
  const second = vi.fn();
  hub.onChangedLanguage("first", () => {
    throw new Error("no");
  });
  hub.onChangedLanguage("second", second);
  appEvents.emit("language:changed", { lang: "de" });
  expect(second).toHaveBeenCalledWith({ lang: "de" });
});

test("the device's background task ends when every push callback is done, or one has failed", async () => {
  const finished = vi.fn();
  appEvents.on("push-notification:tasks-finished", finished);
  const slow = () => new Promise((resolve) => setTimeout(resolve, 500));
  hub.onPushNotification("slow", slow);
  appEvents.emit("push-notification:new", { notId: "1" });
  await vi.advanceTimersByTimeAsync(499);
  expect(finished).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(finished).toHaveBeenCalledWith({ notId: "1" });

  hub.onPushNotification("failing", () => Promise.reject(new Error("no")));
  appEvents.emit("push-notification:new", { notId: "2" });
  await vi.advanceTimersByTimeAsync(0);
  expect(finished).toHaveBeenLastCalledWith({ notId: "2" });
});

test("work that waits looks again at who is signed in, and where", async () => {
  const work = vi.fn(async () => "result");
  const run = () => hub.callWithDelayAndLowPrio("test", 100, work);
  const results = [run()];
  await vi.advanceTimersByTimeAsync(100);
  hub.setActiveGroupId("g2");
  results.push(hub.callWithDelayAndLowPrioGroupSpecific("test", "g1", 100, work));
  await vi.advanceTimersByTimeAsync(100);
  results.push(run());
  isSignedIn = false;
  await vi.advanceTimersByTimeAsync(100);
  isSignedIn = true;
  vi.spyOn(BASE_CONFIG.settings, "serverTenantKey", "get").mockReturnValue(null);
  results.push(run());

  expect(await Promise.all(results)).toEqual([
    "success",
    "group changed, callback not called",
    "user is not signed in, callback not called",
    "tenant key is not set, callback not called",
  ]);
  expect(work).toHaveBeenCalledTimes(1);
});
