/*
 * Checks the life of pictures in memory, from the first request through sharing, making room and
 * failing to the sign-out. Timers are faked because a picture has to be wanted for a while before
 * it is loaded. Requests, the task pool and object URLs are faked as well, so the tests can count
 * requests and see which pictures were given up.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { HttpClient, RequestFailure } from "@/base/requests/http-client";
import { VlTaskPoolService } from "@/base/update/vl-task-pool.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject, provide } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { ImageInMemoryCacheService } from "./image-in-memory-cache.service";

const MEGABYTE = 1024 * 1024;

const get = vi.fn();
let revoked: string[];
let resume: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  // Three pictures of this size fit into the 32 megabytes of the cache, a fourth does not.
  get.mockReset().mockImplementation(async () => ({ size: 10 * MEGABYTE }));
  revoked = [];
  let count = 0;
  // The URLs are numbered as the pictures arrive, so a revoked "blob:3" is the third one loaded.
  vi.spyOn(URL, "createObjectURL").mockImplementation(() => `blob:${++count}`);
  vi.spyOn(URL, "revokeObjectURL").mockImplementation((url) => void revoked.push(url));
  provide(HttpClient, { get });
  provide(VlUpdateService, {
    // Keeps the callback of the cache, so that a test can play the return of the connection.
    onResumeOrOnline: (callback) => (resume = () => callback("Online")),
  });
  provide(ServerErrorService, { getStatusCode: (error) => (error as RequestFailure).status });
  provide(VlTaskPoolService, { runWithLowPrioWithoutSignInCheck: (_type, task) => task() });
});

/**
 * As long as a picture has to be wanted before it is loaded. The async variant also lets the
 * promises in between go on.
 */
const arrived = () => vi.advanceTimersByTimeAsync(100);

function failWith(status: number): void {
  const config = { method: "GET", url: "" } as const;
  get.mockRejectedValue(new RequestFailure(status, undefined, {}, config));
}

test("a picture is loaded once for all who show it, and is there at once the next time", async () => {
  const cache = inject(ImageInMemoryCacheService);
  const image = cache.hold("a");
  expect(cache.hold("a")).toBe(image);
  await arrived();
  // It was held twice, so it is given back twice. Without holders it still stays in the cache, and
  // the next hold finds its URL.
  cache.release(image);
  cache.release(image);

  expect(cache.hold("a").url).toBe("blob:1");
  expect(get).toHaveBeenCalledTimes(1);
  expect(revoked).toEqual([]);
});

test("the pictures not shown for the longest make room, those on the screen stay", async () => {
  const cache = inject(ImageInMemoryCacheService);
  cache.hold("on the screen");
  await arrived();
  for (const address of ["a", "b", "c"]) {
    const image = cache.hold(address);
    await arrived();
    cache.release(image);
  }
  // Holding "a" again makes it newer than "b" and "c". When "d" arrives, the sizes are added from
  // the newest on: d 10, a 20, c 30, b 40. So "b", the third one loaded, goes; the picture on the
  // screen is older still, but has a holder.
  cache.release(cache.hold("a"));
  cache.hold("d");
  await arrived();

  expect(revoked).toEqual(["blob:3"]);
});

// After a 404 neither a new holder nor the return of the connection asks again. After status 0
// both do, which makes three requests with the first.
test.each([
  { status: 404, problem: "none", requests: 1 },
  { status: 0, problem: "failed", requests: 3 },
])("a picture that fails with $status is asked for $requests times", async (failure) => {
  failWith(failure.status);
  const cache = inject(ImageInMemoryCacheService);
  const image = cache.hold("a");
  await arrived();
  expect(image.problem).toBe(failure.problem);

  cache.hold("a");
  await arrived();
  resume();
  await arrived();
  expect(get).toHaveBeenCalledTimes(failure.requests);
});

test("a picture that is out of sight before its turn is not loaded", async () => {
  // Each task waits here until the test gives it its turn.
  const turns: (() => void)[] = [];
  provide(VlTaskPoolService, {
    runWithLowPrioWithoutSignInCheck: async (_type, task) => {
      await new Promise<void>((resolve) => turns.push(resolve));
      return task();
    },
  });
  const cache = inject(ImageInMemoryCacheService);
  cache.release(cache.hold("a"));
  await arrived();
  turns[0]!();
  await arrived();
  expect(get).not.toHaveBeenCalled();

  // The skipped picture was taken out of the cache at its turn, so this hold starts a new load
  // instead of waiting for one that never comes.
  cache.hold("a");
  await arrived();
  turns[1]!();
  await arrived();
  expect(get).toHaveBeenCalledTimes(1);
});

test("a sign-out forgets all pictures; one on the screen stays until it is given back", async () => {
  const cache = inject(ImageInMemoryCacheService);
  const shown = cache.hold("shown");
  const unused = cache.hold("unused");
  await arrived();
  cache.release(unused);

  // Both leave the cache, but only "unused" has no holder and is revoked at once. "shown" follows
  // with its release, and holding its address again starts with a new object that has no URL yet.
  appEvents.emit("user:signout");
  expect(revoked).toEqual(["blob:2"]);
  cache.release(shown);
  expect(revoked).toEqual(["blob:2", "blob:1"]);
  expect(cache.hold("shown").url).toBeUndefined();
});
