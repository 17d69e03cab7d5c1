import { vlRemoteLogger } from "@/base/log/remote-logger";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/**
 * Waits for a dialog that was opened. Where it could not open, people hear that here, and whoever
 * wanted it goes on as after one that was dismissed. `complaint` is what the log says then.
 */
export async function untilClosed<R>(dialog: Promise<R>, complaint: string): Promise<R | null> {
  try {
    return await dialog;
  } catch (error) {
    vlRemoteLogger.error(complaint, error);
    void inject(NotificationFactory).unexpectedError();
    return null;
  }
}
