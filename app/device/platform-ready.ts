import { Config } from "@/config";
import type { DeviceBridge } from "./bridge";

let ready: Promise<void> | undefined;

/** Resolves when the phone can be used; in the browser, when the page is there. */
export function vlPlatformReady(): Promise<void> {
  ready ??= window.deviceBridge?.ready ?? pageReady();
  return ready;
}

/** Some phones never can be used. Nobody waits for that any longer than the start does. */
export async function isPlatformReady(): Promise<boolean> {
  const isReady = vlPlatformReady().then(() => true);
  const { successfullyCompleted: start = isReady } = Config;
  return Promise.race([isReady, start.catch(() => false)]);
}

/** Does something with the phone as soon as it can be used. In the browser it does nothing. */
export async function onDevice<T>(
  work: (bridge: DeviceBridge) => T | Promise<T>,
): Promise<T | undefined> {
  const { deviceBridge } = window;
  if (!deviceBridge) return undefined;
  await vlPlatformReady();
  return work(deviceBridge);
}

function pageReady(): Promise<void> {
  if (document.readyState !== "loading") return Promise.resolve();
  return new Promise((resolve) =>
    document.addEventListener("DOMContentLoaded", () => resolve(), { once: true }),
  );
}
