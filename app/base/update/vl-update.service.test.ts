/*
 * Drives the hub from outside, through app events, DOM events and fake timers, and looks at which
 * callbacks it calls and in what order. Sign-in is a variable that the tests switch between
 * signals, to show that the hub asks for it at each signal and not at registration.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { Config } from "@/config";
import { inject, provide } from "@/registry";
import { VlUpdateService } from "./vl-update.service";

let isSignedIn: boolean;
let hub: VlUpdateService;

beforeEach(() => {
  vi.useFakeTimers();
  isSignedIn = true;
  provide(UserService, { signedIn: () => isSignedIn });
  hub = inject(VlUpdateService);
});

test("the start has three phases, and who comes late is called at once", async () => {
  const calls: string[] = [];
  hub.onStartup(() => calls.push("startup"));
  hub.afterStartup(() => calls.push("after startup"));
  // The returned function ends the registration at once, so "ended" must not turn up in the calls.
  hub.afterStartup(() => calls.push("ended"))();
  appEvents.on("update-service:after-startup", () => calls.push("event"));

  appEvents.emit("vl-startup-completed");
  expect(calls).toEqual(["startup"]);
  await vi.advanceTimersByTimeAsync(150);
  expect(Config.startupCompleted).toBe(true);
  // At 150 the start counts as completed, though the callbacks for after it are still to come. One
  // added now runs immediately and so overtakes those that were registered earlier.
  hub.afterStartup(() => calls.push("late"));
  await vi.advanceTimersByTimeAsync(50);
  expect(calls).toEqual(["startup", "late", "event", "after startup"]);
});

test("device signals of one return count once, and need a sign-in and a connection", () => {
  const resumed = vi.fn();
  hub.onResumeOrOnline(resumed);
  const signal = (name: string) => document.dispatchEvent(new Event(name));

  signal("resume");
  signal("active");
  expect(resumed.mock.calls).toEqual([["Resume"]]);

  // Lets the 2000 ms pass in which "resume" and "active" count as one, so that only the missing
  // sign-in can hold back the next signal.
  vi.advanceTimersByTime(2000);
  isSignedIn = false;
  signal("active");
  isSignedIn = true;
  window.dispatchEvent(new Event("offline"));
  // The signal without a sign-in has opened such a span too. Once it is over, only the lost
  // connection can silence "resume".
  vi.advanceTimersByTime(2000);
  signal("resume");
  expect(resumed).toHaveBeenCalledTimes(1);
  window.dispatchEvent(new Event("online"));
  expect(resumed).toHaveBeenLastCalledWith("Online");
});

test("a change of the group reaches those of low priority last, and only whoever is signed in", () => {
  const calls: string[] = [];
  // Registered first but marked as low priority, so the order of the calls cannot come from the
  // order of registration.
  hub.onChangeGroup(() => calls.push("low"), true);
  hub.onChangeGroup(() => calls.push("high"));
  hub.onNewGroup(() => calls.push("new"));
  appEvents.emit("groups:change-group", {} as never);
  appEvents.emit("group:new", {});
  isSignedIn = false;
  appEvents.emit("groups:change-group", {} as never);
  appEvents.emit("group:new", {});
  expect(calls).toEqual(["high", "low", "new"]);
});

test("what repeats rests without a sign-in, until it is ended", () => {
  const repeated = vi.fn();
  const end = hub.onInterval(repeated, 100);
  vi.advanceTimersByTime(100);
  isSignedIn = false;
  vi.advanceTimersByTime(100);
  isSignedIn = true;
  vi.advanceTimersByTime(100);
  end();
  vi.advanceTimersByTime(100);
  // Calls come at 100 and 300. The tick at 200 is skipped without ending the repetition, and the
  // one at 400 comes after its end.
  expect(repeated).toHaveBeenCalledTimes(2);
});

test("the device's background task ends when every push callback is done, or one has failed", async () => {
  const finished = vi.fn();
  appEvents.on("push-notification:tasks-finished", finished);
  const slow = () => new Promise((resolve) => setTimeout(resolve, 500));
  hub.onPushNotification({ onNew: slow });
  appEvents.emit("push-notification:new", { notId: "1" });
  await vi.advanceTimersByTimeAsync(499);
  expect(finished).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(finished).toHaveBeenCalledWith({ notId: "1" });

  hub.onPushNotification({ onNew: () => Promise.reject(new Error("no")) });
  appEvents.emit("push-notification:new", { notId: "2" });
  // No time passes here, so the end is reported without the 500 ms that the slow callback takes.
  await vi.advanceTimersByTimeAsync(0);
  expect(finished).toHaveBeenLastCalledWith({ notId: "2" });
});
