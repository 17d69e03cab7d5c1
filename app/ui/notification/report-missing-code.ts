import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject } from "@/registry";
import { sayOffline } from "./no-answer";
import { NotificationFactory } from "./notification.factory";

/**
 * The code of a screen or a picker comes when it is first opened, and may fail to. People hear that
 * here. Resolves when they have closed the message.
 */
export function reportMissingCode(): Promise<void> {
  const isOnline = inject(VlUpdateService).isOnline();
  return isOnline ? inject(NotificationFactory).unexpectedError() : sayOffline();
}
