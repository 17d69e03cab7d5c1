/*
 * Checks the queue of each type with promises that the test settles by hand, so that it decides
 * when each work ends.
 */
import { expect, test } from "vitest";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { VlPromiseSequentialService } from "./vl-promise-sequential.service";

test("work of one type runs one by one, until somebody signs out", async () => {
  let isSignedIn = true;
  provide(UserService, { signedIn: () => isSignedIn });
  const running: Record<string, { done: () => void; fail: () => void }> = {};
  const run = (type: string, name: string) =>
    inject(VlPromiseSequentialService).run(type, () => {
      return new Promise((done, fail) => (running[name] = { done: () => done(name), fail }));
    });

  const first = run("calendar", "first");
  const second = run("calendar", "second");
  const third = run("calendar", "third");
  void run("contacts", "other");
  expect(Object.keys(running)).toEqual(["first", "other"]);

  running.first!.fail();
  await expect(first).rejects.toBeUndefined();
  // The next work starts some promise steps after the failure; a timer lets all of these pass
  // first.
  await new Promise((done) => setTimeout(done));
  expect(Object.keys(running)).toEqual(["first", "other", "second"]);

  isSignedIn = false;
  // The sign-in is looked at only before a work starts: the second still delivers its value, while
  // the third is never begun.
  running.second!.done();
  expect(await second).toBe("second");
  expect(await third).toBeUndefined();
  expect(running.third).toBeUndefined();
});
