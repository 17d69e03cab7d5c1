/*
 * Runs `completeStart` with a device that becomes ready after a chosen time, and notes each
 * outcome with the time of the fake clock in `seen`. Promise, error report and events share that
 * one list, so a single comparison checks their order, their times and that none came twice.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { inject } from "@/registry";
import { completeStart } from "./complete-start";

let becomesReadyAfter: number;
// The mock is hoisted above the imports, but reads `becomesReadyAfter` only when it is called,
// after `start` has set it.
vi.mock("@/device/platform-ready", () => ({
  vlPlatformReady: () => new Promise<void>((ready) => setTimeout(ready, becomesReadyAfter)),
}));

let seen: string[];

/** Timers without a delay come a millisecond later here. */
const now = () => Math.floor(Date.now() / 10) * 10;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  seen = [];
  const note = (what: string) => () => void seen.push(`${what} at ${now()}`);
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(note("error"));
  Config.startupCompleted = false;
  inject(VlUpdateService);
  appEvents.on("vl-startup-completed", note("completed"));
  appEvents.on("update-service:after-startup", note("after start-up"));
});

function start(readyAfter: number): void {
  becomesReadyAfter = readyAfter;
  completeStart();
  Config.successfullyCompleted?.then(
    () => seen.push(`success at ${now()}`),
    (reason) => seen.push(`${reason} at ${now()}`),
  );
}

test("a device that is ready in time ends the start, in its phases", async () => {
  start(3000);
  // The flag is still false at 3090 and true at 3110, between the event at 3000 and the later
  // phase at 3200.
  await vi.advanceTimersByTimeAsync(3090);
  expect(Config.startupCompleted).toBe(false);
  await vi.advanceTimersByTimeAsync(20);
  expect(Config.startupCompleted).toBe(true);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(seen).toEqual(["success at 3000", "completed at 3000", "after start-up at 3200"]);
});

test("a device that takes too long keeps nobody waiting, and changes nothing later", async () => {
  start(12_000);
  await vi.advanceTimersByTimeAsync(20_000);
  // Readiness at 12000 finds `isOver` set by the fallback at 10000 and adds nothing. The rejection
  // is noted after "completed", because promise callbacks run once the timer's code has finished.
  expect(seen).toEqual([
    "error at 10000",
    "completed at 10000",
    "Timeout, appConfig: Config not completed successfully! at 10000",
    "after start-up at 10200",
  ]);
});
