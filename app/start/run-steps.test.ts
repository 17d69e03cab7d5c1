/*
 * Checks that `runSteps` reports a step that throws and one that rejects, each by its name, and
 * still runs the last.
 */
import { expect, test, vi } from "vitest";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { runSteps } from "./run-steps";

test("a step that fails stops none of the others", async () => {
  const error = vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  const last = vi.fn();
  runSteps({
    atOnce: () => {
      throw new Error();
    },
    later: () => Promise.reject(new Error()),
    last,
  });
  expect(last).toHaveBeenCalledOnce();
  // The rejection of `later` is caught in a microtask, after `runSteps` has returned.
  await Promise.resolve();
  expect(error.mock.calls.map(([text]) => text)).toEqual([
    "AppConfig, atOnce: error",
    "AppConfig, later: error",
  ]);
});
