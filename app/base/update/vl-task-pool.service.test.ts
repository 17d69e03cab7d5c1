/*
 * Checks the limits of the pool by noting the numbers of tasks as they start. The tasks last a set
 * time on fake timers, so each test can stop the clock just before or after a place becomes free.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { VlTaskPoolService } from "./vl-task-pool.service";

let isSignedIn: boolean;
let pool: VlTaskPoolService;
let started: number[];

beforeEach(() => {
  vi.useFakeTimers();
  isSignedIn = true;
  started = [];
  // Has to come before the pool is injected, which takes its user service while it is built. The
  // function reads the variable anew, so a test can sign out later.
  provide(UserService, { signedIn: () => isSignedIn });
  pool = inject(VlTaskPoolService);
});

/** Submits tasks that take so long, numbered in the order of their submission. */
function submit(count: number, ms: number, first = 1) {
  return Array.from({ length: count }, (_, index) =>
    pool.runWithLowPrio("test", () => {
      started.push(first + index);
      return new Promise<string>((resolve) => setTimeout(() => resolve("done"), ms));
    }),
  );
}

test("five run at a time; the sixth starts when one is done", async () => {
  void submit(6, 1000);
  expect(started).toEqual([1, 2, 3, 4, 5]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(started).toEqual([1, 2, 3, 4, 5, 6]);
});

test("slow tasks let the queue move on, and go on counting", async () => {
  void submit(8, 8000);
  await vi.advanceTimersByTimeAsync(5000);
  expect(started).toHaveLength(8);
  // At 5000 the five slow tasks let three more start but still count, so eight are running against
  // a limit of 5. The ninth waits for the first to end at 8000.
  void submit(1, 1000, 9);
  expect(started).toHaveLength(8);
  await vi.advanceTimersByTimeAsync(8000);
  expect(started).toHaveLength(9);
});

test("after a resume new tasks overtake those that wait", async () => {
  void submit(6, 1000);
  pool.increaseMaxParallelTasksTemporary();
  void submit(6, 1000, 7);
  // The limit is now 5 + 5 = 10, so 7 to 11 start at once. Task 6 stays queued, since only a
  // finished or slow task moves the queue.
  expect(started).toEqual([1, 2, 3, 4, 5, 7, 8, 9, 10, 11]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(started).toContain(6);
});

test("a task that throws at once rejects and frees its place", async () => {
  const failing = pool.runWithLowPrio("test", () => {
    throw new Error("no");
  });
  await expect(failing).rejects.toThrow("no");
  void submit(5, 1000);
  expect(started).toHaveLength(5);
});

test("without a sign-in, waiting tasks are dropped and resolve without value", async () => {
  const results = submit(6, 1000);
  isSignedIn = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(started).toHaveLength(5);
  expect(await results[5]).toBeUndefined();
});
