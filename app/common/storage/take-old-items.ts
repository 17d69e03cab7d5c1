import { vlRemoteLogger } from "@/common/log/remote-logger";
import { wait } from "@/common/update/delayed-calls";
import { onDevice } from "@/device/platform-ready";
import { vlStorage } from "./vl-storage";

/** A phone that is not ready by then starts the app without them. */
const LONGEST_WAIT = 10_000;

/**
 * Phones only: at the first start after an update from an early version, takes over what that has kept,
 * so that nobody has to sign in again.
 */
export async function takeOldItems(): Promise<void> {
  if (vlStorage.p.namesOfLocalItems) return;
  let isTooLate = false;
  const taking = onDevice(async ({ oldStorage }) => {
    const items = await oldStorage.getAll();
    if (isTooLate) return;
    for (const [key, value] of Object.entries(items)) {
      (vlStorage.p as Record<string, unknown>)[key] = value;
      vlStorage.keepLocally(key, value);
    }
    await vlStorage.flush();
    // Otherwise whoever signs out could be signed in again.
    await oldStorage.clear();
  });
  await Promise.race([taking, wait(LONGEST_WAIT)]).catch((error) =>
    vlRemoteLogger.error("VlNonvolatileStorage: Error reading the old storage", error),
  );
  isTooLate = true;
}
