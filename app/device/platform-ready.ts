import type { DeviceBridge } from "./bridge";

let ready: Promise<void> | undefined;

/** Resolves when the phone can be used; in the browser, when the page is there. */
export function vlPlatformReady(): Promise<void> {
  ready ??= window.deviceBridge?.ready ?? pageReady();
  return ready;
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
