/*
 * Drives LatestQuestion with fake timers, so that questions overlap at chosen moments. Each call
 * of ask takes a number, and the tests check that an answer or failure counts only while its
 * number is still the latest.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "./http-client";
import { LatestQuestion } from "./latest-question";

beforeEach(() => void vi.useFakeTimers());

/**
 * Has to be a RequestFailure: ask sends other errors to the remote logger.
 */
const failure = new RequestFailure(500, undefined, {}, { method: "GET", url: "" });

/** Answers a text after some time, or fails with it. */
const later = (text: string, ms: number, fails = false) =>
  vi.fn(
    () =>
      new Promise<string>((resolve, reject) =>
        setTimeout(() => (fails ? reject(failure) : resolve(text)), ms),
      ),
  );

test("only the latest question is answered, and those that come too fast are not asked", async () => {
  const question = new LatestQuestion();
  const early = later("early", 500);
  const slow = question.ask(later("slow", 2000));
  const skipped = question.ask(early, { delayMs: 400 });
  // At 300 ms the second question is still in its delay of 400, so the third takes its place
  // before it is sent.
  await vi.advanceTimersByTimeAsync(300);
  const latest = question.ask(later("latest", 100), { delayMs: 400 });
  // The third waits until 700 and is answered at 800, which is now. The first answers at 2000 and
  // finds its number outdated.
  await vi.advanceTimersByTimeAsync(500);
  expect(question.isOpen).toBe(false);
  await vi.advanceTimersByTimeAsync(2000);

  expect(await Promise.all([slow, skipped, latest])).toEqual([undefined, undefined, "latest"]);
  expect(early).not.toHaveBeenCalled();
});

test("a failure shows until an answer comes, unless nobody waits any more", async () => {
  const question = new LatestQuestion();
  void question.ask(later("no", 100, true));
  await vi.advanceTimersByTimeAsync(100);
  expect(question).toMatchObject({ isOpen: false, hasFailed: true });
  void question.ask(later("yes", 100));
  await vi.advanceTimersByTimeAsync(100);
  expect(question.hasFailed).toBe(false);

  // The failure arrives after drop has raised the count, so it no longer sets hasFailed.
  void question.ask(later("no", 100, true));
  question.drop();
  await vi.advanceTimersByTimeAsync(100);
  expect(question).toMatchObject({ isOpen: false, hasFailed: false });
});
