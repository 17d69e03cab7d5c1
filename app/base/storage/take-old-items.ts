import { vlRemoteLogger } from "@/base/log/remote-logger";
import { wait } from "@/base/utils/wait";
import { oldStorage } from "@/device/old-storage";
import { timesOfItems } from "./local-items";
import { liveData } from "./stored-entry";
import { vlStorage } from "./vl-storage";

/** A phone that is not ready by then starts the app without them. */
const LONGEST_WAIT = 10_000;

/**
 * Phones only: at the first start after an update from an early version, takes over what that has kept,
 * so that nobody has to sign in again.
 */
export async function takeOldItems(): Promise<void> {
  if (timesOfItems.size > 0) return;
  let isTooLate = false;
  async function take(): Promise<void> {
    const items = await oldStorage.getAll();
    if (!items || isTooLate) return;
    Object.assign(liveData, items);
    await vlStorage.flush();
    // Otherwise whoever signs out could be signed in again.
    await oldStorage.clear();
  }
  await Promise.race([take(), wait(LONGEST_WAIT)]).catch((error) =>
    vlRemoteLogger.error("vlStorage: Error reading the old storage", error),
  );
  isTooLate = true;
}
