/*
 * Drives a shared load by hand: a request stays open until a test answers it or lets it fail, so
 * the tests decide what overlaps. One list holds the requests that were begun, another the answers
 * that were taken over. Both are emptied before each test, and the sign-in starts at number 1.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { SharedLoad } from "./shared-load";

/** What the back end still has to answer, in the order of the requests. */
let requests: { answer: (text: string) => void; fail: () => void }[];
let taken: string[];

beforeEach(() => {
  requests = [];
  taken = [];
  // Has to be provided before a load is made, as the load looks the service up when it is
  // constructed.
  provide(UserService, { signInNumber: 1 });
});

function makeLoad(): SharedLoad<string> {
  return new SharedLoad(async () => {
    const text = await new Promise<string>((answer, reject) =>
      requests.push({ answer, fail: () => reject(new Error("offline")) }),
    );
    return () => {
      taken.push(text);
      return text;
    };
  });
}

test("all who ask share one load, and who comes later begins another", async () => {
  const load = makeLoad();
  const first = [load.run(), load.run()];
  expect(load.isRunning).toBe(true);
  requests[0]!.answer("a");
  expect(await Promise.all(first)).toEqual(["a", "a"]);
  expect(taken).toEqual(["a"]);

  void load.run();
  expect(requests).toHaveLength(2);
});

test.each([
  { end: "its sign-in has ended", by: () => inject(UserService).signInNumber++ },
  { end: "it was dropped", by: (load: SharedLoad<string>) => load.drop() },
])("when $end, a load changes nothing and keeps nobody waiting", async ({ by }) => {
  const load = makeLoad();
  const former = [load.run(), load.runAgain()];
  // The second promise is never awaited here, and a rejection without a handler would fail the
  // test run. The promises themselves still reject, as expected below.
  for (const answer of former) answer.catch(() => undefined);
  by(load);
  expect(load.isRunning).toBe(false);

  const present = load.run();
  requests[0]!.answer("old");
  await expect(former[0]).rejects.toThrow();
  // The old answer has another number than the present load, so it must not end it.
  expect(load.isRunning).toBe(true);
  requests[1]!.answer("new");
  expect(await present).toBe("new");
  expect(taken).toEqual(["new"]);
  // After a drop the sign-in is the same, so the waiting runAgain joins the second load. After a
  // new sign-in it rejects. Neither begins a third.
  expect(requests).toHaveLength(2);
});

test("a late failure says nothing of the present sign-in", async () => {
  const load = makeLoad();
  const former = load.run();
  inject(UserService).signInNumber++;
  requests[0]!.fail();
  await expect(former).rejects.toThrow("offline");
  // Had the failure been noted, this would be "loading_error".
  expect(load.state(true)).toBe("loading");
});

test("what has failed is tried again when the line is back, once, and for nobody who has gone", async () => {
  const [shown, dropped] = [makeLoad(), makeLoad()];
  const failed = [shown.run(), dropped.run()];
  for (const { fail } of requests) fail();
  await Promise.allSettled(failed);
  // Raises the count, so the retry that waits for the line finds another number and does nothing.
  dropped.drop();
  dispatchEvent(new Event("online"));
  expect(requests).toHaveLength(3);
  requests[2]!.answer("a");
  await vi.waitFor(() => expect(shown.state(false)).toBe("loaded"));
  dispatchEvent(new Event("online"));
  expect(requests).toHaveLength(3);
});

test("a screen knows what to say, with and without something to show", async () => {
  const load = makeLoad();
  const says = () => [load.state(true), load.state(false)];
  // Before any load has ended, an empty list says it is loading although nothing runs yet.
  expect(says()).toEqual(["loading", "loaded"]);
  const first = load.run();
  expect(says()).toEqual(["loading", "refreshing"]);
  requests[0]!.fail();
  await expect(first).rejects.toThrow("offline");
  expect(says()).toEqual(["loading_error", "refreshing_error"]);
  const second = load.run();
  requests[1]!.answer("a");
  await second;
  expect(says()).toEqual(["loaded", "loaded"]);
});

test.each(["answer", "fail"] as const)(
  "after a change one more load follows, for all who know of it (%s)",
  async (outcome) => {
    const load = makeLoad();
    load.run().catch(() => undefined);
    const after = [load.runAgain(), load.runAgain()];
    expect(requests).toHaveLength(1);
    requests[0]![outcome]("before");
    // However the first load ends, one waiting call begins the second and the other joins it.
    await vi.waitFor(() => expect(requests).toHaveLength(2));
    requests[1]!.answer("after");
    expect(await Promise.all(after)).toEqual(["after", "after"]);
    expect(requests).toHaveLength(2);
  },
);
