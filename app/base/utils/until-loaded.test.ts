/*
 * Counts on a fake clock how often untilLoaded calls a load that always fails, first while the
 * served page names the document's own script, then when it names another.
 */
import { expect, test, vi } from "vitest";
import { untilLoaded } from "./until-loaded";

test("what a moment without a line has kept away comes later, but not the code of a former version", async () => {
  vi.useFakeTimers();
  const script = { getAttribute: () => "./assets/index-a.js" };
  vi.spyOn(document, "querySelector").mockReturnValue(script as never);
  const served = vi.fn(async () => ({ ok: true, text: async () => "./assets/index-a.js" }));
  vi.stubGlobal("fetch", served);
  const load = vi.fn(() => Promise.reject(new Error("Not there")));
  // Not awaited, so that the test can move the clock meanwhile.
  void untilLoaded(load);
  await vi.advanceTimersByTimeAsync(12_000);
  expect(load).toHaveBeenCalledTimes(3);

  // With 1 as second argument, a single call fails and the error reaches the caller.
  await expect(untilLoaded(load, 1)).rejects.toThrow("Not there");
  expect(load).toHaveBeenCalledTimes(4);

  served.mockResolvedValue({ ok: true, text: async () => "./assets/index-b.js" });
  await vi.advanceTimersByTimeAsync(60_000);
  // A whole minute brings just one more call once the served page names index-b.js.
  expect(load).toHaveBeenCalledTimes(5);
});
