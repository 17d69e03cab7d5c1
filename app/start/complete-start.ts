import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { untilDrawn } from "@/base/utils/until-drawn";
import { Config } from "@/config";
import { vlPlatformReady } from "@/device/platform-ready";

/** A device that is not ready by then keeps nobody waiting any longer. */
const LONGEST_WAIT = 10_000;

/** Ends the start, once: when the device is ready, or when it has taken too long. */
export function completeStart(): void {
  let settle: { done: (value: true) => void; failed: (reason: string) => void };
  Config.successfullyCompleted = new Promise((done, failed) => (settle = { done, failed }));
  Config.successfullyCompleted.catch(() => undefined);

  let isOver = false;
  const fallback = setTimeout(() => {
    isOver = true;
    vlRemoteLogger.error(
      "AppConfig, lastEntryToEnsureConfigIsComplete: Config not completed successfully!",
    );
    settle.failed("Timeout, appConfig: Config not completed successfully!");
    appEvents.emit("vl-startup-completed");
  }, LONGEST_WAIT);

  void vlPlatformReady().then(() => {
    if (isOver) return;
    clearTimeout(fallback);
    settle.done(true);
    // What follows has questions for the back end. The first screen does not wait for them.
    void untilDrawn().then(() => appEvents.emit("vl-startup-completed"));
  });
}
