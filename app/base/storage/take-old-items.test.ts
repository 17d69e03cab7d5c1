/*
 * Plays a phone's old storage through a fake bridge, and checks what takeOldItems brings into
 * liveData and the local storage, and that an answer after its time limit changes nothing.
 */
import { afterEach, expect, test, vi } from "vitest";
import { installFakeBridge } from "@/device/fake-bridge";
import { liveData } from "./stored-entry";
import { takeOldItems } from "./take-old-items";

afterEach(() => {
  delete window.deviceBridge;
});

test("the first start after an early version keeps its sign-in, later ones do not ask", async () => {
  const getAll = vi.fn(async () => ({ auth_token: "old token", screenLockEnabled: false }));
  const clear = vi.fn(async () => {});
  installFakeBridge("ios", { oldStorage: { getAll, clear } });
  await takeOldItems();
  expect(liveData).toMatchObject({ auth_token: "old token", screenLockEnabled: false });
  // Local items are JSON, so a stored string carries its own quotes.
  expect(localStorage.getItem("vl-auth_token")).toBe('"old token"');
  expect(clear).toHaveBeenCalledOnce();

  // The fake would hand out the token again if asked, so its absence below shows that nothing was
  // taken over twice.
  delete liveData.auth_token;
  await takeOldItems();
  expect(getAll).toHaveBeenCalledOnce();
  expect(liveData.auth_token).toBeUndefined();
});

test("a phone that answers too late, or not at all, starts the app without", async () => {
  vi.useFakeTimers();
  const late = () =>
    new Promise<object>((done) => setTimeout(() => done({ auth_token: "a" }), 20_000));
  installFakeBridge("ios", { oldStorage: { getAll: late as never, clear: async () => {} } });
  const start = takeOldItems();
  await vi.advanceTimersByTimeAsync(10_000);
  await start;
  // The answer comes at 20,000 ms, but the race ended at 10,000 and set isTooLate, so take returns
  // before it touches liveData.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(liveData.auth_token).toBeUndefined();
});
