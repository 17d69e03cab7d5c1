/*
 * Checks the request loop of the debug screen with fake timers and a get that stays open until the
 * test answers or the signal aborts it. That makes visible how many calls run at the same moment.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { DevDebugScreenController } from "./devdebug-screen.controller";

/**
 * Holds the resolver of each open request, oldest first.
 */
const answers: (() => void)[] = [];
const get = vi.fn(
  (_: string, options?: { signal?: AbortSignal }) =>
    new Promise<void>((answer, fail) => {
      answers.push(answer);
      // Rejects on abort, as a cancelled request does, so that the controller reaches its catch.
      options?.signal?.addEventListener("abort", () => fail(new Error("cancelled")));
    }),
);
const unexpectedError = vi.fn(async () => undefined);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  answers.length = 0;
  provide(HttpClient, { get: get as never });
  provide(NotificationFactory, { success: vi.fn(), unexpectedError });
});

function callThreeTimes(delay: string): DevDebugScreenController {
  const vm = new DevDebugScreenController({}, () => undefined);
  vm.restUrlCallCount = "3";
  vm.restUrlCallDelayInMillis = delay;
  void vm.callRestMethod();
  return vm;
}

test("with a delay one call follows another, without one they run side by side", async () => {
  const vm = callThreeTimes("100");
  for (let call = 1; call <= 3; call++) {
    expect(get).toHaveBeenCalledTimes(call);
    expect(vm.restUrlCallCountRunning).toBe(1);
    // Ends the running call. Advancing the clock by the delay then lets the loop begin the next
    // one.
    answers.shift()!();
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(get).toHaveBeenCalledTimes(3);
  expect(vm.isCalling).toBe(false);
  // An empty delay counts as none, so all three calls have begun before callRestMethod returns.
  expect(callThreeTimes("").restUrlCallCountRunning).toBe(3);
});

test("whoever cancels ends the call that runs, and no other begins", async () => {
  const vm = callThreeTimes("100");
  vm.cancelRestMethod();
  await vi.advanceTimersByTimeAsync(1000);
  expect(get).toHaveBeenCalledTimes(1);
  expect(vm.isCalling).toBe(false);
  expect(unexpectedError).not.toHaveBeenCalled();
});
