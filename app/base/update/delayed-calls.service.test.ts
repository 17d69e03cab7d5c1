/*
 * Checks under fake timers when delayed background work is dropped and how it is spaced out. The
 * first test draws each of the four answers by changing group, sign-in number and tenant key
 * between calls.
 */
import { expect, test, vi } from "vitest";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { BASE_CONFIG } from "@/config";
import { inject, provide } from "@/registry";
import { DelayedCallsService } from "./delayed-calls.service";

test("work that waits looks again at who is signed in, and where", async () => {
  vi.useFakeTimers();
  const user = { isThere: true, signInNumber: 1, signedIn: () => user.isThere };
  provide(UserService, user);
  const calls = inject(DelayedCallsService);
  const work = vi.fn(async () => "result");
  const run = () => calls.callWithDelayAndLowPrio("test", 100, work);

  const results = [run()];
  await vi.advanceTimersByTimeAsync(100);
  inject(ActiveItems).open({ groupId: "g2" });
  // Due at 200, but the work before it took its turn at 100, so this one waits until 300. The
  // group is compared only then, and g2 is active, not g1.
  results.push(calls.callWithDelayAndLowPrioGroupSpecific("test", "g1", 100, work));
  await vi.advanceTimersByTimeAsync(300);
  results.push(run());
  calls.callWithDelay(100, work);
  // Somebody else has signed in.
  user.signInNumber = 2;
  // Both waiting calls noted sign-in number 1. As signedIn() stays true, the changed number alone
  // drops them.
  await vi.advanceTimersByTimeAsync(100);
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

test("works that are due at the same moment start apart", async () => {
  vi.useFakeTimers();
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  const calls = inject(DelayedCallsService);
  const starts: number[] = [];
  const began = Date.now();
  for (let count = 0; count < 3; count++) {
    void calls.callWithDelayAndLowPrio("test", 100, async () => starts.push(Date.now() - began));
  }
  await vi.advanceTimersByTimeAsync(1000);
  // All three are due at 100, so their turns are 100, 100 + 200 and 300 + 200.
  expect(starts).toEqual([100, 300, 500]);
});
