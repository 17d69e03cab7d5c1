/*
 * Plays the race inside `isPlatformReady` by hand: the phone becomes ready late, and the start
 * fails before it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Config } from "@/config";
import { installFakeBridge } from "./fake-bridge";
import { isPlatformReady } from "./platform-ready";

let becomeReady: () => void;
let endStart: () => void;

beforeEach(() => {
  installFakeBridge("ios");
  const ready = new Promise<void>((done) => (becomeReady = done));
  Object.assign(window.deviceBridge!, { ready });
  Config.successfullyCompleted = new Promise((_, failed) => {
    endStart = () => failed(new Error("The phone takes too long"));
  });
});
afterEach(() => {
  delete window.deviceBridge;
  Config.successfullyCompleted = undefined;
});

test("whoever needs the phone waits for it until the start has ended, and can have it later", async () => {
  const answer = vi.fn();
  void isPlatformReady().then(answer);
  await Promise.resolve();
  expect(answer).not.toHaveBeenCalled();
  endStart();
  expect(await isPlatformReady()).toBe(false);
  expect(answer).toHaveBeenCalledExactlyOnceWith(false);
  becomeReady();
  await new Promise((done) => setTimeout(done));
  // Both sides of the race have settled by now. The phone wins because it stands first in the
  // race, so an ended start does not hide a phone that came late.
  expect(await isPlatformReady()).toBe(true);
});
